import { MAP_URL } from '@settings';
import { Device } from '@core/device';
import { withQuery } from '@core/ui/safe-address';

/** In degrees, north and east positive. */
export interface Position {
  readonly latitude: number;
  readonly longitude: number;
}

/** Undefined for what is no position on earth. */
export function asPosition(found: Partial<Record<keyof Position, unknown>>): Position | undefined {
  const { latitude, longitude } = found;
  if (!isWithin(latitude, 90) || !isWithin(longitude, 180)) return undefined;
  return { latitude, longitude };
}

function isWithin(value: unknown, most: number): value is number {
  return typeof value === 'number' && Math.abs(value) <= most;
}

const FAULTS: Readonly<Record<number, string>> = {
  1: '定位权限被拒绝，请在系统或浏览器设置中允许定位权限',
  2: '当前无法获取GPS定位',
  3: '获取GPS定位超时',
};

/** Asks the phone or browser where it is right now. */
export function locate(): Promise<Position> {
  return new Promise((resolve, reject) => {
    if (!navigator.geolocation) throw new Error('当前设备或浏览器不支持定位');
    navigator.geolocation.getCurrentPosition(
      ({ coords }) => {
        const position = asPosition(coords);
        if (position) resolve(position);
        else reject(new Error('定位服务未返回有效的经纬度'));
      },
      ({ code, message }) => reject(new Error(FAULTS[code] ?? (message || '无法获取GPS定位'))),
      { enableHighAccuracy: true, timeout: 15_000, maximumAge: 0 },
    );
  });
}

type Zone = Pick<Device, 'usercode' | 'series' | 'serial'>;

/** Each zone has a place of its own in this browser; an incomplete device has none. */
function keyOf({ usercode, series, serial }: Zone): string | undefined {
  const parts = [usercode, series, serial];
  if (parts.some((part) => part.trim() === '')) return undefined;
  return ['auto_config_light_gps_v1', ...parts.map(encodeURIComponent)].join(':');
}

/** Throws for a record that cannot be read. */
export function remembered(zone: Zone): Position | undefined {
  const key = keyOf(zone);
  const stored = key && localStorage.getItem(key);
  return stored ? asPosition(JSON.parse(stored)) : undefined;
}

export function remember(zone: Zone, { latitude, longitude }: Position): void {
  const key = keyOf(zone);
  if (!key) throw new Error('缺少设备信息，无法保存GPS定位');
  localStorage.setItem(key, JSON.stringify({ latitude, longitude }));
}

/** Degrees that the map shows to each side. */
const AROUND = 0.01;

/** A map around the position, to be shown in a frame. */
export function mapAddress({ latitude, longitude }: Position): string {
  const box = [
    Math.max(-180, longitude - AROUND),
    Math.max(-90, latitude - AROUND),
    Math.min(180, longitude + AROUND),
    Math.min(90, latitude + AROUND),
  ];
  return withQuery(`${MAP_URL}/export/embed.html`, {
    bbox: box.join(),
    layer: 'mapnik',
    marker: `${latitude},${longitude}`,
  });
}
