import { fromScaled } from '@core/numbers';
import { writeNumber } from '../stored-number';
import {
  FillLight,
  FillLightForm,
  Option,
  readNumber,
  readOption,
  readParts,
  writeParts,
} from './fill-light';

const BLOCK = 'fill_light.sunset.';

interface SunsetForm extends FillLightForm {
  /** Begins: "0" at sunset, "1" at the start time. */
  readonly type: Option;
  readonly start_time: string;
  /** "1": only while the light is below the limit. */
  readonly with_light_low: Option;
  readonly in_min_lux: string;
  readonly in_min_mol: string;
  readonly max_minute: string;
}

export const sunset: FillLight<SunsetForm> = {
  enable: `${BLOCK}enable`,

  read: (config, policy) => ({
    isOn: config.get(`${BLOCK}enable`) === '1',
    type: readOption(config, `${BLOCK}type`),
    start_time: readParts(config, `${BLOCK}in_`, policy.missingTime()),
    with_light_low:
      readOption(config, `${BLOCK}with_light_low`) || (policy.asksForChoices ? '' : '0'),
    in_min_lux: readNumber(config, `${BLOCK}in_min_lux`),
    in_min_mol: readNumber(config, `${BLOCK}in_min_mol`),
    max_minute: readNumber(config, `${BLOCK}max_minute`),
  }),

  fault(form, { isEntered, asksForChoices }) {
    if (!isEntered(form.in_min_mol)) return '启动补光的光总量最小值不能为空';
    if (!isEntered(form.max_minute)) return '补光总时间不能为空';
    if (asksForChoices && form.type === '') return '请选择补光开始方式';
    if (form.with_light_low === '1' && !isEntered(form.in_min_lux)) return '光照限制不能为空';
    if (form.with_light_low === '') return '请选择光照限制方式';
    if (form.type === '1' && form.start_time === '') return '请填写有效的补光开始时间';
    return undefined;
  },

  write(draft, form, { keepsUnused }) {
    if (form.type !== '') {
      draft.set(`${BLOCK}type`, form.type);
      writeParts(draft, `${BLOCK}in_`, form.type === '0' ? '00:00:00' : form.start_time);
    }
    draft.set(`${BLOCK}with_light_low`, form.with_light_low);
    if (form.with_light_low === '1') writeNumber(draft, `${BLOCK}in_min_lux`, form.in_min_lux);
    else if (!keepsUnused) draft.remove(`${BLOCK}in_min_lux`);
    writeNumber(draft, `${BLOCK}in_min_mol`, form.in_min_mol);
    writeNumber(draft, `${BLOCK}max_minute`, form.max_minute);
  },
};

/** So much light held for so long, in moles. */
export function lightTotal(lux: number, hours: number, minutes: number): string {
  return fromScaled(lux * (3600 * hours + 60 * minutes) * 18, 1_000_000_000);
}
