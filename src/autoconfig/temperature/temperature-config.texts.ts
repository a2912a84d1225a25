import { TextSection } from '@core/i18n/language';

export const auto_temperature = {
  title: ['温湿度管理', 'Temperature&Humility manage'],
  add_time: ['添加时间', 'Add temperature'],
  copy_time: ['复制时间', 'Copy temperature'],
  del_time: ['删除时间', 'Delete temperature'],
  start_time: ['开始时间', 'Start time'],
  start_temp: ['启动温度:', 'start temperature:'],
  cancel_temp: ['回撤温度:', 'Cancel temperature:'],
  want_humi: ['要求湿度:', 'Humility wantend:'],
  cancel_humi: ['回撤湿度:', 'Humility cancel:'],
  pls_in_time: ['请输入启动温度', 'Pls input start temperature'],
  pls_cancel_time: ['请输入回撤温度', 'Pls input cancel temperature'],
  pls_in_humi: ['请输入湿度', 'Pls input humility'],
  pls_cancel_humi: ['输入回撤湿度', 'Pls input cancel humility'],
  il_temp: ['温度不合法', 'illigal temperature'],
  il_cancel_temp: ['回差温度不合法', 'illigal cancel temperature'],
  il_humi: ['湿度不合法', 'illigal humility'],
  stop_frequency: ['停止频率', 'Stop frequency'],
  add_temp: ['添加', 'Add temperature'],
  modify_temp: ['修改', 'modify temperature'],
  del_temp: ['删除', 'Del temperature'],
} as const satisfies TextSection;
