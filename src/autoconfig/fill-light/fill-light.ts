import { timeText } from '@core/dates';
import { parseNumber } from '@core/numbers';
import { ConfigDraft, ConfigReader, ConfigStore } from '../store/config-store';
import { readTime } from '../stored-time';

/** A setting of two values; '' while neither is chosen. */
export type Option = '0' | '1' | '';

/** What the form of one of a day's three fill lights holds: texts, numbers as typed. */
export interface FillLightForm {
  readonly isOn: boolean;
}

export interface FillLight<Form extends FillLightForm> {
  /** The key that switches it on. */
  readonly enable: string;
  read(config: ConfigReader, policy: FillLightPolicy): Form;
  /** Why the form cannot be stored. */
  fault(form: Form, policy: FillLightPolicy): string | undefined;
  /** Stores all but the switch. */
  write(draft: ConfigDraft, form: Form, policy: FillLightPolicy): void;
}

/** In what the editions differ. */
interface FillLightPolicy {
  /** A fill light that is off is checked and stored whole, too. */
  readonly storesWhenOff: boolean;
  isEntered(number: string): boolean;
  /** Shown where no time is stored. */
  missingTime(): string;
  /** Has to be chosen; else a choice that was never made leaves what is stored. */
  readonly asksForChoices: boolean;
  /** Settings that belong to the other choice stay in the configuration. */
  readonly keepsUnused: boolean;
}

export const POLICIES: Readonly<Record<ConfigStore['edition'], FillLightPolicy>> = {
  standard: {
    storesWhenOff: true,
    isEntered: (number) => parseNumber(number) !== undefined,
    missingTime: () => '00:00:00',
    asksForChoices: false,
    keepsUnused: true,
  },
  pro: {
    storesWhenOff: false,
    isEntered: (number) => (parseNumber(number) ?? -1) >= 0,
    missingTime: () => `${timeText(new Date())}:00`,
    asksForChoices: true,
    keepsUnused: false,
  },
};

export function isStoredWhole(
  { isOn }: FillLightForm,
  { storesWhenOff }: FillLightPolicy,
): boolean {
  return isOn || storesWhenOff;
}

/** Why the form cannot be stored in this edition. */
export function faultOf<Form extends FillLightForm>(
  light: FillLight<Form>,
  form: Form,
  policy: FillLightPolicy,
): string | undefined {
  return isStoredWhole(form, policy) ? light.fault(form, policy) : undefined;
}

export function storeFillLight<Form extends FillLightForm>(
  draft: ConfigDraft,
  light: FillLight<Form>,
  form: Form,
  policy: FillLightPolicy,
): void {
  draft.set(light.enable, form.isOn ? '1' : '0');
  if (isStoredWhole(form, policy)) light.write(draft, form, policy);
}

export function readOption(config: ConfigReader, key: string): Option {
  const stored = config.get(key);
  return stored === '0' || stored === '1' ? stored : '';
}

/** As stored; '' for what is no number. */
export function readNumber(config: ConfigReader, key: string): string {
  const stored = config.get(key) ?? '';
  return parseNumber(stored) === undefined ? '' : stored;
}

const TIME_PARTS = ['hour', 'minute', 'second'];

/** Times are kept in three settings: `in_hour`, `in_minute` and `in_second`. */
export function readParts(config: ConfigReader, prefix: string, missing: string): string {
  const parts = TIME_PARTS.map((part) => config.get(prefix + part));
  return parts.includes(undefined) ? missing : readTime(parts.join(':'));
}

export function writeParts(draft: ConfigDraft, prefix: string, time: string): void {
  const parts = time.split(':');
  TIME_PARTS.forEach((part, i) => draft.set(prefix + part, parts[i]!));
}
