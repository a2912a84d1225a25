import { ItemKind, Versions, mergeItems, Winner } from '@core/codec/merge';
import { CutReply } from '@core/failure';
import { fromScaled, toScaled } from '@core/numbers';

/** The alarms by text message that a site's service sends: which zones it watches, and whom it tells. */
export interface SmsConfig {
  readonly housedev: readonly SmsRecord[];
  readonly users: readonly SmsRecord[];
  readonly [other: string]: unknown;
}

/** One entry as it is stored. What the app does not know goes back as it came. */
export type SmsRecord = Readonly<Record<string, unknown>>;

export const SMS_CONFIG_FILE = 'config/sms.json';

export const NO_SMS_CONFIG: SmsConfig = { housedev: [], users: [] };

/** Throws for a text that is no such file. */
export function readSmsConfig(text: string): SmsConfig {
  const file: unknown = JSON.parse(text);
  if (!isRecord(file)) throw new CutReply();
  const config = {
    ...file,
    housedev: recordsOf(file['housedev']),
    users: recordsOf(file['users']),
  };
  config.users.forEach(watchOf);
  return config;
}

/** What two configurations have in common that mean the same: some programs of the site note which lines were chosen. */
export function meaningOf(config: SmsConfig | SmsRecord): string {
  return JSON.stringify(config, (key, value) => (key === 'color' ? undefined : value));
}

const entryKind = (nameOf: (entry: SmsRecord) => string): ItemKind<SmsRecord> => ({
  nameOf,
  isSame: (one, other, except) => {
    const named = except ? { name: '' } : {};
    return meaningOf({ ...one, ...named }) === meaningOf({ ...other, ...named });
  },
});
/** A greenhouse may have its name in each of its zones. */
const ZONES = entryKind((zone) => zoneName(memberOf(zone, 'name'), memberOf(zone, 'zone')));
const USERS = entryKind((user) => memberOf(user, 'name'));

/** Puts the zones and users that were edited here into what the device has by now. */
export function mergeSmsConfig(
  { before, mine, theirs }: Versions<SmsConfig>,
  winner: Winner,
): { file: SmsConfig; disputed: readonly string[] } {
  const merged = (list: 'housedev' | 'users', kind: ItemKind<SmsRecord>) =>
    mergeItems({ before: before[list], mine: mine[list], theirs: theirs[list] }, kind, winner);
  const [zones, users] = [merged('housedev', ZONES), merged('users', USERS)];
  return {
    file: { ...theirs, housedev: zones.items, users: users.items },
    disputed: [...zones.disputed, ...users.disputed],
  };
}

function recordsOf(value: unknown): readonly SmsRecord[] {
  const records = value ?? [];
  if (!Array.isArray(records) || !records.every(isRecord)) throw new CutReply();
  return records;
}

function isRecord(value: unknown): value is SmsRecord {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}

/** Some files hold numbers where this app writes texts. */
export function memberOf(record: SmsRecord | undefined, member: string): string {
  const value = record?.[member];
  return typeof value === 'string' || typeof value === 'number' ? String(value) : '';
}

/** A zone that the service watches. */
export const NO_DEVICE = {
  sn: '',
  zone: '',
  name: '',
  temp: '',
  humi: '',
  lux: '',
  ip: '',
  port: '',
};
export type SmsDevice = typeof NO_DEVICE;

export const NO_USER = { name: '', mobile: '', break: '' };
export type SmsUser = typeof NO_USER;

/** What a user is told about: limits in degrees, percent and lux. */
export const NO_WATCH = {
  dev: '',
  zone: '',
  max_temp: '',
  min_temp: '',
  max_humi: '',
  min_humi: '',
  max_lux: '',
};
export type SmsWatch = typeof NO_WATCH;

/** Reads a record into a form: the members that the form has, as texts. */
export function formOf<T extends Record<string, string>>(form: T, record: SmsRecord): T {
  return Object.fromEntries(Object.keys(form).map((key) => [key, memberOf(record, key)])) as T;
}

/** The other programs of the site show the line that was chosen last by this member. */
const CHOSEN = 'activebackblue';

export function withChosen(
  records: readonly SmsRecord[],
  place: number | undefined,
): readonly SmsRecord[] {
  return records.map((record, i) => {
    if (i === place) return { ...record, color: CHOSEN };
    return record['color'] === CHOSEN ? { ...record, color: '' } : record;
  });
}

export function withRecord(
  records: readonly SmsRecord[],
  place: number,
  change: SmsRecord,
): readonly SmsRecord[] {
  return records.map((record, i) => (i === place ? { ...record, ...change } : record));
}

export function withoutRecord(records: readonly SmsRecord[], place: number): readonly SmsRecord[] {
  return records.filter((_, i) => i !== place);
}

export function newUser(user: SmsUser): SmsRecord {
  return { name: user.name, mobile: user.mobile, watch: [], break: user.break, color: '' };
}

export function watchOf(user: SmsRecord | undefined): readonly SmsRecord[] {
  return recordsOf(user?.['watch']);
}

const LIMITS = { max_temp: 10, min_temp: 10, max_humi: 10, min_humi: 10, max_lux: 1 } as const;

export function watchForm(entry: SmsRecord): SmsWatch {
  const form = formOf(NO_WATCH, entry);
  const limits = Object.entries(LIMITS).map(([limit, scale]) => {
    const stored = memberOf(entry, limit);
    return [limit, scale === 1 ? stored : fromScaled(stored, scale)];
  });
  return { ...form, ...Object.fromEntries(limits) };
}

/** The limits as they are stored; undefined when one is no number. One that is left empty is 0. */
export function limitsOf(form: SmsWatch): SmsRecord | undefined {
  const limits = Object.entries(LIMITS).map(([limit, scale]) => {
    const typed = form[limit as keyof typeof LIMITS].trim();
    return [limit, toScaled(typed || '0', scale)] as const;
  });
  return limits.some(([, value]) => value === undefined) ? undefined : Object.fromEntries(limits);
}

export function zoneName(name: string, zone: string): string {
  return `${name}-${zone}区`;
}

/**
 * What an entry is called in the user's list: by its own zone, or else by another one of its controller.
 * Nothing for a controller that is not watched.
 */
export function watchName(devices: readonly SmsRecord[], sn: string, zone: string): string {
  const zones = devices.filter((one) => memberOf(one, 'sn') === sn);
  const device = zones.find((one) => memberOf(one, 'zone') === zone) ?? zones[0];
  return device ? zoneName(memberOf(device, 'name'), zone) : '';
}

/** Line breaks travel as "^", and "#$" ends a file. */
export function breaksSmsFile(texts: Readonly<Record<string, string>>): boolean {
  return Object.values(texts).some((text) => /\^|#\$/.test(text));
}
