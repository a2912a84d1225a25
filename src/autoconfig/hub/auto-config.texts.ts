import { TextSection } from '@core/i18n/language';

export const auto_config = {
  title: ['温室自动控制', 'Greenhouse automatic control'],
  light: ['气象站控光照', 'Weather Station Controlled Illumination'],
  temperature: ['温湿度控制', 'Temperature and humidity control'],
  lightmanage: ['光照控制', 'Lighting control'],
  condition: ['条件任务', 'Conditional task'],
  watering: ['浇水任务', 'Watering task'],
  alarm: ['警报', 'alarm'],
  constraint: ['约束', 'constraint'],
  fillLight: ['补光与光周期', 'Lighting and photoperiod management'],
  save: ['保存并生效', 'Save and take effect'],
  device: ['外设管理', 'Device control'],
  energy_station: ['能源站', 'Energy station'],
  showDanger: ['辅助功能', 'Auxiliary'],
  comparing: ['正在核对设备上的配置...', 'Comparing with the device...'],
  silent: ['控制器没有应答', 'The controller does not answer'],
  notCompared: [
    '未能核对设备上的配置，没有提交：',
    'What the device has now could not be read, so nothing was sent: ',
  ],
  changed: [
    '设备上的配置在您读取之后被改动过（版本 # → #）。直接保存会覆盖这些改动。',
    'The configuration on the device was changed after you read it (version # → #). Saving yours would overwrite that.',
  ],
  reload: ['重新装入配置', 'Read the configuration again'],
  notListed: ['未能读取配置清单', 'The list of configurations could not be read'],
  replaced: ['尚未提交的修改会丢失', 'Changes that were not submitted are lost'],
  waiting: [
    '这里有之前修改过、尚未提交的配置',
    'This configuration holds earlier changes that were not submitted',
  ],
  taken: ['已采用设备上的配置', 'The configuration of the device was taken'],
  damaged: ['设备上的配置已损坏', 'The configuration on the device is damaged'],
  replaceDamaged: ['是否用当前配置替换它？', 'Replace it by the one at hand?'],
} as const satisfies TextSection;
