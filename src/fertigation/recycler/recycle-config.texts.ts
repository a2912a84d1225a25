import { TextSection } from '@core/i18n/language';

export const recycleConfig = {
  title: ['配肥设置', 'Fertilizer arrangement'],
  fertilizer_list: ['培肥列表', 'fertilizer_list'],
  time_without_fertilizer: ['不配肥时间', 'Time without fertilizer'],
  to: ['到', 'to'],
  name: ['名称', 'name'],
  purity: ['纯度', 'purity'],
  Revision_of_tide_configuration_records: [
    '修订潮汐配置记录',
    'Revision of tide configuration records',
  ],
  Task_name: ['任务名称', 'Task name'],
  Pure_water_ratio: ['纯水比例', 'Pure water ratio'],
  EC_error_is_not_checked_in_pre_circulation: [
    '预循环不查EC差',
    'EC error is not checked in pre circulation',
  ],
  EC_target: ['EC目标', 'EC target'],
  PH_target: ['pH目标', 'pH target'],
  Mother_liquor_ratio: ['母液比例', 'Mother liquor ratio'],
  every_other: ['每隔', 'every other'],
  Automatic_start_of_mother_liquor_preparation: [
    '天自动启动配母液',
    'Automatic start of mother liquor preparation',
  ],
  Tank_diameter_: ['储液桶直径(毫米)', 'Tank diameter (mm)'],
  Minimum_height_of_tank_circulation_: [
    '储液桶循环最低高度(毫米)',
    'Minimum height of tank circulation (mm)',
  ],
  Tank_circulation_target_height_: [
    '储液桶循环目标高度(毫米)',
    'Tank circulation target height (mm)',
  ],
  Maximum_height_of_reservoir_circulation_: [
    '储液桶循环最高高度(毫米)',
    'Maximum height of reservoir circulation (mm)',
  ],
  Circulation_before_matching: ['配前循环', 'Circulation before matching'],
  Second_after_the_cycle: ['秒，配后循环', 'Second, after the cycle'],
  second: ['秒', 'second'],
  Mother_liquor_cycle: ['母液周期', 'Mother liquor cycle'],
  Second_basic_pulse: ['秒，基本脉冲', 'Second, basic pulse'],
  Acid_base_pulse: ['酸碱脉冲', 'Acid base pulse'],
  add: ['添加', 'add to'],
  save: ['保存', 'save'],
  delete: ['删除', 'delete'],
  back: ['返回', 'back'],
  refresh: ['刷新', 'refresh'],
  submit: ['提交后台', 'submit'],
} as const satisfies TextSection;
