import { fromScaled } from '@core/numbers';
import { SENSOR_FAULT, ZoneSummary } from '@core/services/zone-queries';
import { CurtainCell, buildCurtainItems } from '../curtain-cells';

/** One card of the home page: a greenhouse zone, a fertigation machine, or a device that failed. */
export interface SiteStatusItem {
  key: string;
  name: string;
  serias: string;
  /** The zone; "0" where the card stands for the whole site. */
  serial: string;
  /** Empty until the device has answered. */
  com_status: string;
  online: boolean;
  /** The site has fallen silent: what the card shows was true some time ago. */
  old?: boolean;
  /** Who controls the zone, in words and as the controller's code. */
  isauto: string;
  mode: string;
  temperature: string;
  humi: string;
  light: string;
  co2: string;
  /** As reported, to name the curtains anew when the controller's names arrive. */
  positions: readonly string[];
  curtains: CurtainCell[];
  mark: '' | 'error';
  uitype: string;
  /** Which kind of fertigation machine it says it is. */
  fer_type?: string;
  /** Place of the site in the user's list. */
  index: number;
}

/** What a card needs to know of its site. */
export interface SitePlace {
  series: string;
  name: string;
  type: string;
  index: number;
}

export const FAULT = '故障';

/** A zone's state as controller or cloud report it, still as texts. */
interface ZoneState extends Omit<ZoneSummary, 'manual'> {
  /** "1" manual, "2" half-automatic, all else automatic. */
  mode: string;
}

/** The cloud's answer for many greenhouses at once; what stands before the first "#" is no zone. */
export function readBatch(reply: string): (ZoneState & { series: string })[] {
  return reply
    .split('#')
    .slice(1)
    .flatMap((part) => part.split('|'))
    .filter((item) => item !== '')
    .map((item) => {
      const [series = '', zone = '', offline, , mode = '', ...values] = item.split(',');
      const [temperature = '', humidity = '', light = '', co2 = '', ...positions] = values;
      return {
        series,
        zone,
        online: offline !== '1',
        mode,
        temperature,
        humidity,
        light,
        co2,
        positions,
      };
    });
}

/** The user's words for what a device says of itself. */
type StateWords = Readonly<Record<'online' | 'offline' | 'auto' | 'muanal' | 'half_auto', string>>;

export function zoneCard(
  site: SitePlace,
  zone: ZoneState,
  relayNames: readonly string[],
  words: StateWords,
): SiteStatusItem {
  const { online, mode, positions } = zone;
  return {
    ...wholeSite(site, `${site.series}_${zone.zone}`),
    ...readings(zone),
    name: `${site.name}-${zone.zone}区`,
    serial: zone.zone,
    com_status: online ? words.online : words.offline,
    online,
    isauto: mode === '1' ? words.muanal : mode === '2' ? words.half_auto : words.auto,
    mode,
    positions,
    curtains: buildCurtainItems(relayNames, positions),
  };
}

const NO_READINGS = {
  isauto: '',
  mode: '',
  temperature: '--',
  humi: '--',
  light: '--',
  co2: '--',
  positions: [],
  curtains: [],
};

export function machineCard(site: SitePlace, fer_type: string, online: string): SiteStatusItem {
  return {
    ...NO_READINGS,
    ...wholeSite(site, site.series),
    com_status: online,
    online: true,
    fer_type,
  };
}

export function errorCard(site: SitePlace, com_status = '签到失败'): SiteStatusItem {
  return {
    ...NO_READINGS,
    ...wholeSite(site, errorKey(site.series)),
    name: site.name || '未知设备',
    com_status,
    online: false,
    mark: 'error',
  };
}

export function errorKey(series: string): string {
  return `${series}_error`;
}

function wholeSite({ series, name, type, index }: SitePlace, key: string) {
  return { key, name, serias: series, serial: '0', uitype: type, index, mark: '' as const };
}

function readings(zone: { temperature: string; humidity: string; light: string; co2: string }) {
  const tenths = (text: string) => (text === SENSOR_FAULT ? FAULT : fromScaled(text, 10) || '--');
  return {
    temperature: tenths(zone.temperature),
    humi: tenths(zone.humidity),
    light: zone.light === SENSOR_FAULT ? FAULT : zone.light || '--',
    co2: zone.co2 === SENSOR_FAULT ? '0' : zone.co2 || '--',
  };
}

export function asOld(card: SiteStatusItem): SiteStatusItem {
  return card.old || card.mark === 'error' ? card : { ...card, old: true };
}

const byNumber = new Intl.Collator('en', { numeric: true });

/** Returns the cards in the order of the user's sites and their zones. */
export function inOrder(cards: readonly SiteStatusItem[]): readonly SiteStatusItem[] {
  return [...cards].sort((a, b) => a.index - b.index || byNumber.compare(a.serial, b.serial));
}

/**
 * Replaces cards by key, and adds new ones behind all others: a finger on its way to a card must not meet another.
 * Where a card is removed, the first new one of its site takes its place. A card that says the same as before stays
 * the same object, so that only what has changed is drawn.
 */
export function putCards(
  cards: readonly SiteStatusItem[],
  changed: readonly SiteStatusItem[],
  removed: readonly string[] = [],
): readonly SiteStatusItem[] {
  const byKey = new Map(changed.map((card) => [card.key, card]));
  const shown = new Set(cards.map(({ key }) => key));
  const added = [...inOrder(changed.filter(({ key }) => !shown.has(key)))];
  const kept = cards.flatMap((card) => {
    if (removed.includes(card.key)) {
      const place = added.findIndex(({ serias }) => serias === card.serias);
      return place < 0 ? [] : added.splice(place, 1);
    }
    const change = byKey.get(card.key) ?? card;
    return JSON.stringify(change) === JSON.stringify(card) ? card : change;
  });
  return [...kept, ...added];
}
