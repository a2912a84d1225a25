import { common } from '@core/i18n/common';
import { TextSection } from '@core/i18n/language';

/** The dashboard's own texts stand in both languages on the screen; these follow the user's. */
export const desktopTexts = {
  zone: common.zone,
  old: common.old,
  chooseZone: ['请选择一个温室', 'Choose a greenhouse'],
  query: ['查询', 'query'],
} as const satisfies TextSection;
