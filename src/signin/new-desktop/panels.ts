import { DEFAULT_HOUSE_ADDRESS, DEFAULT_MACHINE_ADDRESS, FRAME_HOST } from '@settings';
import { SiteRecord } from '@core/session/site-list';
import { REQUESTAUTHCODE } from '@core/transport/authcodes';
import { cloudHost } from '@core/transport/cloud-host';
import { withQuery } from '@core/ui/safe-address';
import { MenuEntry, PASSWORD_ENTRY, SITES_ENTRY } from './left-menu';

/** The addresses that the right-hand side shows; an empty one shows nothing. */
export type Panel = HousePanel | CustomPanel;

export interface HousePanel {
  kind: 'house';
  page: string;
  chart: string;
}

interface CustomPanel {
  kind: 'custom';
  address: string;
}

/** Tells a page of the app that it runs in a frame. */
const EMBEDDED = { CPYH: 'T' };

export function greenhousePanel(site: SiteRecord, serial: string, nameconfig?: string): HousePanel {
  const zone = { ...deviceQuery(site, DEFAULT_HOUSE_ADDRESS), serial };
  return {
    kind: 'house',
    page: appPage('house-detail', {
      ...zone,
      type: site.type,
      ...(nameconfig === undefined ? {} : { nameconfig }),
    }),
    chart: appPage('house-chart', { ...zone, type: '0', showheader: '1' }),
  };
}

export function machinePanel(site: SiteRecord): HousePanel {
  const view = { type: '0', showheader: '1' };
  return {
    kind: 'house',
    page: appPage('fertilizer', {
      ...deviceQuery(site, DEFAULT_MACHINE_ADDRESS),
      ...view,
      isDesktop: '1',
    }),
    chart: appPage('fertilizer/ferti-chart', {
      ...deviceQuery(site, DEFAULT_HOUSE_ADDRESS),
      ...view,
    }),
  };
}

/** A site whose screen its owner has drawn. The editor signs in to the device by itself, with `xpwd`. */
export function drawnPanel(site: SiteRecord, user: string, serial?: string): CustomPanel {
  const { series, password } = site;
  const file = serial === undefined ? series : `${series}_${serial}`;
  const address = webEditor({
    width: String(innerWidth),
    height: String(innerHeight),
    series,
    ...(serial === undefined ? {} : { serial }),
    json: `userconf/${user}/${file}.json`,
    xpwd: password,
  });
  return { kind: 'custom', address };
}

export function menuPanel({ zh, url }: MenuEntry, user: string): Panel {
  if (zh === SITES_ENTRY) {
    const page = appPage('manage-houses', { ...EMBEDDED, usercode: user });
    return { kind: 'house', page, chart: '' };
  }
  if (zh === PASSWORD_ENTRY) {
    return { kind: 'house', page: appPage('change-password', EMBEDDED), chart: '' };
  }
  if (url.endsWith('.json')) return { kind: 'custom', address: webEditor({ json: url, CHG: '1' }) };
  return { kind: 'custom', address: url.startsWith('http') ? url : `http://${url}` };
}

function deviceQuery({ series, user, name }: SiteRecord, address: string): Record<string, string> {
  return { address, series, usercode: user, name, ...EMBEDDED, authcode: REQUESTAUTHCODE };
}

/** A page of this app as a separate instance, told what to show by its address alone. */
function appPage(route: string, query: Record<string, string>): string {
  const page = new URL(location.href);
  page.hash = '';
  if (FRAME_HOST) page.host = FRAME_HOST;
  return withQuery(`${page.href}#/${route}`, query);
}

/** A secure page cannot show an insecure frame. */
function webEditor(query: Record<string, string>): string {
  const scheme = location.protocol === 'https:' ? 'https' : 'http';
  return withQuery(`${scheme}://${cloudHost()}/pelquineditor/#/show`, query);
}
