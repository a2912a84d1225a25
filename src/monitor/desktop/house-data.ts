import { CURTAINS, SwitchField, outputOf } from '@core/outputs/outputs';

/** What the house drawing shows of one zone. */
export interface HouseViewData {
  /** Colour of everything in its normal state. */
  color: string;
  /** Nets and curtains, `net1` first. */
  nets: readonly HouseNet[];
  fan1: HouseSwitch;
  fan2: HouseSwitch;
  fan3: HouseSwitch;
  circle_fan: HouseSwitch;
  /** The wet curtain. */
  curton: HouseSwitch;
}

export interface HouseNet {
  name: string;
  /** Opening in percent. */
  value: number;
  forward: boolean;
  backward: boolean;
}

interface HouseSwitch {
  name: string;
  onoff: boolean;
}

const COLOR = '#03ff03';

/** Shown until the controller has answered. */
export const DEFAULT_VISUAL: HouseViewData = {
  color: COLOR,
  nets: ['外网', '内网', '内保温', '侧窗', '天窗', '内保温2', '卷膜1', '卷膜2'].map((name) => ({
    name,
    value: name === '侧窗' ? 60 : 0,
    forward: false,
    backward: false,
  })),
  fan1: { name: '风机1', onoff: false },
  fan2: { name: '风机1', onoff: false },
  fan3: { name: '风机1', onoff: false },
  circle_fan: { name: '循环风机', onoff: false },
  curton: { name: '湿帘', onoff: false },
};

/** For controllers that don't tell their device names. */
export const DEFAULT_DEVICE_NAMES: readonly string[] = [
  ...['风机1', '风机2', '风机3', '循环风机', '水帘1', '水帘2', '加湿', '补光灯', '二氧化碳'],
  ...['外网', '内网', '内保温', '侧窗', '天窗', '备用网', '备用网', '备用网'],
];

/**
 * Relays that move each net forward and backward. This drawing takes the two switch-state strings as if
 * they stood in the order of the relays' names, other than the wiring in `core/outputs/relays`.
 */
const NET_RELAYS = [
  [9, 10],
  [11, 12],
  [13, 14],
  [15, 16],
  [17, 18],
  [19, 20],
  [22, 23],
  [24, 25],
] as const;

/** Reads a zone's live detail; undefined when the reply does not hold what the drawing needs. */
export function houseViewData(
  body: string,
  deviceNames: readonly string[],
): HouseViewData | undefined {
  const [code, , , , positions, switches] = body.split('^');
  if (!code?.startsWith('00') || positions === undefined || switches === undefined) {
    return undefined;
  }
  const percents = positions.split('#');
  const [first = '', second = ''] = switches.split('#');
  const isOn = (relay: number) => (relay < 16 ? first[relay] : second[relay - 16]) === '1';
  const device = (field: SwitchField) => {
    const { nameIndex } = outputOf(field);
    return { name: deviceNames[nameIndex] ?? '', onoff: isOn(nameIndex) };
  };
  return {
    color: COLOR,
    nets: NET_RELAYS.map(([forward, backward], i) => ({
      name: deviceNames[CURTAINS[i]!.nameIndex] ?? '',
      value: Number(percents[i]) || 0,
      forward: isOn(forward),
      backward: isOn(backward),
    })),
    fan1: device('fan1'),
    fan2: device('fan2'),
    fan3: device('fan3'),
    circle_fan: device('circle'),
    curton: device('curton1'),
  };
}
