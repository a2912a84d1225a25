/*
 * Defines the editable form of a time slot, with a flag for each box and a text for each field,
 * and the rules for changing and checking it. The lists of boxes, channels and limits feed both
 * the types and the empty slot, so a new name is added in one place. withTap() keeps exclusive
 * boxes apart. Before storing, SlotEditing runs withWholeMinute() and then slotFault(), and
 * converts the slot only if no fault comes back.
 */
import { textsOf } from '@core/i18n/language';
import { NumberValidator } from '@core/numbers';
import { slotFaults } from './irrigation-strategy.texts';

export const CHANNELS = ['a', 'b', 'c', 'd', 'e', 'f'] as const;
export type Channel = (typeof CHANNELS)[number];

/** A slot waters only while these readings lie between their limits. */
export const LIMITS = [
  { box: 'cbx_check_light', min: 'water_min_light', max: 'water_max_light', key: 'illu', scale: 1 },
  { box: 'cbx_check_temp', min: 'water_min_temp', max: 'water_max_temp', key: 'temp', scale: 10 },
  { box: 'cbx_check_humi', min: 'water_min_humi', max: 'water_max_humi', key: 'humi', scale: 10 },
  {
    box: 'cbx_radio_condition',
    min: 'water_min_radio',
    max: 'water_max_radio',
    key: 'radi',
    scale: 100,
  },
] as const;

/** What a tap on a box switches off beside it. */
const EXCLUDES = {
  normal: ['cbx_check_grand', 'radiation'],
  cbx_check_grand: ['normal', 'radiation'],
  radiation: ['normal', 'cbx_check_grand'],
  isMutilRadi: [],
  cbx_by_time: ['cbx_by_amount', 'cbx_by_circle'],
  cbx_by_circle: ['cbx_by_time', 'cbx_by_amount'],
  fertilize_water: ['fertilize_every', 'fertilize_times', 'cbx_accurate_ecph', 'cbx_definite'],
  cbx_accurate_ecph: ['cbx_definite', 'fertilize_water'],
  cbx_definite: ['cbx_accurate_ecph', 'fertilize_water'],
  cbx_check_light: [],
  cbx_check_temp: [],
  cbx_check_humi: [],
  cbx_radio_condition: [],
  cbx_water_on_temp: [],
} as const satisfies Record<string, readonly string[]>;

export type Box = keyof typeof EXCLUDES;
const BOXES = Object.keys(EXCLUDES) as Box[];

/** Ways that no control offers. A slot that came with one keeps it until another is chosen. */
const KEPT_WAYS = ['cbx_by_amount', 'fertilize_every', 'fertilize_times'] as const;

/**
 * Each channel adds two fields, such as a_scale and de_a_scale, and each limit adds its min and
 * max.
 */
const FIELDS = [
  'start_hour',
  'start_minute',
  'maxinterval',
  'mininterval',
  'min_grand_wet',
  'sumRadio',
  'irri_seconds',
  'irri_seconds02',
  'wait_seconds',
  'total_seconds',
  'amount_li',
  'fert_times_to_ferti',
  'ec_target',
  'ph_target',
  'de_water_scale',
  ...CHANNELS.map((channel) => `${channel}_scale` as const),
  ...CHANNELS.map((channel) => `de_${channel}_scale` as const),
  ...LIMITS.map(({ min }) => min),
  ...LIMITS.map(({ max }) => max),
] as const;
export type Field = (typeof FIELDS)[number];

/** A time slot in the editor: texts as typed, in the units of the screen. */
export type SlotEdit = Readonly<
  Record<Box | (typeof KEPT_WAYS)[number], boolean> & Record<Field, string>
>;

/**
 * Object.fromEntries() loses the key names, hence the cast; it holds because boxes, kept ways and
 * fields together are the keys of SlotEdit.
 */
export const EMPTY_SLOT = Object.fromEntries([
  ...[...BOXES, ...KEPT_WAYS].map((box) => [box, false]),
  ...FIELDS.map((field) => [field, '']),
]) as SlotEdit;

/** What the editor offers at first. */
export const FIRST_SLOT: SlotEdit = {
  ...EMPTY_SLOT,
  normal: true,
  cbx_by_time: true,
  irri_seconds: '15',
  fertilize_water: true,
};

export function withTap(edit: SlotEdit, box: Box): SlotEdit {
  // Tapping radiation while normal is on gives radiation on, normal and cbx_check_grand off.
  // Tapping a box that is on turns it off and switches no other on.
  const others = Object.fromEntries(EXCLUDES[box].map((other) => [other, false]));
  return { ...edit, ...others, [box]: !edit[box] };
}

/** A minute that is none counts as the full hour. */
export function withWholeMinute(edit: SlotEdit): SlotEdit {
  return isUpTo(59, edit.start_minute) ? edit : { ...edit, start_minute: '00' };
}

function isUpTo(most: number, text: string): boolean {
  // Takes one or two digits, so "7" and "07" pass, while "", "-1", "7.5" and "007" do not.
  return /^\d{1,2}$/.test(text) && Number(text) <= most;
}

/** Why a slot cannot start or water as it is described. */
export function slotFault(edit: SlotEdit): string | undefined {
  const isPositive = (field: Field) =>
    NumberValidator.isNumeric(edit[field].trim()) && Number(edit[field]) > 0;
  const uis = textsOf(slotFaults);
  const typed = (text: string, field: Field) => text.replace('%', () => edit[field]);
  const { start_hour, start_minute, cbx_by_amount } = edit;
  // The first fault found is returned, so the order of the checks decides which message appears.
  if (!isUpTo(23, start_hour)) return uis.hour;
  if (cbx_by_amount && !NumberValidator.isNumeric(edit.amount_li)) {
    return typed(uis.flow, 'amount_li');
  }
  if (edit.cbx_check_grand && !isPositive('min_grand_wet')) return typed(uis.soil, 'min_grand_wet');
  if (edit.radiation && !isPositive('sumRadio')) return typed(uis.radiation, 'sumRadio');
  if (cbx_by_amount && !isPositive('amount_li')) return uis.noFlow;
  if (edit.cbx_by_circle) {
    if (!isPositive('irri_seconds02')) return uis.run;
    if (!isPositive('wait_seconds')) return uis.wait;
    if (!isPositive('total_seconds')) return uis.total;
    // total_seconds counts as minutes here. A start at 23:30 is minute 1410: a total of 30 ends at
    // 1440 and passes, 31 gives 1441 and is refused. The minute must already be a number, because
    // NaN would never exceed the limit.
    const end = Number(edit.total_seconds) + 60 * Number(start_hour) + Number(start_minute);
    if (end > 24 * 60) return uis.pastMidnight;
  } else if (!cbx_by_amount && edit.irri_seconds.trim() === '') return uis.noFlow;
  if (edit.fertilize_water) return undefined;
  const isTyped = (field: Field) => edit[field].trim() !== '';
  // One share is enough here, whereas EC and pH are needed together. These checks ask only whether
  // something is typed.
  if (edit.cbx_definite) return SHARES.some(isTyped) ? undefined : uis.noShares;
  return isTyped('ec_target') && isTyped('ph_target') ? undefined : uis.noRecipe;
}

/**
 * Can stand below slotFault() because it is read only when that function runs, after the module
 * has loaded.
 */
const SHARES = ['de_water_scale', ...CHANNELS.map((one) => `de_${one}_scale` as const)] as const;
