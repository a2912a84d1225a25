/*
 * Checks the way of a slot from typed text to stored settings and back, and the rules for what may
 * be typed. The conversion tests go through slotOf and editOf; the others call slotFault,
 * withWholeMinute and withTap directly. Most cases change a few fields of one valid slot, NEW, so
 * that a failure points to those fields.
 */
import { expect, test } from 'vitest';
import { readPropertyFile } from '@core/codec/property-file';
import { EMPTY_SLOT, FIRST_SLOT, SlotEdit, slotFault, withTap, withWholeMinute } from './slot-edit';
import { editOf, slotOf } from './slot-settings';

/**
 * Single digits on purpose: the first case expects them padded to 06:05:00.
 */
const NEW: SlotEdit = { ...FIRST_SLOT, start_hour: '6', start_minute: '5' };

/**
 * Leaves base undefined when none is given, so that the default of slotOf applies. A refusal is
 * thrown with the field's name, which makes the test fail and says where.
 */
function stored(edit: Partial<SlotEdit>, base?: string) {
  const result = slotOf({ ...NEW, ...edit }, base === undefined ? base : readPropertyFile(base));
  if ('refused' in result) throw result.refused;
  return result.slot;
}

test.each<[string, Partial<SlotEdit>, Record<string, string>]>([
  ['a new slot', {}, { start_time: '06:05:00', irri_method: 'seconds', irri_mseconds: '15000' }],
  [
    'runs with pauses',
    {
      ...withTap(NEW, 'cbx_by_circle'),
      irri_seconds02: '2.5',
      wait_seconds: '60',
      total_seconds: '5',
    },
    {
      irri_method: 'timer',
      irri_mseconds: '2500',
      irri_wait_mseconds: '60000',
      irri_total_mseconds: '300000',
    },
  ],
  [
    'a recipe by EC and pH',
    { ...withTap(NEW, 'cbx_accurate_ecph'), ec_target: '2.01', ph_target: '5.8', d_scale: '4' },
    {
      fert_method: 'times',
      fert_times: '',
      'fertilizer.mode': 'ec',
      'fertilizer.ec': '2010',
      'fertilizer.ph': '58',
      'fertilizer.scale_d': '4',
      'fertilizer.scale_a': '0',
    },
  ],
  [
    'fixed shares',
    { ...withTap(NEW, 'cbx_definite'), de_water_scale: '1', de_f_scale: '3' },
    { 'fertilizer.mode': 'scale', 'fertilizer.scale_water': '1', 'fertilizer.scale_f': '3' },
  ],
  [
    'a start by soil moisture',
    { ...withTap(NEW, 'cbx_check_grand'), min_grand_wet: '35' },
    { soil_humi_chk: '1', soil_humi_min: '350', irrwithradi: '0', sumRadio: '0' },
  ],
  [
    'limits',
    {
      cbx_check_temp: true,
      water_min_temp: '-2',
      water_max_temp: '30',
      cbx_radio_condition: true,
      water_max_radio: '0.29',
    },
    {
      temp_chk: '1',
      temp_min: '-20',
      temp_max: '300',
      radi_min: '0',
      radi_max: '29',
      humi_chk: '0',
    },
  ],
])('%s: stored in the units of the machine and shown again as typed', (_, edit, settings) => {
  // Several cases rest on exact decimals: in floating point 2.01 * 1000 is 2009.9999999999998 and
  // 0.29 * 100 is 28.999999999999996, yet 2010 and 29 must be stored.
  const slot = stored(edit);
  for (const [key, value] of Object.entries(settings))
    expect([key, slot.get(key)]).toEqual([key, value]);
  // Comparing the stored text after a second pass covers all settings, including those that the
  // case does not list.
  const again = stored(editOf(slot));
  expect(again.toText()).toBe(slot.toText());
});

// The base waters by flow, for which the editor has no line, and holds the key extra, which the
// app does not know. Both must survive opening and storing.
test('settings without a control stay, those of a slot that came with another way, too', () => {
  const base =
    'start_time=06:05:00^irri_method=flow^irri_flow_liter=120^fert_method=times^fert_times=3^fertilizer.mode=ec^fertilizer.water_msec_before=5000^soil_humi_stop=1^soil_humi_max=600^extra=9';
  const slot = stored(editOf(readPropertyFile(base)), base);
  for (const item of base.split('^')) expect(slot.toText().split('^')).toContain(item);
});

test('a typed text that is no number is refused where it would be stored', () => {
  // Limits are converted even while their box is off, so a bad text there is refused as well.
  expect(slotOf({ ...NEW, water_max_humi: '8o' })).toEqual({ refused: 'water_max_humi' });
  expect(slotOf({ ...NEW, irri_seconds: '-5' })).toEqual({ refused: 'irri_seconds' });
  // The pause belongs to watering in runs, which NEW does not use, so its text is never converted.
  expect(slotOf({ ...NEW, wait_seconds: 'unused' })).toHaveProperty('slot');
});

/**
 * Lacks the total time, so this set alone is refused; the cases below add it.
 */
const CIRCLE = { cbx_by_circle: true, irri_seconds02: '30', wait_seconds: '60' };

// The last two cases mark the end of the day: 22:00 plus 120 minutes ends at 24:00 and passes,
// while 22:05, with the minute of NEW, would end at 00:05 and is refused.
test.each<[Partial<SlotEdit>, string | undefined]>([
  [{ start_hour: '24' }, '请输入正确的开始时间(小时)'],
  [{ start_hour: '7a' }, '请输入正确的开始时间(小时)'],
  [{ cbx_by_amount: true, amount_li: 'x' }, '请输入正确的浇水量(x)'],
  [{ cbx_by_amount: true, amount_li: '0' }, '请输入正确的灌溉量'],
  [{ ...EMPTY_SLOT, start_hour: '7' }, '请输入正确的灌溉量'],
  [{ ...EMPTY_SLOT, start_hour: '7', irri_seconds: '60' }, '请输入目标EC和pH，或选择“每次都浇水”'],
  [{ fertilize_water: false, ec_target: '1.5', ph_target: '6' }, undefined],
  [{ fertilize_water: false, cbx_definite: true }, '请输入定比控制的比例'],
  [{ cbx_check_grand: true, min_grand_wet: '0' }, '请输入正确的土壤百分比(0)'],
  [{ radiation: true }, '请输入正确的辐射量()'],
  [{ ...CIRCLE, irri_seconds02: '0' }, '请输入正确的执行时间(秒)'],
  [{ ...CIRCLE, wait_seconds: 'abc' }, '请输入正确的等待时间(秒)'],
  [CIRCLE, '请输入正确的阶段总时间(分钟)'],
  [{ ...CIRCLE, start_hour: '22', start_minute: '0', total_seconds: '120' }, undefined],
  [
    { ...CIRCLE, start_hour: '22', total_seconds: '120' },
    '请输入正确的阶段总时间(分钟):\n时间超长了',
  ],
])('%j is refused with %j', (edit, fault) => {
  expect(slotFault({ ...NEW, ...edit })).toBe(fault);
});

// A valid minute stays as typed, '5' and not '05'; padding is left to startOf.
test('a minute that is none is the full hour', () => {
  const minutes = ['', '75', '5'].map((start_minute) => withWholeMinute({ ...NEW, start_minute }));
  expect(minutes.map(({ start_minute }) => start_minute)).toEqual(['00', '00', '5']);
});

// A tap on a ticked way to start clears it, so a slot can be left with no way chosen.
test('ways to start, to water and to fertilise exclude each other', () => {
  const byRadiation = withTap(withTap(FIRST_SLOT, 'cbx_check_grand'), 'radiation');
  expect(byRadiation).toMatchObject({ normal: false, cbx_check_grand: false, radiation: true });
  expect(withTap(byRadiation, 'radiation').radiation).toBe(false);
  const mixed = withTap(withTap(EMPTY_SLOT, 'cbx_accurate_ecph'), 'cbx_definite');
  expect(mixed).toMatchObject({ cbx_accurate_ecph: false, cbx_definite: true });
  expect(withTap(mixed, 'fertilize_water').cbx_definite).toBe(false);
});
