/*
 * Holds the wording of the plant factory page in two languages. The page passes the table to
 * textsOf for display and uses its keys as a type, so renaming a key here breaks the compilation
 * of PERIODS there.
 */
import { TextSection } from '@core/i18n/language';

/**
 * Each pair is Chinese first, then English. The satisfies clause checks the shape but keeps the
 * literal keys, which a plain type annotation would widen.
 */
export const plant_factory_config = {
  title: ['植物工厂设置', 'Plant Factory Setup'],
  subtitle1: ['明期时段(小时:分钟)', 'Time of day(hour:minute)'],
  start: ['开始时间', 'Start time'],
  end: ['结束时间', 'End time'],
  enbale_light_on_bright: ['明期启动光照', 'illumination in the daytime'],
  air_conditioning_address: ['空调地址', 'Air conditioning address'],
  serial_number: ['序号', 'sequence number'],
  subtitle2: ['明期控制', 'Control in the daytime'],
  test1: ['使用新风，温度大于', 'Using fresh air, when the temperature is greater than'],
  test2: ['℃，启动', '℃，start'],
  test3: [
    '厂外温度 < 厂内温度，有效',
    'Factory outside temperature < Factory inside temperature,effective',
  ],
  test4: ['当厂内气温', 'When the temperature inside the factory'],
  test5: ['℃，停止新风', '℃，Stop fresh air'],
  test6: ['℃，启动空调', '℃，Start the air conditioner'],
  test7: ['℃，关闭空调', '℃，Turn off the air conditioner'],
  subtitle3: ['暗期控制', 'Dark period control'],
  plant_valid: ['植物工厂设置有效', 'Plant factory setup is effective'],
  save: ['保存', 'save'],
} as const satisfies TextSection;
