import { common } from '@core/i18n/common';
import { Texts } from '@core/i18n/language';
import { fromScaled } from '@core/numbers';
import { SENSOR_FAULT, ZoneSummary } from '@core/services/zone-queries';
import { SiteRecord, readSiteList } from '@core/session/site-list';

type CommonTexts = Texts<typeof common>;

/** One zone of a greenhouse, as the dashboard words it. */
export interface DesktopZoneEntry {
  serial: string;
  com_status: string;
  isauto: string;
  temperature: string;
  humi: string;
  light: string;
  co2: string;
}

/** A site with what it last answered. */
export interface DashboardSite extends SiteRecord {
  /** "0" from the first answer on. */
  com_status: '0' | '1';
  /** The zones of a greenhouse. */
  item: readonly DesktopZoneEntry[];
  /** It has not answered for a while: its values must not pass for live ones. */
  isOld: boolean;
}

export interface DashboardListLine {
  L1: string;
  L2: string;
  L3: string;
  warning: boolean;
  /** What a click on the line opens; absent while there is nothing to open. */
  target?: { series: string; serial: string };
}

/** The dashboard knows greenhouses and fertigation machines; other sites are only listed. */
export function isAsked({ type }: SiteRecord): boolean {
  return type === '0' || type === '1';
}

/** The user's sites, and the business figures that may stand as the list's last record. */
export function readDashboardSites(houses: string): {
  sites: DashboardSite[];
  operate_string: string;
} {
  const records = houses.split('#');
  const last = records.length > 1 ? (records.at(-1) ?? '') : '';
  const isFigures = last.includes('|') && Number.isNaN(Number(last.split('|')[0]));
  if (isFigures) records.pop();
  const sites = readSiteList(records.join('#')).map((site): DashboardSite => {
    return { ...site, com_status: '1', item: [], isOld: false };
  });
  return { sites, operate_string: isFigures ? last : '' };
}

export function zoneEntry(zone: ZoneSummary, uis: CommonTexts): DesktopZoneEntry {
  return {
    serial: zone.zone,
    com_status: zone.online ? uis.online : uis.offline,
    isauto: zone.manual ? uis.muanal : uis.auto,
    temperature: reading(zone.temperature, 10, uis),
    humi: reading(zone.humidity, 10, uis),
    light: reading(zone.light, 1, uis),
    co2: reading(zone.co2, 1, uis),
  };
}

function reading(text: string, scale: number, uis: CommonTexts): string {
  return text === SENSOR_FAULT ? uis.fault : fromScaled(text, scale);
}

/** The lines of one site: one for each zone of a greenhouse, one for a machine. */
export function listLines(site: DashboardSite, uis: CommonTexts): DashboardListLine[] {
  const { series, name, isOld: warning } = site;
  if (site.type === '1' && site.com_status === '0') {
    const target = { series, serial: '' };
    return [{ L1: `${name}[${site.com_status}]`, L2: '', L3: '', warning, target }];
  }
  if (site.item.length === 0) {
    return [{ L1: name, L2: '无数据,请检查网络及配置', L3: '', warning: isAsked(site) }];
  }
  return site.item.map((zone) => ({
    L1: `${name}-${zone.serial}${uis.zone}[${zone.isauto}][${zone.com_status}]`,
    L2: `${uis.temperature}:${zone.temperature}℃ ${uis.humi}:${zone.humi}%`,
    L3: `${uis.lux}:${zone.light}lux co2:${zone.co2}ppm`,
    warning,
    target: { series, serial: zone.serial },
  }));
}

/** Address of the first stream of a greenhouse: its sources are "name$address$…", joined by ",". */
export function firstStream(video: string): string {
  return video.split(',')[0]?.split('$')[1] ?? '';
}

/**
 * The player takes the rest of its address as the stream's: only what would end or change it there is
 * encoded, so that ordinary addresses stay readable.
 */
export function playerAddress(player: string, stream: string): string {
  return `${player}?url=${stream.replace(/[%&#+\s]/g, (sign) => encodeURIComponent(sign))}`;
}
