import { TextSection } from '@core/i18n/language';

/** What the pages of the warehouse share. */
export const warehouse = {
  store: ['仓库', 'Store'],
  rack: ['货架', 'Rack'],
  goods: ['货物', 'Goods'],
  reasonIn: ['入库原因', 'Reason'],
  choose: ['请选择', 'Select one'],
  selectOne: ['Select One', 'Select One'],
  parameters: ['参数管理', 'Tables'],
  breaks: ['内容不能包含 ^', 'Entries may not contain ^'],

  tablesFailed: ['查参数表错误:', 'The tables could not be read: '],
  tablesNotRead: ['未能读取参数表', 'The tables could not be read'],
  updateFailed: ['更新参数表错误:', 'The table was not changed: '],
  changedElsewhere: ['该参数在您编辑期间已被他人修改：', 'Somebody else has changed this entry: '],
  storeDone: ['入库完成:', 'Taken into stock'],
  storeFailed: ['入库错误:', 'Not taken into stock: '],
  chooseReasonIn: ['选择入库原因', 'Choose a reason'],
} as const satisfies TextSection;
