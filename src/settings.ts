/** Every value that a site or a maker may change when the app is built for them. */

/** Host of the cloud service: packaged apps and picture addresses use it. Empty means the host that served the app. */
export const REALSERVER = '';

export const NIMBO_GREENHOUSE_WEB_PROXY_URL = '/fertilizer-api/greenhouse-request';
export const NIMBO_GREENHOUSE_APP_PROXY_URL = `https://${REALSERVER}/fertilizer-api/greenhouse-request`;
export const NIMBO_FERTILIZER_WEB_PROXY_URL = '/fertilizer-api/request';
export const NIMBO_FERTILIZER_APP_PROXY_URL = `https://${REALSERVER}/fertilizer-api/fertilizer-app-request`;

export const NIMBO_GREENHOUSE_SERVICE_NAMESPACE = 'urn:greenhouse-service';
export const NIMBO_FERTILIZER_SERVICE_NAMESPACE = 'urn:fertilizer-service';

export const DEFAULT_HOUSE_ADDRESS = '192.168.68.200';
export const DEFAULT_MACHINE_ADDRESS = '192.168.68.201';
export const HOUSE_PORT = 4000;
export const MACHINE_PORT = 4005;

/** Path under which the app is served; signing in again starts here. */
export const ENTRY_PATH = '/pelquincenter';

/** Goes with every history and status request that asks for an authorisation code. */
export const HISTORY_AUTHCODE = '902413';

/**
 * Users who may register others and manage firmware, in order of their rank. Each installation names its
 * own in the head of the served `index.html`; as shipped there are none.
 */
export const PRIVILEGED_USERS: readonly string[] =
  globalThis.document
    ?.querySelector<HTMLMetaElement>('meta[name=privileged-users]')
    ?.content.match(/\S+/g) ?? [];

/** What the cloud asks for before it reads its parameters anew. Empty: the app does not offer that. */
export const RELOAD_TOKEN = '';

/** Host for embedded pages of this app. Empty: the page's own host, so that frames share its stores. */
export const FRAME_HOST = '';

/** The page that plays a greenhouse's video in the dashboard; it takes the stream's address as `url`. */
export const STREAM_PLAYER = 'assets/desktop/hls-player.html';

export const COMPANY = { zh: 'Pelquin中心', en: 'Pelquin Center' };

export interface LoginBrandingRecord {
  /** Name of the logo in the assets folder. */
  log: string;
  name1: string;
  name2: string;
}

/** What the sign-in page shows, by edition. */
export const LOGIN_BRANDING = {
  generic: { log: 'log_head.png', name1: '', name2: '' },
  maker: { log: 'zv_log_head.png', name1: 'Zelvorn科技', name2: 'Pelquin中心' },
  client: { log: 'dvm_log_head.png', name1: 'DVM农业研究所', name2: '设施园艺中心' },
} as const satisfies Record<string, LoginBrandingRecord>;

export const DEFAULT_EDITION: keyof typeof LOGIN_BRANDING = 'maker';

export const RIGHTS_NOTICE = '版权所有';

/** Where users get the packaged app. */
export const APP_DOWNLOAD_URL = '/download/';

/** The map service whose pages show where a device stands. */
export const MAP_URL = 'https://www.openstreetmap.org';

/** "http" or "https", by which the cloud takes messages in the devices' form. Empty: that of the app. */
export const CLOUD_FORM_SCHEME = '';

/** Folder with a picture of each spare part, `<code>.jpg`. Empty: the warehouse shows none. */
export const GOODS_THUMBNAIL_FOLDER_URL = '';

/** The page that takes pictures of spare parts; it takes the part's code as `goods_id`. Empty: there is none. */
export const GOODS_PICTURE_UPLOAD_URL = '';
