/*
 * Translates between the general settings as typed and the strings of configuration block 3, and
 * tells why typed settings cannot be stored. Reading is lenient and gives empty fields for damaged
 * numbers. The check is meant to run before writing, because writing does not refuse anything and
 * turns unreadable numbers into 0. The policy decides how much is checked and written while the
 * light control is off.
 */
import { fromScaled, parseNumber, toScaled } from '@core/numbers';
import { ConfigDraft, ConfigReader } from '../../store/config-store';
import { IndoorLightPolicy } from './policies';

const FLAGS = {
  startLight: 'rule.3.light_enable',
  inNet: 'rule.3.net01_enable',
  outNet: 'rule.3.net02_enable',
  rainSnow: 'rule.3.net02_rain',
} as const;

/** Stored in tenths. */
const NUMBERS = {
  firstSun: 'rule.3.start_temp',
  endSun: 'rule.3.end_temp',
  maxWind: 'rule.3.net02_max_wind',
  returnWind: 'rule.3.net02_min_wind',
} as const;

/** What holds for the nets at all times of the day. Numbers are as typed, in ℃ and m/s. */
export interface LightSettings
  extends
    Readonly<Record<keyof typeof FLAGS, boolean>>,
    Readonly<Record<keyof typeof NUMBERS, string>> {
  /** "0" moves the outer net first, "1" both together. */
  readonly netName: '0' | '1';
}

export function readSettings(config: ConfigReader): LightSettings {
  // Anything but "1" counts as off, a missing key too.
  const isOn = (flag: keyof typeof FLAGS) => config.get(FLAGS[flag]) === '1';
  /** One end of a range says nothing without the other. */
  const range = (...fields: (keyof typeof NUMBERS)[]) => {
    // A stored 255 becomes 25.5; what cannot be read becomes empty.
    const values = fields.map((field) => fromScaled(config.get(NUMBERS[field]), 10));
    return values.includes('') ? ['', ''] : values;
  };
  const [firstSun = '', endSun = ''] = range('firstSun', 'endSun');
  const [maxWind = '', returnWind = ''] = range('maxWind', 'returnWind');
  return {
    startLight: isOn('startLight'),
    inNet: isOn('inNet'),
    outNet: isOn('outNet'),
    rainSnow: isOn('rainSnow'),
    firstSun,
    endSun,
    maxWind,
    returnWind,
    netName: config.get('rule.3.net_control_type') === '1' ? '1' : '0',
  };
}

/**
 * Also told when a field holds text that is no number, such as `8,5`.
 */
const MISSING: Readonly<Record<keyof typeof NUMBERS, string>> = {
  firstSun: '必须输入最小温度值',
  endSun: '必须输入最大温度值',
  maxWind: '请输入最大风速',
  returnWind: '请输入回撤风速',
};

/** Why these settings cannot be stored. With the light control off, empty fields are allowed. */
export function settingsFault(
  settings: LightSettings,
  ruleCount: number,
  { refusesNegatives, storesWhenOff }: IndoorLightPolicy,
): string | undefined {
  // With the control off, one edition stores no fields and so checks none. The other accepts empty
  // fields but not mistyped ones, which would silently be stored as 0. Ranges and the number of
  // rules do not matter here.
  if (!settings.startLight) {
    if (!storesWhenOff) return undefined;
    const mistyped = keysOf(NUMBERS).find(
      (field) => settings[field].trim() !== '' && parseNumber(settings[field]) === undefined,
    );
    return mistyped && MISSING[mistyped];
  }
  // NaN makes the comparisons below false, so a missing value is told as missing and not as out of
  // range.
  const number = (field: keyof typeof NUMBERS) => parseNumber(settings[field]) ?? NaN;
  const [from, to] = [number('firstSun'), number('endSun')];
  const [maxWind, returnWind] = [number('maxWind'), number('returnWind')];
  // Told in this order, first match only. Both temperature limits may be 0 or 99 but must differ;
  // the return wind must be below the maximum, so 3.5 and 3.5 is refused.
  const faults: readonly [isFault: boolean, text: string][] = [
    [isNaN(from), MISSING.firstSun],
    [isNaN(to), MISSING.endSun],
    [Math.min(from, to) < 0 || Math.max(from, to) > 99, '请输入正确的温度范围：0 - 99之间'],
    [from >= to, '最小温度值必须小于最大温度值'],
    [isNaN(maxWind), MISSING.maxWind],
    [isNaN(returnWind), MISSING.returnWind],
    [refusesNegatives && Math.min(maxWind, returnWind) < 0, '风速和回撤风速不能小于 0'],
    [returnWind >= maxWind, '风速回撤值必须小于最大风速值'],
    [ruleCount === 0, '请添加规则！'],
  ];
  return faults.find(([isFault]) => isFault)?.[1];
}

export function writeSettings(
  draft: ConfigDraft,
  settings: LightSettings,
  policy: IndoorLightPolicy,
): void {
  // Goes first, because it also prepares the configuration for the keys that follow.
  writeSwitch(draft, settings.startLight, policy);
  draft.set('rule.3.dev', '3');
  // The numbers stored earlier stay as they are, ready for when the control is turned on again.
  if (!settings.startLight && !policy.storesWhenOff) return;
  for (const field of keysOf(FLAGS)) draft.set(FLAGS[field], settings[field] ? '1' : '0');
  for (const field of keysOf(NUMBERS)) {
    // An empty field, allowed while the control is off, is stored as 0.
    draft.set(NUMBERS[field], toScaled(settings[field], 10) ?? '0');
  }
  draft.set('rule.3.net_control_type', settings.netName);
}

/**
 * Also used alone, when the switch is stored the moment it is moved.
 */
export function writeSwitch(draft: ConfigDraft, isOn: boolean, policy: IndoorLightPolicy): void {
  policy.prepare(draft);
  draft.set(FLAGS.startLight, isOn ? '1' : '0');
}

/**
 * Defined after its users, which is fine as long as they call it only once the module has loaded.
 */
const keysOf = <T extends object>(table: T) => Object.keys(table) as (keyof T)[];
