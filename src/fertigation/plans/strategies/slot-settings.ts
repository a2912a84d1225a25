/*
 * Translates a slot between the settings of the machine and the text fields of the editor. editOf
 * divides the stored whole numbers into the units on screen, and slotOf multiplies them back,
 * giving either a slot or the first field it cannot convert. The scales must agree in both
 * directions, or a slot would change just by being opened and saved. Settings that the editor does
 * not show come through from the base slot.
 */
import { readPropertyFile } from '@core/codec/property-file';
import { fromScaled, toScaled } from '@core/numbers';
import { CHANNELS, Channel, EMPTY_SLOT, Field, LIMITS, SlotEdit } from './slot-edit';
import { TimeSlot, startTimeOf } from './strategy-file';

const SECOND = 1000;
const MINUTE = 60 * SECOND;

/** Settings of a slot that only other tools change. */
const WITHOUT_CONTROL = [
  'soil_humi_stop',
  'soil_humi_max',
  'fertilizer.water_msec_before',
  'fertilizer.water_msec_after',
];

/** A slot as the editor shows it. */
export function editOf(slot: TimeSlot): SlotEdit {
  const isOn = (key: string) => slot.get(key) === '1';
  // The scale is the number of stored units in one shown unit: 2010 at scale 1000 is 2.01.
  const shown = (key: string, scale = 1) => fromScaled(slot.get(key), scale);
  // The seconds are dropped here and written as 00 by startOf. A missing start time leaves hour
  // and minute empty.
  const [start_hour = '', start_minute = ''] = startTimeOf(slot).split(':');
  const cbx_check_grand = isOn('soil_humi_chk');
  // Any positive number counts as on; a missing setting becomes NaN, which is not above 0.
  const radiation = Number(slot.get('irrwithradi')) > 0;
  // EMPTY_SLOT comes first, so fields that the later parts leave out, such as those of the ways
  // not in use, have a value.
  return {
    ...EMPTY_SLOT,
    start_hour,
    start_minute,
    maxinterval: shown('maxinterval'),
    mininterval: shown('mininterval'),
    normal: !cbx_check_grand && !radiation,
    cbx_check_grand,
    min_grand_wet: cbx_check_grand ? shown('soil_humi_min', 10) : '',
    radiation,
    sumRadio: radiation ? shown('sumRadio') : '',
    isMutilRadi: isOn('isMutilRadi'),
    ...amountOf(slot, shown),
    fertilize_water: slot.get('fert_method') === 'water',
    fertilize_times: slot.get('fert_method') === 'times',
    fertilize_every: !['water', 'times'].includes(slot.get('fert_method') ?? ''),
    fert_times_to_ferti: shown('fert_times'),
    ...recipeOf(slot, shown),
    ...fieldsOf(LIMITS, ({ box, min, max, key, scale }) => {
      // Values behind a box that is off are shown empty, so storing the slot again turns them into
      // 0.
      const on = isOn(`${key}_chk`);
      return {
        [box]: on,
        [min]: on ? shown(`${key}_min`, scale) : '',
        [max]: on ? shown(`${key}_max`, scale) : '',
      };
    }),
    cbx_water_on_temp: isOn('start_water_temperature'),
  };
}

type Shown = (key: string, scale?: number) => string;

function amountOf(slot: TimeSlot, shown: Shown): Partial<SlotEdit> {
  switch (slot.get('irri_method')) {
    case 'seconds':
      return { cbx_by_time: true, irri_seconds: shown('irri_mseconds', SECOND) };
    case 'flow':
      return { cbx_by_amount: true, amount_li: shown('irri_flow_liter') };
    // Also takes in a missing or unknown method, which therefore opens as watering in runs with
    // pauses.
    default:
      return {
        cbx_by_circle: true,
        irri_seconds02: shown('irri_mseconds', SECOND),
        wait_seconds: shown('irri_wait_mseconds', SECOND),
        total_seconds: shown('irri_total_mseconds', MINUTE),
      };
  }
}

function recipeOf(slot: TimeSlot, shown: Shown): Partial<SlotEdit> {
  switch (slot.get('fertilizer.mode')) {
    case 'ec':
      return {
        cbx_accurate_ecph: true,
        ec_target: shown('fertilizer.ec', 1000),
        ph_target: shown('fertilizer.ph', 10),
        ...fieldsOf(CHANNELS, (one) => ({ [`${one}_scale`]: shown(`fertilizer.scale_${one}`) })),
      };
    case 'scale':
      return {
        cbx_definite: true,
        de_water_scale: shown('fertilizer.scale_water'),
        ...fieldsOf(CHANNELS, (one) => ({ [`de_${one}_scale`]: shown(`fertilizer.scale_${one}`) })),
      };
    // No recipe box is ticked for other modes, such as the '0' that storedFertilizer writes for
    // plain water.
    default:
      return {};
  }
}

/** The fields that each row of a table adds. */
function fieldsOf<Row, Value>(
  rows: readonly Row[],
  fields: (row: Row) => Record<string, Value>,
): Record<string, Value> {
  // Later rows win where two add the same key; no rows give an empty object.
  return Object.assign({}, ...rows.map(fields));
}

/** The start time as the machine keeps it. */
export function startOf({ start_hour, start_minute }: SlotEdit): string {
  // Hour 6 and minute 5 give 06:05:00, and an empty part becomes 00. The fixed width lets start
  // times be sorted as text.
  return `${start_hour.padStart(2, '0')}:${start_minute.padStart(2, '0')}:00`;
}

/**
 * The slot as the machine keeps it. `base` is the slot that was opened or is replaced: its settings that
 * no control shows stay. A typed text that is no number is refused: the machine would take it for one.
 */
export function slotOf(
  edit: SlotEdit,
  base = readPropertyFile(''),
): { slot: TimeSlot } | { refused: Field } {
  // Filled by stored() while settings is being built, so it may be read only after that.
  let refused: Field | undefined;
  const stored = (field: Field, scale = 1): string => {
    const text = edit[field].trim();
    // An empty field counts as 0 and is not refused.
    const value = text === '' ? '0' : toScaled(text, scale);
    // Only the two temperature limits may be below zero: -2 degrees is stored as -20.
    const mayFreeze = field === 'water_min_temp' || field === 'water_max_temp';
    // Keeps the first refused field, in the order in which the settings below are built.
    if (value === undefined || (value.startsWith('-') && !mayFreeze)) refused ??= field;
    // Only a placeholder for the refused case; the result is then thrown away.
    return value ?? '0';
  };
  const bit = (on: boolean) => (on ? '1' : '0');
  // Soil moisture starts the slot only if no other way is on. Should both be ticked, radiation
  // wins, as it is stored without such a check.
  const hasSoilStart = edit.cbx_check_grand && !edit.normal && !edit.radiation;
  const settings = {
    start_time: startOf(edit),
    maxinterval: stored('maxinterval'),
    mininterval: stored('mininterval'),
    soil_humi_chk: bit(hasSoilStart),
    soil_humi_min: hasSoilStart ? stored('min_grand_wet', 10) : '0',
    irrwithradi: bit(edit.radiation),
    sumRadio: edit.radiation ? stored('sumRadio') : '0',
    isMutilRadi: bit(edit.isMutilRadi),
    ...storedAmount(edit, stored),
    ...storedFertilizer(edit, stored),
    ...fieldsOf(LIMITS, ({ box, min, max, key, scale }) => ({
      [`${key}_chk`]: bit(edit[box]),
      [`${key}_min`]: stored(min, scale),
      [`${key}_max`]: stored(max, scale),
    })),
    start_water_temperature: bit(edit.cbx_water_on_temp),
  };
  if (refused) return { refused };
  const slot = base.edit((draft) => {
    // Writes each setting, also those that are off, so that no old value of the base stays behind
    // a cleared choice.
    for (const [key, value] of Object.entries(settings)) draft.set(key, value);
    // Fills these in only where the base has none; a value that is there is kept.
    for (const key of WITHOUT_CONTROL) if (draft.get(key) === undefined) draft.set(key, 0);
  });
  return { slot };
}

type Stored = (field: Field, scale?: number) => string;

function storedAmount(edit: SlotEdit, stored: Stored): Record<string, string> {
  // Blanks the values of all ways first, so a slot changed from flow to seconds does not keep its
  // old irri_flow_liter. Each branch must spread this before its own values.
  const none = {
    irri_mseconds: '',
    irri_flow_liter: '',
    irri_wait_mseconds: '',
    irri_total_mseconds: '',
  };
  if (edit.cbx_by_amount) {
    return { ...none, irri_method: 'flow', irri_flow_liter: stored('amount_li') };
  }
  if (!edit.cbx_by_circle) {
    return { ...none, irri_method: 'seconds', irri_mseconds: stored('irri_seconds', SECOND) };
  }
  return {
    ...none,
    irri_method: 'timer',
    irri_mseconds: stored('irri_seconds02', SECOND),
    irri_wait_mseconds: stored('wait_seconds', SECOND),
    irri_total_mseconds: stored('total_seconds', MINUTE),
  };
}

function storedFertilizer(edit: SlotEdit, stored: Stored): Record<string, string> {
  const isWater = edit.fertilize_water;
  // What is left when neither water nor every time is chosen.
  const isTimes = !isWater && !edit.fertilize_every;
  const hasRatios = !isWater && (edit.cbx_definite || edit.cbx_accurate_ecph);
  const ratio = (channel: Channel) =>
    stored(edit.cbx_definite ? `de_${channel}_scale` : `${channel}_scale`);
  // For plain water the recipe is stored as 0 and its fields are not converted, so bad text in
  // them is not refused. Otherwise EC, pH and the water share are converted whichever recipe is
  // ticked.
  return {
    fert_method: isWater ? 'water' : isTimes ? 'times' : 'always',
    fert_times: isTimes && edit.fert_times_to_ferti ? stored('fert_times_to_ferti') : '',
    'fertilizer.mode': isWater ? '0' : edit.cbx_definite ? 'scale' : 'ec',
    'fertilizer.ec': isWater ? '0' : stored('ec_target', 1000),
    'fertilizer.ph': isWater ? '0' : stored('ph_target', 10),
    'fertilizer.ph_flag': '0',
    'fertilizer.scale_water': isWater ? '0' : stored('de_water_scale'),
    ...fieldsOf(CHANNELS, (channel) => ({
      [`fertilizer.scale_${channel}`]: hasRatios ? ratio(channel) : '0',
    })),
  };
}
