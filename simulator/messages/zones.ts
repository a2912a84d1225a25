/*
 * Answers a controller's zone messages: full records, live detail, history pages, month summaries,
 * a photosynthesis total and name lists. Each handler reads its request fields in wire order and
 * then formats values from the zone's current climate or, for other times, from readingsOfDay and
 * zoneClimateAt. Curtain percentages come from curtainPositions, and several replies reorder them
 * for their own layout. In a frozen world the month figures and the photosynthesis total are fixed
 * values.
 */
import { addSeconds, dayStart, timeText } from '../dates';
import type { Handlers } from '../exchange';
import { NAME_FILE } from '../samples/controller-files';
import { type Controller, MANUAL, type Zone, zoneClimateAt } from '../state/controller';
import { readingsOfDay } from '../state/history';
import type { World } from '../state/world';
import { PackedReader, readProperties, short, sized } from '../wire';

export function findZone(controller: Controller, number: string): Zone | undefined {
  return controller.zones.find((zone) => zone.number === number);
}

/** Percent for each curtain, outer net first. */
export function curtainPositions(zone: Zone): number[] {
  return zone.positions.map(Math.round);
}

/** Summaries of all zones name the roof before the side vents. */
export function summaryPositions(zone: Zone): number[] {
  // Positions are stored as outer, inner, warm, side, roof, so 10, 20, 30, 40, 50 is sent as 10,
  // 20, 30, 50, 40. Further curtains follow unchanged.
  const [outer, inner, warm, side, roof, ...others] = curtainPositions(zone);
  return [outer!, inner!, warm!, roof!, side!, ...others];
}

function zoneRecord(zone: Zone): string {
  const { climate } = zone;
  const [outer, inner, warm, side, roof] = curtainPositions(zone);
  // This record has its own order, with inner before outer and the warm curtain last, which
  // differs from both functions above.
  const curtains = [inner, outer, side, roof, warm].map((percent) => '0' + short(percent!));
  const soil = short(
    climate.soilTemperature,
    climate.soilHumidity,
    climate.soilEc,
    climate.soilSalt,
    0,
  );
  // A manual zone sends its water bank a second time; otherwise sixteen zeros hold the place of
  // that field.
  const manualWater = zone.mode === MANUAL ? zone.waterBank : '0'.repeat(16);
  return (
    short(zone.number) +
    sized(2, zone.name) +
    short(climate.temperature, climate.humidity, climate.light) +
    curtains.join('') +
    zone.waterBank +
    zone.relayBank +
    (zone.online ? '1' : '0') +
    (zone.mode === MANUAL ? '1' : '0') +
    '000' +
    manualWater +
    zone.netsSetUp +
    short(climate.outdoorTemperature, climate.outdoorHumidity, climate.outdoorLight, climate.wind) +
    '0' +
    soil.repeat(3)
  );
}

/** Sensor groups in the order of the live detail: the mean, an unused place, then each sensor. */
function sensorGroups(zone: Zone): string {
  // A zone has one reading per quantity, so the mean and the single sensor are the same value: 253
  // gives 253|1|253.
  const { climate } = zone;
  return [
    climate.temperature,
    climate.humidity,
    climate.co2,
    climate.light,
    climate.soilTemperature,
    climate.soilHumidity,
    climate.soilEc,
    climate.soilSalt,
  ]
    .map((value) => `${value}|1|${value}`)
    .join('#');
}

function historyPage(
  world: World,
  controller: Controller,
  zone: Zone | undefined,
  day: string,
  first: number,
  now: Date,
): string {
  const readings = zone ? readingsOfDay(world, controller, zone, day, now) : [];
  // A page holds at most thirty readings, so a first of 30 gives numbers 30 to 59. An index past
  // the end gives an empty page with a count of 0.
  const page = readings.slice(first, first + 30);
  const indoors = page.map(({ time, climate }) => {
    const soil = short(climate.soilTemperature, climate.soilHumidity, climate.soilEc);
    const air = short(climate.temperature, climate.humidity, climate.light);
    // A time of 08:30:00 is sent as 0830, and the one set of soil readings fills three places.
    return timeText(time).slice(0, 5).replace(':', '') + air + soil.repeat(3);
  });
  const outdoors = page.map(({ climate }) => {
    // An unknown zone has no readings, so this callback does not run without a zone.
    const [outer, inner] = curtainPositions(zone!);
    return (
      short(inner!, outer!, climate.outdoorTemperature, climate.outdoorHumidity) +
      short(climate.outdoorLight, climate.wind) +
      '0' +
      short(climate.co2, 0, 0, 0, 0, climate.soilSalt, climate.soilSalt, climate.soilSalt) +
      short(0, 0, 0, climate.radiation, climate.photosynthesis)
    );
  });
  // The frozen sample controller has no weather station.
  const blocks = world.frozen ? indoors : [...indoors, ...outdoors];
  return short(page.length) + blocks.join('');
}

function monthSummary(world: World, controller: Controller, zone: Zone, day: string): string {
  if (world.frozen) return day.slice(6) + short(185, 253, 160, 12345678, 301, -15);
  const start = dayStart(day)!;
  const hours = Array.from({ length: 24 }, (_, hour) =>
    zoneClimateAt(controller, zone, addSeconds(start, hour * 3600)),
  );
  const temperatures = hours.map((climate) => climate.temperature);
  // The upper hour is left out: mean(5, 9) averages the four samples of 5, 6, 7 and 8 o'clock.
  const mean = (from: number, to: number) =>
    Math.round(temperatures.slice(from, to).reduce((sum, value) => sum + value, 0) / (to - from));
  // Each hourly sample is weighted with the 3600 seconds up to the next one.
  const light = hours.reduce((sum, climate) => sum + climate.photosynthesis * 3600, 0);
  return (
    day.slice(6) +
    short(mean(5, 9), mean(9, 18), mean(18, 24), light) +
    short(Math.max(...temperatures), Math.min(...temperatures))
  );
}

export const zoneMessages: Handlers<Controller> = {
  '009': (controller, { message }) => {
    const request = new PackedReader(message.slice(3));
    request.sized(1);
    request.sized(1);
    request.sized(2);
    request.end();
    const zones = controller.zones;
    // One zero per zone. It is repeated nine times below, so two zones give eighteen zeros between
    // the CO2 values and the watering times.
    const nothing = short(0).repeat(zones.length);
    return (
      'S009' +
      short(zones.length) +
      zones.map(zoneRecord).join('') +
      zones.map((zone) => short(zone.climate.co2)).join('') +
      nothing.repeat(9) +
      zones.map((zone) => sized(2, zone.wateringTimes.join('^'))).join('')
    );
  },

  '012': (controller, { message, now, world }) => {
    const request = new PackedReader(message.slice(3));
    request.sized(2);
    request.sized(1);
    const zone = findZone(controller, request.sized(1));
    const day = request.fix(8);
    const first = Number(request.sized(1));
    request.end();
    return 'S012' + historyPage(world, controller, zone, day, first, now);
  },

  '050': (controller, { message, now, world }) => {
    const request = new PackedReader(message.slice(3));
    request.sized(1);
    request.fix(1);
    request.end();
    const zone = controller.zones[0];
    // A controller without zones gets the same fixed answer as a frozen world.
    if (world.frozen || !zone) return 'S05000' + sized(2, 12345);
    const midnight = new Date(now.getFullYear(), now.getMonth(), now.getDate());
    let sum = 0;
    // Samples every 600 seconds from local midnight and counts each in full: at 00:25 the samples
    // of 00:00, 00:10 and 00:20 stand for 1800 seconds.
    for (let time = midnight; time < now; time = addSeconds(time, 600)) {
      sum += zoneClimateAt(controller, zone, time).photosynthesis * 600;
    }
    return 'S05000' + sized(2, sum);
  },

  '051': (controller, { message }) => {
    const request = new PackedReader(message.slice(3));
    request.sized(2);
    request.end();
    const temperature = controller.zones[0]?.climate.temperature ?? 0;
    return 'S05100' + short(1) + sized(2, '温度') + sized(4, temperature) + sized(4, '℃');
  },

  '052': (controller, { message, now, world }) => {
    const request = new PackedReader(message.slice(3));
    request.sized(2);
    request.sized(1);
    const zone = findZone(controller, request.sized(1));
    const month = request.fix(8).slice(0, 6);
    const first = Number(request.sized(1));
    request.end();
    // Candidate days run from 01 to 31 whatever the month, and those without readings are dropped
    // before paging. The first index therefore counts the remaining days, five to a page, and
    // without a zone none remain.
    const days = Array.from({ length: 31 }, (_, day) => month + String(day + 1).padStart(2, '0'))
      .filter((day) => zone && readingsOfDay(world, controller, zone, day, now).length > 0)
      .slice(0, world.frozen ? 1 : 31)
      .slice(first, first + 5);
    return (
      'S052' +
      short(days.length) +
      days.map((day) => monthSummary(world, controller, zone!, day)).join('')
    );
  },

  '054': (controller, { message }) => {
    const request = new PackedReader(message.slice(3));
    request.sized(2);
    request.end();
    const zones = controller.zones.map((zone) => {
      const { temperature, humidity, co2, light } = zone.climate;
      const values = [temperature, humidity, co2, light, ...summaryPositions(zone)].join('#');
      const state = [zone.number, zone.online ? 1 : 0, zone.mode === MANUAL ? 1 : 0].join('#');
      return `${state}|${values}^`;
    });
    return 'S' + zones.join('');
  },

  '308': (controller, { message }) => {
    const request = new PackedReader(message.slice(3));
    request.sized(2);
    const number = request.sized(1);
    request.end();
    // An empty number selects the first zone; the refusal covers an unknown number as well as a
    // controller without zones.
    const zone = number ? findZone(controller, number) : controller.zones[0];
    if (!zone) return 'S01^没有该分区';
    const { temperature, humidity, co2, light } = zone.climate;
    const rows = [temperature, humidity, co2, light].map((value) => `${value}|${value}`);
    return `S00^0^${rows.join('#')}`;
  },

  '310': (controller, { message }) => {
    const request = new PackedReader(message.slice(3));
    request.sized(2);
    const number = request.sized(1);
    request.end();
    const zone = number ? findZone(controller, number) : controller.zones[0];
    if (!zone) return 'S01没有该分区';
    const { climate } = zone;
    // Seven zeros follow these three values in the reply, which makes a row of ten.
    const outdoors = [climate.outdoorTemperature, climate.outdoorHumidity, climate.wind];
    return [
      'S00',
      zone.online ? `${zone.mode}#1` : '0#0',
      sensorGroups(zone),
      [...outdoors, 0, 0, 0, 0, 0, 0, 0].join('#'),
      curtainPositions(zone).join('#'),
      `${zone.relayBank}#${zone.waterBank}`,
    ].join('^');
  },

  '311': (controller, { message }) => {
    const request = new PackedReader(message.slice(3));
    request.sized(2);
    request.end();
    const names = readProperties(controller.files.get(NAME_FILE) ?? '');
    // A key missing inside the range becomes an empty name instead of being skipped, so later
    // names keep their position.
    const list = (kind: string) =>
      Array.from(
        { length: Number(names.get(`${kind}.size`) ?? 0) },
        (_, place) => names.get(`${kind}.${place + 1}`) ?? '',
      ).join('#');
    return `S00^${list('switch')}^${list('device')}`;
  },
};
