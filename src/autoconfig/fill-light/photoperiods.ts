import { parseNumber } from '@core/numbers';
import { Block, ConfigDraft, ConfigReader } from '../store/config-store';
import { writeNumber } from '../stored-number';
import { readNumber } from './fill-light';

const PERIODS: Block = 'light.period.';
const DARKNESS = 'light.min_light';
/** Lamp 1 is output 25 of the controller. */
const OUTPUT_BEFORE_LAMPS = 24;

/** How much light a lamp's plants shall have each day. */
interface Photoperiod {
  readonly lamp: number;
  readonly name: string;
  /** Two digits each */
  readonly hours: string;
  readonly minutes: string;
}

export interface PhotoperiodForm {
  /** Less light than this is darkness. */
  readonly light_min: string;
  /** The lamp's number, "1" to "8" */
  readonly device: string;
  readonly light_hour: string;
  readonly light_minute: string;
}

/** In the configuration's order, so that an entry's place is its number there. */
export function readPhotoperiods(config: ConfigReader): Photoperiod[] {
  return Array.from({ length: config.count(PERIODS) }, (_, place) => {
    const get = (key: string) => config.get(`${PERIODS}${place}.${key}`) ?? '';
    const output = parseNumber(get('id')) ?? OUTPUT_BEFORE_LAMPS;
    return {
      lamp: output - OUTPUT_BEFORE_LAMPS,
      name: get('name'),
      hours: get('hours'),
      minutes: get('minutes'),
    };
  });
}

export function readDarkness(config: ConfigReader): string {
  return readNumber(config, DARKNESS);
}

export function photoperiodFault(form: PhotoperiodForm): string | undefined {
  if (form.device === '') return '请选择设备信息';
  const [hours, minutes] = [form.light_hour, form.light_minute].map(wholeNumber);
  if (hours === undefined || minutes === undefined || minutes >= 60) {
    return '输入有误，分钟数需小于60';
  }
  if (hours * 60 + minutes > 24 * 60) return '光周期不能大于24小时';
  const isNumber = form.light_min.trim() === '' || parseNumber(form.light_min) !== undefined;
  return isNumber ? undefined : '最低光照必须是有效数值';
}

/** An empty field is 0. */
function wholeNumber(typed: string): number | undefined {
  const value = parseNumber(typed.trim() || '0');
  return value !== undefined && Number.isInteger(value) && value >= 0 ? value : undefined;
}

/** A lamp has one entry. `emptyDarkness` is stored for an empty field. */
export function writePhotoperiod(
  draft: ConfigDraft,
  form: PhotoperiodForm,
  emptyDarkness: string | undefined,
): void {
  const darkness = form.light_min.trim() || emptyDarkness;
  if (darkness === undefined) draft.remove(DARKNESS);
  else writeNumber(draft, DARKNESS, darkness);

  const periods = readPhotoperiods(draft);
  const found = periods.findIndex(({ lamp }) => lamp === Number(form.device));
  const place = found < 0 ? periods.length : found;
  if (found < 0) draft.set(`${PERIODS}size`, place + 1);

  const output = Number(form.device) + OUTPUT_BEFORE_LAMPS;
  const twoDigits = (typed: string) => String(wholeNumber(typed)).padStart(2, '0');
  const entry = {
    id: output,
    // In either language: this is the controller's word for it.
    name: `补光灯${form.device}`,
    offset: output,
    hours: twoDigits(form.light_hour),
    minutes: twoDigits(form.light_minute),
  };
  for (const [key, value] of Object.entries(entry)) draft.set(`${PERIODS}${place}.${key}`, value);
}

export function removePhotoperiod(draft: ConfigDraft, lamp: number): void {
  const place = readPhotoperiods(draft).findIndex((period) => period.lamp === lamp);
  if (place >= 0) draft.removeItem(PERIODS, place);
}
