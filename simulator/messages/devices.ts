/*
 * Answers sensor queries, upgrades and numbered variables for either kind of device. A sensor
 * query is turned into a list of reading times, and each time into one value. The other messages
 * work on fields of the site: '902' leaves the version and the report that '903' returns, and
 * '462' fills the memory that '461' reads.
 */
import { dayText, timeText } from '../dates';
import type { Exchange, Handlers, Site } from '../exchange';
import { zoneClimateAt } from '../state/controller';
import { readingTimes } from '../state/history';
import { UnreadableMessage } from '../wire';

/** Returns what a sensor would have shown at this time, in the units in which its kind of device reports. */
function reading(site: Site, kind: string, time: Date): number {
  // The time as a fraction of the day, so 08:30 gives 8.5.
  const hour = time.getHours() + time.getMinutes() / 60;
  if (site.kind === 'machine') {
    // Kind shifts the phase, so the three curves do not move in step, and the same time yields the
    // same value again.
    const wave = Math.sin(hour * 1.3 + Number(kind));
    return [15.2 + wave, 6.2 + wave * 0.3, 20 + wave * 2][Number(kind)] ?? 0;
  }
  const zone = site.zones[0];
  if (!zone) return 0;
  const climate = zoneClimateAt(site, zone, time);
  const values = [climate.temperature, climate.humidity, climate.light, climate.co2];
  return values[Number(kind)] ?? 0;
}

function sensorDay(site: Site, { message, world, now }: Exchange): string {
  // The query uses single quotes and a bare date key, so JSON.parse would refuse it and a pattern
  // picks out the parts.
  const [, kind, day] =
    /^315\{'usercode':'[^']*','code':(\d+),date:'(T|\d{8})','number':\d+,'serial':'[^']*','type':'\d'\}$/.exec(
      message,
    ) ?? [];
  if (!kind || !day) throw new UnreadableMessage('no sensor query');
  if (world.frozen) return 'S{"Axisdata":["08:00","09:00"],"series_data":[215,198]}';
  const times = readingTimes(world, day === 'T' ? dayText(now) : day, now);
  return (
    'S' +
    JSON.stringify({
      Axisdata: times.map((time) => timeText(time).slice(0, 5)),
      series_data: times.map((time) => Math.round(reading(site, kind, time) * 10) / 10),
    })
  );
}

/** Both kinds of device answer these on both channels. */
export const deviceMessages: Handlers<Site> = {
  '315': sensorDay,

  '902': (site, { message }) => {
    const [, mode = '', , product = '', version = ''] = message.split('|');
    if (!/^[12]$/.test(mode) || !product || !version) throw new UnreadableMessage('no upgrade');
    site.version = version;
    site.upgradeReport = `升级成功 ${version}`;
    return 'S902|升级命令已接收';
  },

  '903': (site) => `S903|${site.upgradeReport}`,
};

/** Numbered variables: controllers, too, answer for them on the fertigation channel. */
export const memoryMessages: Handlers<Site> = {
  '461': (site, { message }) => {
    const [, , keys = ''] = message.split('|');
    // Unset keys are answered with 0: if only a=5 is stored, "a#b#" gives "a=5#b=0#".
    const values = keys
      .split('#')
      .filter(Boolean)
      .map((key) => `${key}=${site.memory.get(key) ?? 0}#`);
    return `S00|${values.join('')}`;
  },

  '462': (site, { message }) => {
    const command = message.split('|').slice(2).join('|');
    // "{{5}}_12,{{6}}_3," sets 5 to 12 and 6 to 3; a pair counts only with its closing comma.
    const pairs = [...command.matchAll(/\{\{([^{}]+)\}\}_([^,]*),/g)];
    if (pairs.length === 0) return 'S01|无效指令';
    for (const [, key, value] of pairs) site.memory.set(key!, value!);
    return 'S00|';
  },
};
