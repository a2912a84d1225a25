import { TextSection } from '@core/i18n/language';

export const homepage = {
  house_list: ['设备清单', 'House list'],
} as const satisfies TextSection;
