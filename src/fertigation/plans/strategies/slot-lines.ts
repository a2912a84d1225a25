/*
 * Describes the slot form as data: which box, text and fields make up a line, how lines are
 * grouped, and which label stands before each fertiliser share. Components draw from these tables,
 * and fieldText searches them the other way, from a field back to its words on screen.
 */
import { Texts } from '@core/i18n/language';
import { irrigationStrategy } from './irrigation-strategy.texts';
import { Box, CHANNELS, Field, LIMITS } from './slot-edit';

/** A setting as it reads on screen: a box to tick, its text, and values each with the words behind it. */
export interface SlotLine {
  readonly box?: Box;
  readonly text: string;
  /**
   * Drawn in this order. The text behind a value may be empty, as it is for ph_target.
   */
  readonly fields?: readonly (readonly [field: Field, behind: string])[];
}

/** The editor's lines in the order of the screen. */
export function slotLines(uis: Texts<typeof irrigationStrategy>) {
  // Keyed by box, so each limit finds its words whatever its place in LIMITS; that list alone
  // decides the order of the four lines.
  const limits = {
    cbx_check_light: [uis.light, uis.luxirrigation],
    cbx_check_temp: [uis.temperature, uis.Cirrigation],
    cbx_check_humi: [uis.humidity, uis.penirrigation],
    cbx_radio_condition: [uis.radiation, uis.m2],
  } as const;
  return {
    time: [
      {
        text: uis.startTimes,
        fields: [
          ['start_hour', uis.hour],
          ['start_minute', uis.minute],
        ],
      },
      { text: uis.maxinterval, fields: [['maxinterval', uis.second]] },
      { text: uis.minimuminterval, fields: [['mininterval', uis.second]] },
    ],
    start: [
      { box: 'normal', text: uis.runOnTime },
      {
        box: 'cbx_check_grand',
        text: `${uis.soilmoisture}<`,
        fields: [['min_grand_wet', uis.startirrigation]],
      },
      { box: 'radiation', text: uis.sinceRadiation, fields: [['sumRadio', 'J/cm^2']] },
      { box: 'isMutilRadi', text: uis.severalTimes },
    ],
    amount: [
      { box: 'cbx_by_time', text: uis.pourintime, fields: [['irri_seconds', uis.second]] },
      {
        box: 'cbx_by_circle',
        text: uis.loopexecute,
        fields: [
          ['irri_seconds02', uis.secondswait],
          ['wait_seconds', uis.second],
        ],
      },
      { text: uis.totaltime, fields: [['total_seconds', uis.minute]] },
    ],
    water: { box: 'fertilize_water', text: uis.waterevery },
    byTarget: { box: 'cbx_accurate_ecph', text: uis.accuratecontrol },
    target: {
      text: uis.targetec,
      fields: [
        ['ec_target', 'mS/cm，pH'],
        ['ph_target', ''],
      ],
    },
    byRatio: { box: 'cbx_definite', text: uis.ratiocontrol },
    limits: [
      ...LIMITS.map(({ box, min, max }): SlotLine => {
        // The word between the two values comes from uis.to, so only the unit behind the maximum
        // differs from limit to limit.
        const [text, behind] = limits[box];
        return {
          box,
          text,
          fields: [
            [min, uis.to],
            [max, behind],
          ],
        };
      }),
      { box: 'cbx_water_on_temp', text: uis.temperatureControl },
    ],
  } as const satisfies Record<string, SlotLine | readonly SlotLine[]>;
}

/** The machines call their fourth to sixth channels so. */
const CHANNEL_TEXTS = { a: 'A:', b: 'B:', c: 'C:', d: 'E:', e: 'F:', f: 'G:' } as const;

export type Share = readonly [field: Field, text: string];

export const TARGET_SHARES: readonly Share[] = CHANNELS.map((channel) => [
  `${channel}_scale`,
  CHANNEL_TEXTS[channel],
]);

/**
 * The labels equal those of TARGET_SHARES but the fields differ: d_scale and de_d_scale both read
 * 'E:'. Each kind of recipe thus keeps its own numbers when the user switches between them.
 */
export const ratioShares = (water: string): readonly Share[] => [
  ['de_water_scale', `${water}:`],
  ...CHANNELS.map((channel): Share => [`de_${channel}_scale`, CHANNEL_TEXTS[channel]]),
];

/** What stands before a value on screen. */
export function fieldText(uis: Texts<typeof irrigationStrategy>, field: Field): string {
  const share = [...TARGET_SHARES, ...ratioShares(uis.water)].find(([one]) => one === field);
  // Some entries are a single line and others a list; flat() makes one list of both.
  const lines: readonly SlotLine[] = Object.values(slotLines(uis)).flat();
  const line = lines.find(({ fields }) => fields?.some(([one]) => one === field));
  // Fields on one line share its text, so ph_target gives the same words as ec_target. A field in
  // neither table, such as amount_li, gives an empty text.
  return share?.[1] ?? line?.text ?? '';
}
