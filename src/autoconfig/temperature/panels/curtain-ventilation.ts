import { Block, ConfigDraft, ConfigReader } from '../../store/config-store';

/** A way in which a rule ventilates with curtains instead of switching outputs. `rule` is the rule's block. */
export interface CurtainVentilation<Settings> {
  readonly initial: Settings;
  read(config: ConfigReader, rule: Block): Settings;
  /** Why the settings cannot be stored as they are. */
  fault(settings: Settings): string | undefined;
  write(draft: ConfigDraft, rule: Block, settings: Settings): void;
}
