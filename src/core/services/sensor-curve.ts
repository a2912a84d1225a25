import { readJson, replyBody } from '../codec/packed-message';
import { CutReply } from '../failure';

/** The values of one sensor over a day, each with its label */
export interface SensorCurve {
  readonly labels: readonly string[];
  /** As the device sends them, in its own scale */
  readonly values: readonly (number | string)[];
}

/**
 * Returns the message that asks for a sensor's values of today, or of a day as `yyyyMMdd`. The meaning of `code`
 * depends on the kind of device.
 */
export function sensorCurveMessage(
  code: number | string,
  day = 'T',
  number: number | string = 1,
): string {
  return `315{'usercode':'admin','code':${code},date:'${day}','number':${number},'serial':'1','type':'0'}`;
}

/** A shorter answer means that the device has no data. */
const LEAST_LENGTH = 31;

export function readSensorCurve(reply: string): SensorCurve {
  const body = replyBody(reply);
  if (body.length < LEAST_LENGTH) return { labels: [], values: [] };
  const { Axisdata, series_data } = readJson(body);
  if (!Array.isArray(Axisdata) || !Array.isArray(series_data)) throw new CutReply();
  return { labels: Axisdata.map(String), values: series_data };
}
