import { breaksCaretText, caretEntries, plainValue } from '@core/codec/caret-text';
import { ControllerNames, isUnnamed } from '@core/services/name-config';

export const NAME_FILE = 'config/nameconfig.properties';

const SPARE = '备用';
const COUNT = 32;

/** The relays in their order, each with the device that it drives; the two of a motor drive the same. */
const RELAYS: readonly (readonly [factoryName: string, device: number])[] = [
  ['风机1', 1],
  ['风机2', 2],
  ['风机3', 3],
  ['循环风机', 4],
  ['水帘1', 5],
  ['水帘2', 6],
  ['加湿', 7],
  ['补光灯', 8],
  ['二氧化碳', 9],
  ['外网进', 10],
  ['外网退', 10],
  ['内网进', 11],
  ['内网退', 11],
  ['内保温进', 12],
  ['内保温退', 12],
  ['湿帘膜收', 13],
  ['湿帘膜放', 13],
  ['天窗开', 14],
  ['天窗关', 14],
  ['幕布5进', 15],
  ['幕布5退', 15],
  ['补光', 18],
  ['幕布1进', 16],
  ['幕布1退', 16],
  ['幕布2进', 17],
  ['幕布2退', 17],
  ['幕布3进', 25],
  ['幕布3退', 25],
  ['幕布4进', 26],
  ['幕布4退', 26],
  ['幕布6进', 27],
  ['幕布6退', 27],
];

const DRIVEN = new Set(RELAYS.map(([, device]) => device));

/** Motors are called by what the names of their two relays have in common. */
const FACTORY_NAMES: ControllerNames = {
  relays: RELAYS.map(([name]) => name),
  devices: numbers().map((device) => {
    const [name = SPARE, other] = RELAYS.flatMap(([relay, one]) => (one === device ? relay : []));
    return other ? name.slice(0, -1) : name;
  }),
};

/** The names of a controller while they are edited, by number from 1. */
export interface EditedNames {
  readonly relays: readonly string[];
  readonly devices: readonly string[];
  /** The file as it was read: what is not edited goes back as it came. */
  readonly stored: ReadonlyMap<string, string>;
}

interface NameRow {
  /** Counted from 0 */
  readonly no: number;
  /** The name that the relay left the factory with */
  readonly old: string;
  readonly new: string;
  readonly dev: string;
  readonly device: number;
  /** The relay whose row names the device; the motor's other relay shows that name only. */
  readonly namedBy: number;
}

/**
 * Names count up to the size that the file gives, as the controller's other readers take them. In a file that has
 * lost its size all count: they are written back.
 */
export function readNames(text: string): EditedNames {
  const entries = caretEntries(text);
  const valueOf = (key: string) => plainValue(entries.get(key) ?? '');
  const list = (kind: string) => {
    const stored = valueOf(`${kind}.size`);
    const size = /^\d+$/.test(stored) ? Number(stored) : COUNT;
    return numbers().map((number) => (number <= size ? valueOf(`${kind}.${number}`) : ''));
  };
  return { relays: list('switch'), devices: list('device'), stored: entries };
}

export function nameRows({ relays, devices }: EditedNames): NameRow[] {
  return RELAYS.map(([old, device], no) => ({
    no,
    old,
    new: relays[no]!,
    dev: devices[device - 1]!,
    device,
    namedBy: RELAYS.findIndex(([, other]) => other === device),
  }));
}

export function withName(
  names: EditedNames,
  kind: 'relays' | 'devices',
  number: number,
  name: string,
): EditedNames {
  return { ...names, [kind]: names[kind].map((old, i) => (i === number - 1 ? name : old)) };
}

/**
 * The names typed since `before`, put into the file that the controller has now. One that names nothing yet
 * stands for the names that controllers leave the factory with. `clashes` are those that somebody
 * else has changed, too: in the new `before` they stand as they did, until they are written.
 */
export function withTypedNames(
  present: EditedNames,
  before: EditedNames,
  edited: EditedNames,
): { names: EditedNames; before: EditedNames; clashes: string[] } {
  const current = isUnnamed(present) ? { ...present, ...FACTORY_NAMES } : present;
  const merge = (kind: 'relays' | 'devices') =>
    current[kind].map((now, i) => {
      const [old, name] = [before[kind][i]!, edited[kind][i]!.trim()];
      if (name === old) return { name: now, before: now };
      const isClash = now !== old && now !== name;
      return { name, before: isClash ? old : now, clash: isClash ? now : undefined };
    });
  const [relays, devices] = [merge('relays'), merge('devices')];
  const listed = (key: 'name' | 'before') => ({
    ...present,
    relays: relays.map((one) => one[key]),
    devices: devices.map((one) => one[key]),
  });
  const clashes = [...relays, ...devices].flatMap(({ clash }) => clash ?? []);
  return { names: listed('name'), before: listed('before'), clashes };
}

/** As the controller has them once it has taken the file: what no relay drives is a spare. */
export function namesToStore({ relays, devices }: EditedNames): ControllerNames {
  return {
    relays: relays.map((name) => name.trim()),
    devices: devices.map((name, i) => (DRIVEN.has(i + 1) ? name.trim() : SPARE)),
  };
}

/** True when a typed name would end its entry in the file, and begin another. */
export function hasBreakingName(names: EditedNames): boolean {
  return nameEntries(names).some(([key, text]) => {
    return text !== names.stored.get(key) && breaksCaretText(text);
  });
}

/** Names first, then all else in the file, such as the variables' names. */
export function nameFileText(names: EditedNames): string {
  const others = [...names.stored].filter(([key]) => !/^(switch|device)\./.test(key));
  const entries = [...nameEntries(names), ...others];
  return entries.map(([key, text]) => `${key}=${text}^`).join('') + '#$';
}

function nameEntries(names: EditedNames): (readonly [key: string, text: string])[] {
  const { relays, devices } = namesToStore(names);
  const list = (kind: string, texts: readonly string[]) => [
    [`${kind}.size`, String(COUNT)] as const,
    ...texts.map((text, i) => {
      const key = `${kind}.${i + 1}`;
      const stored = names.stored.get(key) ?? '';
      return [key, plainValue(stored) === text ? stored : text] as const;
    }),
  ];
  return [...list('switch', relays), ...list('device', devices)];
}

function numbers(): number[] {
  return Array.from({ length: COUNT }, (_, i) => i + 1);
}
