/*
 * Defines the settings of a curtain and turns a filled form into the record that is handed on. One
 * table lists the fields by tab and serves both the page, which draws its inputs from it, and
 * curtainRecord, which takes order and conversion from it. The form is flat and shared by all
 * tabs, so a field name may occur only once in the whole table.
 */
import { parseNumber } from '@core/numbers';

interface CurtainField {
  readonly field: string;
  readonly label: string;
  /**
   * Shown behind the input only; it does not alter the number that is recorded.
   */
  readonly unit?: string;
  /** A number where it says nothing else */
  readonly kind?: 'text' | 'choice';
  /**
   * Where this is given the page offers a choice in place of an input, so it belongs with the kind
   * choice.
   */
  readonly choices?: readonly { readonly value: string; readonly text: string }[];
}

const field = (field: string, label: string, more?: Partial<CurtainField>): CurtainField => ({
  field,
  label,
  ...more,
});

/** All settings of a curtain by their tabs, in the order in which they are handed over. */
export const CURTAIN_TABS: readonly { title: string; fields: readonly CurtainField[] }[] = [
  {
    title: '基本设置',
    fields: [
      field('name', '幕布名称：', { kind: 'text' }),
      field('actionDelay', '动作延时：', { unit: '分钟' }),
      field('temp', '温差系数：'),
      field('wind', '风速系数：'),
      field('isUp', '正面朝上：', {
        kind: 'choice',
        choices: [
          { value: 'true', text: '是' },
          { value: 'false', text: '否' },
        ],
      }),
      field('setObject', '设置对象：', {
        kind: 'choice',
        choices: Array.from('ABC', (value) => ({ value, text: value })),
      }),
      field('cycle', '计算周期：', { unit: '分钟' }),
      field('upDeg', '正面朝向(0-360) 度：'),
      field('minWind', '用于幕布计算的最小风速m/s：'),
      field('maxWind', '用于幕布计算的最大风速m/s：'),
      field('minTemp', '用于幕布计算的最小温度差℃：'),
      field('maxTemp', '用于幕布计算的最大温度差℃：'),
      field('minPercent', '首次开关最小百分比：'),
      field('maxPercent', '首次开关最大百分比：'),
      field('temp_5', '5度温差时，最大开度影响℃：'),
      field('wind_5', '风速5m/s时，影响温度℃：'),
    ],
  },
  {
    title: '外部因素',
    fields: [
      field('rain_keepTime', '下雨时最大通风位置最小持续时间(分钟)：'),
      field('rain_daytimeMax', '白天下雨最大开度%：'),
      field('rain_nightMax', '夜间下雨最大开度%：'),
      field('wind_keepTime', '大风时最大通风位置最小持续时间(分钟)：'),
      field('wind_delay', '风速变化的最小延迟时间：'),
      field('upwind', '迎风面大风最大允许风速m/s：'),
      field('leeward', '背风面大风最大允许风速m/s：'),
    ],
  },
  {
    title: '湿度影响',
    fields: [
      field('dry_leeward_minWind', '太干时背风面用于幕布计算的最小风速m/s：'),
      field('dry_leeward_maxWind', '太干时背风面用于幕布计算的最大风速m/s：'),
      field('dry_leeward_add', '太干时背风面用于幕布计算增加%：'),
      field('dry_leeward_maxAdd', '太干时背风面幕布最大开度增加%：'),
      field('wet_leeward_minWind', '太湿时背风面用于幕布计算的最小风速：'),
      field('wet_leeward_maxWind', '太湿时背风面用于幕布计算的最大风速：'),
      field('wet_leeward_add', '太湿时背风面幕布计算增加%：'),
      field('wet_leeward_maxAdd', '太湿时背风面幕布最大开度增加%：'),
    ],
  },
  {
    title: '湿度控制',
    fields: [
      field('dry_subOpen', '太干时，减少开度幅度步骤%：'),
      field('dry_minOpen', '太干时，最小开度：'),
      field('dry_maxOpen', '太干时，最大开度：'),
      field('dry_period', '太干时，计算周期（分钟)：'),
      field('wet_addOpen', '太湿时，增加开度幅度步骤%：'),
      field('wet_minOpen', '太湿时，最小开度：'),
      field('wet_maxOpen', '太湿时，最大开度：'),
      field('wet_period', '太湿时，计算周期（分钟)：'),
    ],
  },
];

/** What was typed or chosen, by fields */
type CurtainForm = Readonly<Partial<Record<string, string>>>;

/**
 * A new curtain has a value for isUp from the start, so its record holds isUp even if nothing was
 * typed.
 */
export const NEW_CURTAIN: CurtainForm = { isUp: 'false' };

/** The settings in one record, without those that were never touched. */
export function curtainRecord(form: CurtainForm): Record<string, string | number | null> {
  // Walks through the table and not the form, so the record follows the order of the tabs whatever
  // was typed first. With isUp "false", wind emptied and temp "1.5" the result is temp 1.5, wind
  // null, isUp "false".
  const touched = CURTAIN_TABS.flatMap(({ fields }) => fields).flatMap(({ field, kind }) => {
    const text = form[field];
    // Undefined means never touched and leaves the field out; an emptied text is still a text and
    // goes on to the conversion.
    if (text === undefined) return [];
    // Any kind keeps the text as it is, so isUp is recorded as the text "true" or "false" and not
    // as a boolean.
    return [[field, kind ? text : typedNumber(text)] as const];
  });
  return Object.fromEntries(touched);
}

/** `null` says that a number was there and is no more. */
export function typedNumber(text: string): number | null {
  // A typed 0 stays 0, since only undefined is replaced. Composed plans convert their temperatures
  // and times through this as well.
  return parseNumber(text) ?? null;
}
