/**
 * The vocabulary of a controller's configuration. Each setting has a flat dotted key such as
 * `warn.2.type` and, in the pro edition's JSON document, a place such as `warnings[1].type`. One
 * tree describes both.
 */
export interface KeyNode {
  /** The key holds a value of its own. */
  text?: true;
  fields?: ReadonlyMap<string, KeyNode>;
  items?: Items;
  /** The name in the document where it differs from the key's segment. */
  member?: string;
  /**
   * Where the own value of a key with fields stands: under this name among the fields. Without it
   * the value stands beside their object, under the key's own segment.
   */
  ownMember?: string;
}

interface Items {
  first: 0 | 1;
  last: number;
  at: (item: number) => KeyNode | undefined;
  /** The list's length is a setting too. */
  counted: boolean;
  /** The member that holds the items, where the list is an object with fields beside them. */
  member?: string;
  /** The items are members named by their numbers, not positions of an array. */
  named?: true;
}

/** Member names and array positions from the document's root. */
export type Place = readonly (string | number)[];

export const MAX_ITEMS = 1000;

/** The document's member for flat keys that have no place of their own. */
export const LEGACY_MEMBER = '$legacy';

const TEXT: KeyNode = { text: true };

const all = (names: string, node: KeyNode) =>
  Object.fromEntries(names.split(/\s+/).map((name) => [name, node]));
const texts = (names: string) => all(names, TEXT);
const group = (fields: Record<string, KeyNode>, more?: KeyNode): KeyNode => ({
  fields: new Map(Object.entries(fields)),
  ...more,
});
const items = (item: KeyNode, more?: Partial<Items>): Items => ({
  first: 1,
  last: MAX_ITEMS,
  at: () => item,
  counted: true,
  ...more,
});
const list = (item: KeyNode, more?: KeyNode): KeyNode => ({ items: items(item), ...more });
const records = (names: string, more?: KeyNode) => list(group(texts(names)), more);

const curtainSide = group({
  ...texts('lagSeconds minimumDelaySeconds responsePBand rainMaxOpeningPercent'),
  temperatureOpeningCurve: records('temperatureDifferenceC openingPercent'),
  windSpeedInfluenceCurve: records('windSpeedMps influence maxOpeningPercent'),
});

const ventilationCurtain = {
  curtainId: TEXT,
  windward: curtainSide,
  leeward: curtainSide,
};

const ventilation = group({
  entry: group({
    ...texts(`forcedCoolingStartTemperatureC forcedHeatingStartTemperatureC indoorTemperatureAboveC
      indoorTemperatureBelowC outdoorIlluminanceAboveLux outdoorIlluminanceBelowLux`),
    lightTemperatureInfluenceCurve: records('illuminanceLux temperatureInfluence'),
  }),
  temperature: group({
    ...texts('sequentialExecution targetTemperatureC deadbandC'),
    curtains: list(
      group({
        ...ventilationCurtain,
        lightEffect: group({ source: TEXT, curve: records('illuminanceLux influencePercent') }),
        outdoorHumidityEffect: group({ curve: records('humidityPercent influencePercent') }),
      }),
    ),
  }),
  humidity: group({
    ...texts(`sequentialExecution lowHumidityControlMode targetRelativeHumidityPercent
      deadbandPercent priorityTemperatureMinC priorityTemperatureMaxC lockSeconds`),
    curtains: list(group(ventilationCurtain)),
  }),
});

const schedule = group({
  dev: TEXT,
  group: list(
    group({
      ...texts(`start end target_temperature stop_frequency irachow iraclt irac_start_temp
        irac_lt_stop_temp irac_stop_temp irAcTemp irAcModel irAcWind`),
      rule: records(
        `dev value cancelvalue standardwet wetcancelvalue pidenabled
         pidtarget piddeadzone pidfactor wstfactor luxfactor maxfirstorder minfirstorder
         maxfirstvalue minfirstvalue maxpidorder minpidorder pidministep
         coolTemp hotTemp maxairTemp curtonlist`,
        { member: 'rules' },
      ),
      ventilation,
    }),
  ),
});

const indoorLight = group({
  ...texts(`dev light_enable start_temp end_temp net02_max_wind net02_min_wind net02_rain
    net01_enable net02_enable net_control_type`),
  group: records('start end start_lux end_lux error_lux delay'),
});

const soilWatering = group(texts('dev wet duration control'));

const ruleBlocks: Record<number, KeyNode> = {
  1: schedule,
  3: indoorLight,
  4: soilWatering,
  5: soilWatering,
  6: soilWatering,
};

const conditionTask = group({
  ...texts(`id name start end period_type period valid trigger_type delay_second check_condition
    switcher`),
  ...all(
    `temp wet light air_temp air_wet air_light radiation photosyn air_radiation air_photosyn
     windspeed gnd_temp1 gnd_wet1 gnd_temp2 gnd_wet2 gnd_temp3 gnd_wet3 co2`,
    group(texts('on begin_value end_value')),
  ),
  max_temp_diff: group(texts('on value')),
  rainsnow: group(texts('on')),
  ...all(
    `out_net_as_if innet_as_if keep_as_warm sky_as_if side_as_if side3_as_if extnet1_as_if
     extnet2_as_if extnet3_as_if extnet4_as_if extnet5_as_if`,
    group(texts('value'), { text: true, ownMember: 'enabled' }),
  ),
});

const fromZeroUncounted = items(TEXT, { first: 0, counted: false });

export const ROOT = group({
  ...texts('version ascending_threshold descending_threshold min_duration'),
  dir: { items: items(TEXT, { last: 11, counted: false, named: true }) },
  templatCompany: { items: fromZeroUncounted },
  templatNimbo: { items: fromZeroUncounted },
  rule: { items: items(TEXT, { at: (block) => ruleBlocks[block] }), member: 'rules' },
  warn: records('type level symbol start_time end_time value', { member: 'warnings' }),
  irac: records('address name temp model wind'),
  hc: list(
    group(
      texts('name isWarm chgtemp canceltemp min_minute humi_run_sec humi_break_sec humi_code'),
      { items: items(TEXT, { member: 'controls' }) },
    ),
  ),
  triggerjob: list(conditionTask, { member: 'triggerjobs' }),
  light: group({
    min_light: TEXT,
    period: { items: items(group(texts('id name offset hours minutes')), { first: 0 }) },
  }),
  fill_light: group({
    daily: group(
      texts(`air_max_lux air_min_lux closeWhenShade enable max_light min_light swith_delay_minute
        type`),
    ),
    raise: group(
      texts(`air_max_light enable in_end_hour in_end_minute in_end_second in_hour in_minute
        in_second max_light type`),
    ),
    sunset: group(
      texts(`enable in_hour in_min_lux in_min_mol in_minute in_second max_minute type
        with_light_low`),
    ),
  }),
  weatherlight: group(
    texts('time start_hour start_minute end_hour end_minute over_max_seconds over_min_seconds'),
    {
      text: true,
      member: 'weather',
      items: items(group(texts('lux id percent')), { member: 'thresholds' }),
    },
  ),
  weatherillu: list(
    group({
      ...texts('start_hour start_minute over_max_seconds over_min_seconds'),
      rule: records('lux id percent', { member: 'rules' }),
    }),
  ),
  constraint: group({
    ...texts(`addfan_time addwet_time break_fan break_wet break_wettime breakfan_time enable
      fans_sidewin_option fans_skywin_option outnet_maxwindspeed outnet_minwindspeed period
      rain_close_fan_option rain_outnet_option rain_skywin_option sidewin_maxwindspeed
      sidewin_minwindspeed sidewin_skywin_option skywin_maxwindspeed skywin_minwindspeed
      wind_outnet_option wind_sidewin_option wind_skywin_option`),
    ws: records('cond code max_value min_value wind_direction'),
    ds: records('name code ctrl'),
  }),
  ac: group(
    texts(`ac_address ac_seq br_enbale_fan br_fan_end_temperature br_fan_start_temperature
      br_fan_stop_temperature br_start_AC_temperature br_stop_AC_temperature dk_enable_fan
      dk_fan_end_temperature dk_fan_start_temperature dk_fan_stop_temperature
      dk_start_AC_temperature dk_stop_AC_temperature enbale_light_on_bright end_hour end_minute
      plant_valid st_hour st_minute`),
  ),
});

export function childNode(node: KeyNode | undefined, segment: string): KeyNode | undefined {
  if (!isNumericSegment(segment)) return node?.fields?.get(segment);
  const numbers = node?.items;
  if (!numbers || (segment.length > 1 && segment.startsWith('0'))) return undefined;
  const item = Number(segment);
  return item >= numbers.first && item <= numbers.last ? numbers.at(item) : undefined;
}

export function findNode(key: string): KeyNode | undefined {
  let node: KeyNode | undefined = ROOT;
  for (const segment of key.split('.')) {
    node = childNode(node, segment);
    if (!node) return undefined;
  }
  return node;
}

export function isNumericSegment(segment: string): boolean {
  return /^[0-9]+$/.test(segment);
}

/** Whether the key holds a value; the length of a list is a count key. */
export function isKnownLegacyKey(key: string): boolean {
  return findNode(key)?.text === true;
}

export function isCountKey(key: string): boolean {
  if (!key.endsWith('size')) return false;
  const path = countedList(key);
  return countKeyOf(path) === key && findNode(path)?.items?.counted === true;
}

export function isSupportedFlatKey(key: string): boolean {
  return isKnownLegacyKey(key) || isCountKey(key);
}

/** `warn` is counted by `warn.size`, `rule` by `size`, `rule.1.group` by `rule.1.groupsize`. */
export function countKeyOf(path: string): string {
  if (path === 'rule') return 'size';
  return path.endsWith('.group') ? `${path}size` : `${path}.size`;
}

/** The path of the list that a count key counts. */
export function countedList(countKey: string): string {
  if (countKey === 'size') return 'rule';
  return countKey.endsWith('.groupsize')
    ? countKey.slice(0, -'size'.length)
    : countKey.slice(0, -'.size'.length);
}

export function firstItem(path: string): 0 | 1 {
  return findNode(path)?.items?.first ?? 1;
}

/** Where the block of a key stands in the document. */
export function placeOf(key: string): Place | undefined {
  return locate(key)?.place;
}

/** Where the value of a key stands; nowhere when the key holds none. */
export function valuePlace(key: string): Place | undefined {
  const found = locate(key);
  if (!found?.node.text) return undefined;
  const { node, place } = found;
  if (node.ownMember) place.push(node.ownMember);
  else if (node.fields) place[place.length - 1] = lastSegment(key);
  return place;
}

function locate(key: string): { node: KeyNode; place: (string | number)[] } | undefined {
  const place: (string | number)[] = [];
  let node: KeyNode = ROOT;
  for (const segment of key.split('.')) {
    const child = childNode(node, segment);
    if (!child) return undefined;
    if (!isNumericSegment(segment)) place.push(child.member ?? segment);
    else {
      const { first, member, named } = node.items!;
      if (member) place.push(member);
      place.push(named ? segment : Number(segment) - first);
    }
    node = child;
  }
  return { node, place };
}

/** Where the array of a counted list stands. */
export function listPlace(path: string): Place | undefined {
  const place = placeOf(path);
  const member = findNode(path)?.items?.member;
  return place && member ? [...place, member] : place;
}

export const lastSegment = (key: string) => key.slice(key.lastIndexOf('.') + 1);

const ARRAYS = new Set(
  `rule warn triggerjob irac hc weatherillu light.period templatCompany templatNimbo constraint.ws
   constraint.ds`.split(/\s+/),
);
const ARRAYS_ANYWHERE = new Set(
  `rule curtains lightTemperatureInfluenceCurve temperatureOpeningCurve windSpeedInfluenceCurve
   curve`.split(/\s+/),
);

/** Whether the document must hold an array here, also among content that has no keys. */
export function isKnownArrayPath(path: string): boolean {
  if (ARRAYS.has(path)) return true;
  const last = lastSegment(path);
  if (last === path) return false;
  return ARRAYS_ANYWHERE.has(last) || (last === 'group' && /^rule\.[0-9]+\.group$/.test(path));
}
