import type { ChartOption } from '@core/charts/chart.component';
import { withoutNoise } from '@core/numbers';
import { safeAddress } from '@core/ui/safe-address';

/** What the page that embeds a chart wants of it. Most of it is for the chart library, as it stands. */
export type WidgetSettings = Readonly<Record<string, unknown>>;

/** Undefined for a text that is no JSON object. */
export function readSettings(data: string | null): WidgetSettings | undefined {
  try {
    const settings: unknown = JSON.parse(data ?? '');
    return isSettings(settings) ? settings : undefined;
  } catch {
    return undefined;
  }
}

function isSettings(value: unknown): value is WidgetSettings {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}

/** The texts of these keys; undefined when one is absent. */
export function textsIn<K extends string>(
  settings: WidgetSettings,
  ...keys: readonly K[]
): Record<K, string> | undefined {
  const texts = keys.map((key) => [key, settings[key]] as const);
  if (!texts.every((pair): pair is [K, string] => typeof pair[1] === 'string')) return undefined;
  return Object.fromEntries(texts) as Record<K, string>;
}

/** A group of settings; one that is absent has no members. */
export function groupIn(settings: WidgetSettings, key: string): WidgetSettings {
  const group = settings[key];
  return isSettings(group) ? group : {};
}

export function listIn(settings: WidgetSettings, key: string): readonly unknown[] {
  const list = settings[key];
  return Array.isArray(list) ? list : [];
}

export function percent(value: unknown): string | undefined {
  return value === undefined || value === null ? undefined : `${value}%`;
}

export function percents(values: readonly unknown[]): readonly unknown[] | undefined {
  return values.length > 0 ? values.map(percent) : undefined;
}

/** A device's value in the scale of the chart. Without a divisor it stays as it is. */
export function scaledBy(value: unknown, divisor: unknown): number {
  return withoutNoise(Number(value) / (Number(divisor) || 1));
}

/** Curves keep what is 0 or empty: an empty value is a gap and no 0. */
export function curveValues(values: readonly unknown[], divisor: unknown): unknown[] {
  return values.map((value) => (Number(value) === 0 ? value : scaledBy(value, divisor)));
}

export const NO_DATA = '数据为空';

/** What stands below a curve; a day without data says so. */
export function curveLabels(labels: readonly string[]): readonly string[] {
  return labels.length > 0 ? labels : [NO_DATA];
}

/**
 * An option as the chart library takes it: what was not set must be absent, as it would displace a
 * default, and a title leads to web pages only.
 */
export function widgetOption(settings: WidgetSettings, option: ChartOption): ChartOption {
  const title = withSafeLinks(settings['title']);
  return withoutAbsent({ ...option, backgroundColor: 'transparent', title }) as ChartOption;
}

function withSafeLinks(title: unknown): unknown {
  if (Array.isArray(title)) return title.map(withSafeLinks);
  if (!isSettings(title)) return undefined;
  const links = ['link', 'sublink'].map((key) => [key, safeAddress(String(title[key] ?? ''))]);
  return { ...title, ...Object.fromEntries(links.map(([key, link]) => [key, link || undefined])) };
}

function withoutAbsent(part: unknown): unknown {
  if (Array.isArray(part)) return part.map(withoutAbsent);
  if (!isSettings(part)) return part;
  const members = Object.entries(part).filter(([, member]) => member !== undefined);
  return Object.fromEntries(members.map(([key, member]) => [key, withoutAbsent(member)]));
}
