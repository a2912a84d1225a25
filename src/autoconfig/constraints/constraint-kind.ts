import { DeviceSwitchCode } from '@core/outputs/device-switch-code';
import { Block, ConfigDraft, ConfigReader } from '../store/config-store';
import { ConstraintPolicy } from './policies';

/** What the form holds of every constraint. */
export interface ConstraintEdit {
  readonly code: DeviceSwitchCode;
}

/** One of the two lists of constraints: its keys, its rules and its words. */
export interface ConstraintKind<Edit extends ConstraintEdit> {
  readonly list: Block;
  readonly empty: Edit;

  /** Undefined for an entry that the app does not know. */
  columns(config: ConfigReader, entry: Block): readonly string[] | undefined;
  /** The entry in the form; what the entry does not set stays as it was. */
  read(config: ConfigReader, entry: Block, before: Edit): Edit;
  write(draft: ConfigDraft, entry: Block, edit: Edit): void;
  /** The keys that mean something in the entry; undefined for one that the app does not know. */
  keysOf(config: ConfigReader, entry: Block): readonly string[] | undefined;

  /** Why the form cannot be stored as it is; `stored` is the entry that it replaces. */
  fault(edit: Edit, policy: ConstraintPolicy, stored?: Edit): string | undefined;
  codes(edit: Edit): readonly DeviceSwitchCode[];
  /** Why the outputs must not be left so in the weather that the constraint is for. */
  interlock?(edit: Edit): string | undefined;

  readonly texts: Readonly<Record<'tooMany' | 'wrongCode' | 'noneToModify' | 'notFound', string>>;
}
