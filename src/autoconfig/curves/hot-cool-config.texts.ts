import { TextSection } from '@core/i18n/language';

export const hot_cool_config = {
  up: ['上移', '上移'],
  down: ['下移', '下移'],
  add: ['添加', 'Add'],
  del: ['删除', 'Del'],
  upd: ['更新', 'Upd'],
} as const satisfies TextSection;
