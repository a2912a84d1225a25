import { parseNumber, withoutNoise } from '@core/numbers';

/** A sales channel with its income and spending. */
interface Channel {
  name: string;
  value: number;
  percent: string;
  cost: number;
  cost_percent: string;
}

export interface CostItem {
  name: string;
  value: number;
}

export interface SaleData {
  income_channel: readonly Channel[];
  income_channel_num: number;
  total_income: number;
  total_cost: number;
  total_profit: number;
  /** In percent of the income. */
  profit_margin: number;
  cost: readonly CostItem[];
  compare: {
    names: readonly string[];
    moth: readonly string[];
    /** For each name its values, one for each category. */
    data: readonly (readonly number[])[];
  };
}

export const NO_SALE_DATA: SaleData = {
  income_channel: [{ name: '', value: 0, percent: '', cost: 0, cost_percent: '' }],
  income_channel_num: 0,
  total_income: 0,
  total_cost: 0,
  total_profit: 0,
  profit_margin: 0,
  cost: [{ name: '', value: 0 }],
  compare: { names: ['营销投入量', '销售量'], moth: [], data: [[], []] },
};

const items = (part: string) =>
  part
    .split(',')
    .filter((item) => item !== '')
    .map((item) => item.split('/'));

/** What is no number counts as 0: one missing amount must not spoil every sum. */
const amount = (text: string | undefined) => parseNumber(text) ?? 0;

const sum = (values: readonly number[]) => withoutNoise(values.reduce((a, b) => a + b, 0));

const percentOf = (part: number, whole: number) => (whole === 0 ? 0 : (part / whole) * 100);
const share = (part: number, whole: number) => `${percentOf(part, whole).toFixed(1)}%`;

/** Reads "channels|cost items|comparison"; undefined for a text of fewer parts. */
export function parseOperateMapData(text: string): SaleData | undefined {
  const [channelPart, costPart, comparePart] = text.split('|');
  if (channelPart === undefined || costPart === undefined || comparePart === undefined) {
    return undefined;
  }
  const channels = items(channelPart).map(([name = '', income, cost]) => {
    return { name, value: amount(income), cost: amount(cost) };
  });
  const total_income = sum(channels.map((channel) => channel.value));
  const total_cost = sum(channels.map((channel) => channel.cost));
  const total_profit = withoutNoise(total_income - total_cost);
  const [names = [], ...rows] = items(comparePart);
  return {
    income_channel: channels.map((channel) => ({
      ...channel,
      percent: share(channel.value, total_income),
      cost_percent: share(channel.cost, total_cost),
    })),
    income_channel_num: channels.length,
    total_income,
    total_cost,
    total_profit,
    profit_margin: Number(percentOf(total_profit, total_income).toFixed(1)),
    cost: items(costPart).map(([name = '', value]) => ({ name, value: amount(value) })),
    compare: {
      names,
      moth: rows.map(([label = '']) => label),
      data: names.map((_, k) => rows.map((row) => amount(row[k + 1]))),
    },
  };
}

/** The first channel with the most and the first with the least of a figure, each with its share. */
export function extremes(
  channels: readonly Channel[],
  figure: 'value' | 'cost',
): { most: string; least: string } {
  const values = channels.map((channel) => channel[figure]);
  const label = (value: number) => {
    const channel = channels[values.indexOf(value)];
    if (!channel?.name) return '';
    return `${channel.name}(${figure === 'value' ? channel.percent : channel.cost_percent})`;
  };
  return { most: label(Math.max(...values)), least: label(Math.min(...values)) };
}

export interface Waterfall {
  names: string[];
  /** Where each bar begins. */
  start_data: number[];
  end_data: number[];
}

/** The channels step down from the total; the last one stands on the ground. */
export function waterfall(
  channels: readonly Channel[],
  figure: 'value' | 'cost',
  total: number,
): Waterfall {
  const values = channels.map((channel) => channel[figure]);
  return {
    names: ['总量', ...channels.map((channel) => channel.name)],
    start_data: [0, ...values.map((_, i) => withoutNoise(total - sum(values.slice(0, i + 1))))],
    end_data: [total, ...values],
  };
}
