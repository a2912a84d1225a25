import { TextSection } from '@core/i18n/language';

/** What the pages of this room share. */
export const setup = {
  submit: ['提交', 'Submit'],
  back: ['返回', 'Back'],
  save: ['保存', 'Save'],
  visitor: ['游客没有权限操作', 'Visitors may not change devices'],
} as const satisfies TextSection;
