import { relayOf } from '@core/outputs/relays';

/** One net or curtain of a zone, as its card shows it. */
export interface CurtainCell {
  name: string;
  /** Opening in percent. */
  value: string;
  active: boolean;
}

/** Each motor goes by the name of the relay that moves it forward. */
const FORWARD = (
  [
    'out_net_forward',
    'in_net_forward',
    'inner_warm_on',
    'side_curtain_on',
    'top_curtain_on',
    'side3_forward',
    'extnet1_forward',
    'extnet2_forward',
    'ext1',
  ] as const
).map(relayOf);

/** The last two positions have no relay of their own to be named by. */
const UNNAMED = ['幕布4', '幕布6'];

const ACTION = /(前进|后退|打开|关闭|开启|停止|进|退|开|关|收|放)$/;

/** The eleven positions of a zone in the order in which site summaries report them. */
export function buildCurtainItems(
  relayNames: readonly string[],
  positions: readonly string[],
): CurtainCell[] {
  return curtainNames(relayNames).map((name, i) => {
    const value = opening(positions[i]);
    return { name, value: String(value), active: value > 0 };
  });
}

function curtainNames(relayNames: readonly string[]): string[] {
  const names: string[] = [];
  FORWARD.forEach(({ nameIndex }, i) => {
    const known = relayNames[nameIndex]?.trim() ?? '';
    const full = known === '' || known === 'null' ? `网${i + 1}` : known;
    const short = full.replace(ACTION, '').trim() || full;
    names.push(names.includes(short) ? full : short);
  });
  // Summaries report the fourth and the fifth position the other way round.
  const [fourth = '', fifth = ''] = names.splice(3, 2);
  names.splice(3, 0, fifth, fourth);
  return [...names, ...UNNAMED];
}

/** What no sensor can mean (65535 is a fault) counts as closed. */
function opening(text = ''): number {
  const percent = Number(text);
  return percent >= 0 && percent <= 100 ? Math.round(percent * 10) / 10 : 0;
}
