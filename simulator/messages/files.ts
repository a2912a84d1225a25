/*
 * Reads and writes files of sites and of the cloud, under several message codes whose fields are
 * packed differently. A site read looks at the stored files first and then at texts made up for
 * the day; a cloud read knows only stored files. Writes to a site go through takeFile, which
 * insists on the end mark, except for '403', which stores the text directly as the cloud does.
 * Fields are taken strictly in sequence, so even a read whose result is dropped is needed to reach
 * the next field.
 */
import { deflateSync, inflateSync } from 'node:zlib';
import { dayText, momentText } from '../dates';
import type { CloudHandlers, Exchange, Handlers, Site } from '../exchange';
import type { Controller, Zone } from '../state/controller';
import { readingsOfDay } from '../state/history';
import { relaysByName } from '../state/relays';
import { PackedReader, UnreadableMessage, sized } from '../wire';
import { curtainPositions, findZone } from './zones';

const MAIN_SCREEN = 'config/ui/main.json';

/** Replies with these files have the lead character "^": the app removes every "^" from them, including this one. */
const WITHOUT_LEAD = /^config\/(h5ui\.xml|auto\/disable_\w+\.properties)$/;
const DISABLED_RELAYS = /^config\/auto\/disable_\w+\.properties$/;

function compress(text: string): string {
  return deflateSync(text).toString('base64');
}

/**
 * Turns a failed decompression into UnreadableMessage, the error used here for other malformed
 * messages. Buffer.from skips characters that are not base64 instead of throwing, so bad input
 * shows up in inflateSync.
 */
function inflate(text: string): string {
  try {
    return inflateSync(Buffer.from(text, 'base64')).toString();
  } catch {
    throw new UnreadableMessage('no compressed text');
  }
}

/**
 * Builds one record for each reading of the day, with a "^" after each and one more before the
 * first; a day without readings gives an empty text. Relays and curtains come from the zone as it
 * is now, so they are the same in all records, and only the time and the climate differ.
 */
function dailyRecords(exchange: Exchange, controller: Controller, zone: Zone, day: string): string {
  const relays = relaysByName(zone).map((on) => (on ? '1' : '0'));
  const curtains = [...curtainPositions(zone), 0].join('#');
  // The columns count by position, and the runs of zeros keep the later ones in place. Time and
  // temperature share the first column, so the outdoor temperature is the 21st, CO2 the 26th and
  // the curtains the 41st and last.
  const records = readingsOfDay(exchange.world, controller, zone, day, exchange.now).map(
    ({ time, climate }) =>
      [
        `${momentText(time).slice(9)} ${climate.temperature}`,
        climate.humidity,
        climate.light,
        ...Array(17).fill(0),
        climate.outdoorTemperature,
        climate.outdoorHumidity,
        climate.outdoorLight,
        0,
        0,
        climate.co2,
        ...Array(9).fill(0),
        climate.deficit,
        climate.radiation,
        climate.photosynthesis,
        relays.slice(0, 8).join('#'),
        relays.slice(8).join('#'),
        curtains,
      ].join('\t') + '^',
  );
  return records.length > 0 ? '^' + records.join('') : '';
}

/** Returns a file that the device writes by itself each day; undefined for any other path. */
function writtenByDevice(site: Site, path: string, exchange: Exchange): string | undefined {
  // Matches "data/sms/202405/20240512.dat", "data/jnl/x/20240512.dat" and "data/2/20240512.dat" or
  // "data/2.20240512.dat"; in the last two the zone number is 2.
  const [, folder, zoneNumber = '', day = ''] =
    /^data\/(?:(sms)\/\d{6}|(?:jnl\/)?(\w+))[/.](\d{8})\.dat$/.exec(path) ?? [];
  // Days of eight digits sort correctly as text, so a day after today has no file yet. A path that
  // does not match leaves the day empty and ends here too.
  if (!day || day > dayText(exchange.now)) return undefined;
  if (folder) return '08:00:00|13900000001|一号温室-1区温度过高|成功^';
  // Must come before the zone lookup, because the pattern puts the name after "jnl/" into the same
  // group as a zone number.
  if (path.startsWith('data/jnl/')) {
    return site.kind === 'machine' ? '22:00:00 启动^22:05:10 配液完成' : undefined;
  }
  const zone = site.kind === 'controller' ? findZone(site, zoneNumber) : undefined;
  // The kind is tested again only to narrow the type for dailyRecords; for a machine the zone is
  // already undefined.
  return zone && site.kind === 'controller' ? dailyRecords(exchange, site, zone, day) : undefined;
}

/**
 * A stored file wins over a generated one, so writing to a daily path replaces the text made up
 * for it. A stored empty text is returned as it is, since only a missing entry falls through.
 */
export function readSiteFile(site: Site, path: string, exchange: Exchange): string | undefined {
  return site.files.get(path) ?? writtenByDevice(site, path, exchange);
}

/** Returns the reply of the greenhouse channel; for a file that does not exist it holds an empty text. */
function readFile(message: string, read: (path: string) => string | undefined): string {
  const request = new PackedReader(message.slice(3));
  request.sized(1);
  const path = request.sized(2);
  // The runtime states are asked for without the last field.
  const rest = request.remaining();
  // A second reader takes what is left, so that the last packed field may be absent while a mark
  // after it is still found.
  const tail = new PackedReader(rest);
  if (rest !== '') tail.sized(1);
  const mark = tail.remaining();
  const reply = (WITHOUT_LEAD.test(path) ? '^' : 'S') + '010' + sized(6, read(path) ?? '');
  if (mark === '') return reply;
  // Compression covers the whole reply, lead and code included, so the compressed answer does not
  // begin with a readable "S010".
  if (mark === 'CM' && path === MAIN_SCREEN) return compress(reply);
  throw new UnreadableMessage(`"${mark}" left over`);
}

function readWrite(message: string): { path: string; text: string } {
  const request = new PackedReader(message.slice(3));
  request.sized(2);
  const path = request.sized(2);
  const text = request.sized(6);
  request.end();
  if (path === '') throw new UnreadableMessage('no file is named');
  return { path, text };
}

/** Devices look for the end mark: without it they would take half a file for a whole one. */
function takeFile(site: Site, path: string, text: string): void {
  if (!text.endsWith('#$')) throw new UnreadableMessage('the file has no end mark');
  // These files must be exactly 32 digits of 0 or 1 followed by the end mark, 34 characters in
  // all.
  if (DISABLED_RELAYS.test(path) && !/^[01]{32}#\$$/.test(text)) {
    throw new UnreadableMessage('no flags of 32 relays');
  }
  site.files.set(path, text);
}

/**
 * Here the text comes before the path, the other way round from readWrite. The zone field must
 * agree with the path: zone 2 of a "pro" controller is accepted only with "config/auto/2.json",
 * and of another edition only with "config/auto/2.properties".
 */
function takeConfiguration(controller: Controller, message: string): string {
  const request = new PackedReader(message.slice(3));
  const zone = request.sized(1);
  const text = request.sized(6);
  const path = request.sized(2);
  request.fix(1);
  request.sized(2);
  request.end();
  // A controller uses only the configuration file of its own edition.
  const kind = controller.edition === 'pro' ? 'json' : 'properties';
  if (path !== `config/auto/${zone}.${kind}`) throw new UnreadableMessage(`${path} is not in use`);
  takeFile(controller, path, text);
  return 'Sok';
}

export const controllerFileMessages: Handlers<Controller> = {
  '010': (controller, exchange) =>
    readFile(exchange.message, (path) => readSiteFile(controller, path, exchange)),

  '011': (controller, { message }) => takeConfiguration(controller, message),

  '020': (controller, { message }) => {
    const { path, text } = readWrite(message);
    takeFile(controller, path, text);
    return 'S02000';
  },

  '316': (controller, { message }) => {
    // The compressed part is a complete message with its own code, which is why it is handed on
    // whole: takeConfiguration cuts off the first three characters itself.
    const packed = inflate(message.slice(3));
    if (!packed.startsWith('316')) throw new UnreadableMessage('another message inside');
    return takeConfiguration(controller, packed);
  },

  '317': ({ edition }) => (edition === 'pro' ? '    pro' : 'S317std'),
};

export const cloudFileMessages: CloudHandlers = {
  '010': ({ message, world }) => readFile(message, (path) => world.cloud.files.get(path)),

  '020': ({ message, world }) => {
    const { path, text } = readWrite(message);
    world.cloud.files.set(path, text);
    return 'S02000';
  },
};

/** Reading and writing files on the fertigation channel, for machines and controllers alike. */
export const fertilizerFileMessages: Handlers<Site> = {
  '402': (site, exchange) => {
    const request = new PackedReader(exchange.message.slice(3));
    request.sized(2);
    const path = request.sized(2);
    request.end();
    const text = readSiteFile(site, path, exchange);
    // Unlike '010', this reply tells a missing file (05) from an empty one (00), so undefined must
    // not be turned into an empty text earlier.
    return text === undefined ? 'S40205' + sized(6, '') : 'S40200' + sized(6, text);
  },

  '403': (site, { message }) => {
    const request = new PackedReader(message.slice(3));
    request.sized(2);
    const path = request.sized(2);
    const text = request.sized(6);
    request.fix(1);
    request.sized(1);
    request.sized(1);
    request.sized(1);
    request.end();
    site.files.set(path, text);
    return 'S40300' + sized(6, '');
  },

  '415': (site, { message }) => {
    // '415' and '417' store files in the same way and differ only in the code of the reply.
    const { path, text } = readWrite(message);
    takeFile(site, path, text);
    return 'S41500' + sized(6, '');
  },

  '417': (site, { message }) => {
    const { path, text } = readWrite(message);
    takeFile(site, path, text);
    return 'S41700' + sized(6, '');
  },
};
