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

const BLOCK = 'fill_light.raise.';

interface SunriseForm extends FillLightForm {
  /** Begins: "0" at sunrise, "1" at the start time. */
  readonly type: Option;
  readonly start_time: string;
  readonly end_time: string;
  readonly air_max_light: string;
  readonly max_light: string;
}

export const sunrise: FillLight<SunriseForm> = {
  enable: `${BLOCK}enable`,

  read: (config, policy) => ({
    isOn: config.get(`${BLOCK}enable`) === '1',
    type: readOption(config, `${BLOCK}type`) || (policy.asksForChoices ? '' : '1'),
    start_time: readParts(config, `${BLOCK}in_`, policy.missingTime()),
    end_time: readParts(config, `${BLOCK}in_end_`, policy.missingTime()),
    air_max_light: readNumber(config, `${BLOCK}air_max_light`),
    max_light: readNumber(config, `${BLOCK}max_light`),
  }),

  fault(form, { isEntered }) {
    if (!isEntered(form.air_max_light)) return '气象站光照条件不能为空';
    if (!isEntered(form.max_light)) return '光照条件不能为空';
    if (form.type === '') return '请选择日出补光方式';
    const hasTimes = form.end_time !== '' && (form.type === '0' || form.start_time !== '');
    return hasTimes ? undefined : '请完整填写有效的开始和结束时间';
  },

  write(draft, form) {
    if (form.type !== '') draft.set(`${BLOCK}type`, form.type);
    writeParts(draft, `${BLOCK}in_`, form.type === '0' ? '00:00:00' : form.start_time);
    writeParts(draft, `${BLOCK}in_end_`, form.end_time);
    writeNumber(draft, `${BLOCK}air_max_light`, form.air_max_light);
    writeNumber(draft, `${BLOCK}max_light`, form.max_light);
  },
};
