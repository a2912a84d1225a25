/*
 * Reads, checks and writes the daytime fill light settings under the `fill_light.daily.` keys.
 * `read` turns the configuration into a form, `fault` gives the first message that applies to it,
 * and `write` puts it into a draft. LIMITS links the last two: the chosen `type` decides which
 * pair of limits is demanded and stored.
 */
import { writeNumber } from '../stored-number';
import { FillLight, FillLightForm, Option, readNumber, readOption } from './fill-light';

const BLOCK = 'fill_light.daily.';

interface DaytimeForm extends FillLightForm {
  /** The reading that decides: "0" is the weather station's light, "1" the indoor light. */
  readonly type: Option;
  readonly air_min_lux: string;
  readonly air_max_lux: string;
  readonly min_light: string;
  readonly max_light: string;
  readonly swith_delay_minute: string;
  readonly closeWhenShade: boolean;
}

export type LightLimit = 'air_min_lux' | 'air_max_lux' | 'min_light' | 'max_light';

interface Limit {
  readonly key: LightLimit;
  readonly missing: string;
}

/** Where the lamps go on and off, by the reading that decides. */
const LIMITS: Readonly<Record<Option, readonly Limit[]>> = {
  '0': [
    { key: 'air_min_lux', missing: '气象站光照的启动补光条件不能为空' },
    { key: 'air_max_lux', missing: '气象站光照的关闭补光条件不能为空' },
  ],
  '1': [
    { key: 'min_light', missing: '室内光照的启动补光条件不能为空' },
    { key: 'max_light', missing: '室内光照的关闭补光条件不能为空' },
  ],
  '': [],
};

export const daytime: FillLight<DaytimeForm> = {
  enable: `${BLOCK}enable`,

  read(config) {
    const number = (key: string) => readNumber(config, BLOCK + key);
    return {
      isOn: config.get(`${BLOCK}enable`) === '1',
      type: readOption(config, `${BLOCK}type`),
      air_min_lux: number('air_min_lux'),
      air_max_lux: number('air_max_lux'),
      min_light: number('min_light'),
      max_light: number('max_light'),
      swith_delay_minute: number('swith_delay_minute'),
      closeWhenShade: config.get(`${BLOCK}closeWhenShade`) === '1',
    };
  },

  fault(form, { isEntered, asksForChoices }) {
    if (!isEntered(form.swith_delay_minute)) return '符合条件不能为空';
    if (asksForChoices && form.type === '') return '请选择补光判断方式';
    // An empty type has no limits, so `find` yields undefined, which stands for no fault. With
    // type '1' and only `max_light` blank, the second message of that pair comes out.
    return LIMITS[form.type].find(({ key }) => !isEntered(form[key]))?.missing;
  },

  write(draft, form, { keepsUnused }) {
    if (form.type !== '') {
      draft.set(`${BLOCK}type`, form.type);
      for (const { key } of LIMITS[form.type]) writeNumber(draft, BLOCK + key, form[key]);
      // Type '0' makes the indoor pair the unused one, so `min_light` and `max_light` are removed
      // unless `keepsUnused` is set. An empty type skips this whole block and leaves the draft's
      // type and limits as they were.
      const unused = LIMITS[form.type === '0' ? '1' : '0'];
      if (!keepsUnused) unused.forEach(({ key }) => draft.remove(BLOCK + key));
    }
    writeNumber(draft, `${BLOCK}swith_delay_minute`, form.swith_delay_minute);
    draft.set(`${BLOCK}closeWhenShade`, form.closeWhenShade ? '1' : '0');
  },
};
