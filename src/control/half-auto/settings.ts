import { fromScaled, toScaled } from '@core/numbers';
import { CURTAINS, CurtainField, SwitchField } from '@core/outputs/outputs';
import { PositionCode, isPositionCode } from '@core/outputs/position-code';
import { TemporaryOutput, TemporarySettings } from './temporary-control.service';

export type TemporarySwitch = Extract<TemporaryOutput, SwitchField>;

const SWITCHES: readonly TemporarySwitch[] = [
  'fan1',
  'fan2',
  'fan3',
  'curton1',
  'curton2',
  'circle',
];

/** Controllers store these in tenths. */
const THRESHOLDS = ['temperature', 'humidity', 'cancelTemperature', 'cancelHumidity'] as const;
const SECONDS = ['runSeconds', 'breakSeconds'] as const;

export type Entry = (typeof THRESHOLDS | typeof SECONDS)[number];

interface CurtainSetting {
  on: boolean;
  /** Empty when the controller told no position. */
  value: PositionCode | '';
  /** What the curtain goes back to when it is switched on again. */
  remembered: PositionCode;
}

/** The settings as the user edits them. */
export interface Draft {
  /** As typed. */
  entries: Readonly<Record<Entry, string>>;
  switches: Readonly<Record<TemporarySwitch, boolean>>;
  curtains: Readonly<Record<CurtainField, CurtainSetting>>;
}

function record<K extends string, V>(keys: readonly K[], value: (key: K) => V): Record<K, V> {
  return Object.fromEntries(keys.map((key) => [key, value(key)])) as Record<K, V>;
}

const CURTAIN_FIELDS = CURTAINS.map((curtain) => curtain.field);

export const EMPTY_DRAFT: Draft = {
  entries: record([...THRESHOLDS, ...SECONDS], () => ''),
  switches: record(SWITCHES, () => false),
  curtains: record(CURTAIN_FIELDS, () => ({ on: false, value: 'Z', remembered: 'Z' })),
};

export function draftFrom(settings: TemporarySettings, before: Draft): Draft {
  return {
    entries: {
      ...record(THRESHOLDS, (key) => fromScaled(settings[key] || '0', 10)),
      ...record(SECONDS, (key) => settings[key]),
    },
    switches: record(SWITCHES, (key) => settings[key] === '1'),
    curtains: record(CURTAIN_FIELDS, (key) => {
      const { remembered } = before.curtains[key];
      const code = settings[key];
      if (code === 'Z') return { on: false, value: 'Z', remembered };
      return isPositionCode(code)
        ? { on: true, value: code, remembered: code }
        : { on: true, value: '', remembered };
    }),
  };
}

/** Applies what was edited since `before` to the settings as they are `now`: others may have changed the rest. */
export function withEdits(now: Draft, before: Draft, edited: Draft): Draft {
  const merge = <K extends string, V>(part: (draft: Draft) => Readonly<Record<K, V>>) => {
    const [old, mine] = [part(before), part(edited)];
    const isEdited = (key: K) => JSON.stringify(mine[key]) !== JSON.stringify(old[key]);
    return record(Object.keys(old) as K[], (key) => (isEdited(key) ? mine : part(now))[key]);
  };
  return {
    entries: merge((draft) => draft.entries),
    switches: merge((draft) => draft.switches),
    curtains: merge((draft) => draft.curtains),
  };
}

/** Switches a curtain on or off. Off means that it is left alone; on sends it back to its last position. */
export function withCurtainSwitched(draft: Draft, field: CurtainField): Draft {
  const curtain = draft.curtains[field];
  const on = !curtain.on;
  const switched = { ...curtain, on, value: on ? curtain.remembered : 'Z' } as const;
  return { ...draft, curtains: { ...draft.curtains, [field]: switched } };
}

/** Returns the settings for the controller, or the entry that the user has to correct first. */
export function settingsOf(draft: Draft): TemporarySettings | { refused: Entry | 'position' } {
  const isOpen = CURTAIN_FIELDS.some((key) => draft.curtains[key].on && !draft.curtains[key].value);
  if (isOpen) return { refused: 'position' };

  const entries = {
    ...record(THRESHOLDS, (key) => whole(toScaled(draft.entries[key], 10))),
    ...record(SECONDS, (key) => {
      const seconds = whole(toScaled(draft.entries[key], 1));
      if (seconds !== undefined && !seconds.startsWith('-')) return seconds;
      // Without the loop fan the entries are not on the screen and count for nothing.
      return draft.switches.circle ? undefined : '0';
    }),
  };
  const wrong = ([...THRESHOLDS, ...SECONDS] as const).find((key) => entries[key] === undefined);
  if (wrong) return { refused: wrong };

  return {
    ...(entries as Record<Entry, string>),
    ...record(SWITCHES, (key) => (draft.switches[key] ? '1' : '0')),
    ...record(CURTAIN_FIELDS, (key) => (draft.curtains[key].on ? draft.curtains[key].value : 'Z')),
  };
}

/** Returns only whole numbers that fit: the message has room for nine characters and none for a fraction. */
function whole(text: string | undefined): string | undefined {
  return text !== undefined && /^-?\d+$/.test(text) && text.length <= 9 ? text : undefined;
}

/** Remembers the positions that were sent, so that switching a curtain on again brings them back. */
export function withSentRemembered(draft: Draft): Draft {
  const curtains = record(CURTAIN_FIELDS, (key) => {
    const curtain = draft.curtains[key];
    return curtain.on && curtain.value ? { ...curtain, remembered: curtain.value } : curtain;
  });
  return { ...draft, curtains };
}
