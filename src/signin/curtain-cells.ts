/** One net or curtain of a zone, as its card shows it. */
export interface CurtainCell {
  name: string;
  /** Opening in percent. */
  value: string;
  active: boolean;
}

/** Of each motor the relay that moves it forward, as an index into the controller's relay names. */
const RELAYS = [9, 11, 13, 15, 17, 19, 22, 24, 26];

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
  RELAYS.forEach((relay, i) => {
    const known = relayNames[relay]?.trim() ?? '';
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
