import { IconName } from '@core/ui/icon.component';
import { auto_config } from './auto-config.texts';

export interface MenuEntry {
  text: keyof typeof auto_config;
  icon: IconName;
  /** The page's path; light has one page for each source of it. */
  page: string;
}

export const LIGHT = 'light';
export const LIGHT_PAGES = { station: 'light-byout-config', indoor: 'light-config' };

export const MENU: readonly MenuEntry[] = [
  { text: 'temperature', icon: 'temperature', page: 'temperature-config' },
  { text: 'lightmanage', icon: 'sun', page: LIGHT },
  { text: 'condition', icon: 'check', page: 'job-config' },
  { text: 'fillLight', icon: 'lamp', page: 'feed-light-config' },
  { text: 'watering', icon: 'valve', page: 'waterjob-config' },
  { text: 'alarm', icon: 'bell', page: 'warning-config' },
  { text: 'constraint', icon: 'lock', page: 'restrain-config' },
  { text: 'device', icon: 'settings', page: 'dev-conf' },
  { text: 'energy_station', icon: 'energy', page: 'energy-station' },
];

/** The template page tells its screens apart by their place here. */
export const TEMPLATE_ENTRIES = [
  '保存企业模板',
  '下载企业模板',
  '保存云端配置',
  '下载云端配置',
  '切换本地配置',
];
/** The last one opens no page: it reads the controller's own configuration. */
export const FROM_CONTROLLER = 4;
