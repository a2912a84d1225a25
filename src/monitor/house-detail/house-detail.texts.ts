import { TextSection } from '@core/i18n/language';

/** A "%" stands for a name or reason. */
export const device_detail = {
  operation: ['菜单', 'Menu'],
  refresh: ['刷新', 'Refresh'],
  loading: ['数据加载中', 'Loading data'],
  refreshed: ['刷新命令发送成功', 'Refresh command sent'],
  signInError: ['签到错误', 'Sign-in failed'],
  signInAgain: [
    '设备用户检测错误，请重新登陆!',
    'The device did not accept its user. Please sign in again!',
  ],
  communicationError: ['通讯错误:\n', 'Communication error:\n'],
  queryError: ['查询错误:\n', 'Query error:\n'],
  namesError: ['查询变量数据失败:', 'Names could not be read:'],
  mainScreenError: ['查询主界面失败[%]', 'Main screen could not be read [%]'],
  screenError: ['查询界面[%]失败', 'Screen [%] could not be read: '],
  defaultScreenError: [
    '加载默认界面失败，请检查 assets/main.mjson 文件',
    'Default screen could not be loaded, please check the file assets/main.mjson',
  ],
  drawingError: ['界面绘制失败，请重新进入', 'Screens could not be drawn, please open them again'],
  localHouse: ['本地温室', 'Local greenhouse'],
} as const satisfies TextSection;

/** The rows of the zone menu that lead to pages of the app. */
export const detail_menu = {
  manu: ['手动', 'Manual'],
  hauto: ['半自动', 'Half-auto'],
  auto: ['自动', 'Automatic'],
  disablesw: ['禁用开关', 'Disable switches'],
  renamesw: ['设备改名', 'Rename devices'],
  houseparam: ['温室参数', 'Greenhouse parameters'],
  setledhead: ['设置LED标题', 'Set LED title'],
  history: ['历史数据', 'History'],
  userview: ['用户管理', 'Users'],
} as const satisfies TextSection;

/** Labels that screens ask for by the variable's address. */
export const variable_labels = {
  '1.31': ['温度℃', 'Temp. ℃'],
  '1.37': ['湿度%', 'Humidity %'],
  '1.44': ['光照lux', 'Light lux'],
  '1.51': ['CO2-PPM', 'CO2-PPM'],
  '1.58': ['土壤温度', 'Soil temp.'],
  '1.65': ['土壤湿度', 'Soil humidity'],
  '1.72': ['土壤EC', 'Soil EC'],
  '1.79': ['土壤盐度', 'Soil salt'],
} as const satisfies TextSection;
