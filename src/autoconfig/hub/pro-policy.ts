/*
 * Holds the pro edition's rules for its JSON file: name, frame, reading flag and fitness to be
 * sent. A reply passes `hasEnd` and `open` on its way in; on the way out `findFault` comes first,
 * then `complete` raises the version and `seal` closes the file. Faults of the schedule are
 * returned for display, while a bad serial, version or placeholder throws.
 */
import { hasEndMark } from '@core/codec/packed-message';
import { Device, deviceKey } from '@core/device';
import { ConfigReader } from '../store/config-draft';
import { Fault, HubPolicy } from './edition-policy';
import { decode, encode } from './json-transport-frame';
import { nextVersion } from './next-version';

/** Templates hold this text where the user has to put a value of the own house. */
const PLACEHOLDER = '待填写';

/** Pages fill in their own block, and leave the number of blocks as it is. */
const RULE_BLOCKS = 8;

/**
 * With a slash or two dots in it, a serial could name a path outside `config/auto/`.
 */
const CONTROL = /[/\\\u0000-\u001F]|\.\./;

export const proPolicy: HubPolicy = {
  fileOf(serial) {
    const zone = serial.trim();
    if (zone === '' || CONTROL.test(zone)) {
      throw new Error('设备序列号不合法，无法生成 JSON 配置文件名');
    }
    return `config/auto/${zone}.json`;
  },

  open: (reply) => decode(reply),

  seal(text) {
    // The text is parsed only if the placeholder occurs at all, and then to name its place.
    // Property names are not searched, only values.
    const path = text.includes(PLACEHOLDER) ? findPlaceholderPath(JSON.parse(text)) : undefined;
    if (path) throw new Error(`配置中仍有待填写占位值：${path}`);
    return encode(text);
  },

  // A reply without the end mark is still whole if it parses, since a JSON object that is cut
  // short does not.
  hasEnd: (reply) => hasEndMark(reply) || isDocument(decode(reply)),

  newConfig: JSON.stringify({ version: '1', rules: Array(RULE_BLOCKS).fill({}) }),

  // The shared flag counts only for a device that has none of its own: a stored "0" wins over a
  // shared "1".
  needsReading: (device) =>
    (localStorage.getItem(flagOf(device)) ?? localStorage.getItem('needrenew')) === '1',
  setNeedsReading: (device, needed) => localStorage.setItem(flagOf(device), needed ? '1' : '0'),

  findFault: findScheduleFault,

  // A missing version throws here; there is no default to start from.
  complete: (draft, versionThere) =>
    draft.set('version', nextVersion(draft.get('version'), versionThere)),
};

/** A document that breaks off is none. */
function isDocument(text: string): boolean {
  try {
    JSON.parse(text);
    return true;
  } catch {
    return false;
  }
}

function flagOf(device: Device): string {
  // Encoding turns a ":" inside a part into "%3A", so the parts cannot run into one another.
  const parts = [device.usercode, deviceKey(device), device.serial];
  return ['auto_config_needrenew_v1', ...parts.map(encodeURIComponent)].join(':');
}

/** Where in the document a value is still to be filled in. */
function findPlaceholderPath(node: unknown, path = '$'): string | undefined {
  if (typeof node === 'string') return node.includes(PLACEHOLDER) ? path : undefined;
  if (typeof node !== 'object' || node === null) return undefined;
  // Arrays pass through here too, with their indexes as names, which gives places such as
  // `$.irac[1].name`. The first match in document order ends the search.
  for (const [name, child] of Object.entries(node)) {
    const place = Array.isArray(node) ? `${path}[${name}]` : `${path}.${name}`;
    const found = findPlaceholderPath(child, place);
    if (found) return found;
  }
  return undefined;
}

const RULE_NUMBERS = ['cancelvalue', 'standardwet', 'value', 'wetcancelvalue'];

/** A house without a working schedule would be left to itself. */
function findScheduleFault(config: ConfigReader): Fault | undefined {
  const incomplete = (text: string): Fault => ({ title: '配置不完整', text });
  const periods = config.count('rule.1.group.');
  if (periods === 0) return incomplete('请至少设置一个温湿度时间点');
  let previous = '';
  for (let k = 1; k <= periods; k++) {
    const period = `rule.1.group.${k}`;
    const stored = config.get(`${period}.start`) ?? '';
    const start = stored.trim();
    if (start === '') return incomplete(`第 ${k} 个温湿度时间点缺少开始时间`);
    // Has to precede the comparison below: with two digits everywhere, the order of the strings is
    // the order of the times. "8:00:00" would sort after "10:00:00".
    if (!/^([01]\d|2[0-3]):[0-5]\d:[0-5]\d$/.test(start)) {
      return incomplete(`第 ${k} 个温湿度时间点格式必须为 HH:mm:ss`);
    }
    // Equal times are refused as well; the empty `previous` lets the first period pass.
    if (start <= previous) return incomplete('温湿度时间点必须按时间递增且不能重复');
    previous = start;

    const rules = config.count(`${period}.rule.`);
    if (rules === 0) return incomplete(`温湿度设定中的[${stored}]没有有效规则`);
    for (let j = 1; j <= rules; j++) {
      const rule = `${period}.rule.${j}`;
      if (!config.get(`${rule}.dev`)?.trim()) {
        return incomplete(`${stored} 的第 ${j} 条规则缺少控制设备`);
      }
      const wrong = RULE_NUMBERS.find((field) => !isFiniteNumber(config.get(`${rule}.${field}`)));
      if (wrong) {
        const text = `${stored} 的第 ${j} 条规则字段 ${wrong} 不是有效数值`;
        return { title: '配置数值错误', text };
      }
    }
  }
  return undefined;
}

function isFiniteNumber(text: string | undefined): boolean {
  // `Number(' ')` is 0, so blank text has to be ruled out first.
  return !!text?.trim() && Number.isFinite(Number(text));
}
