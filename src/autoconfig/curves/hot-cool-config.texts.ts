/*
 * Holds the wording of the plan editor as pairs, the Chinese text first. The page, PlanLevels and
 * the plan checks all pick their texts from here by key, through textsOf().
 */
import { TextSection } from '@core/i18n/language';

/**
 * The # in wrongLevel is a placeholder: checkWhole() puts the level's position there, counted from
 * 1, so a bad code at index 1 is reported as number 2. The # in brokenName is one of the forbidden
 * characters and stays. The page tells a fault over the seconds by comparing with wrongSeconds, so
 * that text must differ from those of the other faults.
 */
export const hot_cool_config = {
  title: ['保温降温方案编辑', 'Keep-warm and cooling plan'],
  planName: ['方案名称：', 'Plan name:'],
  isWarm: ['是否为保温模式', 'Keep-warm mode'],

  whenWarm: ['当保温时:', 'While keeping warm:'],
  humidityRun: ['湿度过高时，启动控湿', 'Too humid: control it for'],
  humidityBreak: ['间隔至少', 'then pause at least'],
  seconds: ['秒', 's'],
  humidityCode: ['控湿指令', 'Humidity control code'],
  edit: ['编辑', 'Edit'],
  close: ['关闭', 'Close'],

  levels: ['温度分级控制', 'Temperature control by levels'],
  level: ['级别', 'Level'],
  code: ['控制代码(点击编辑)', 'Control code (tap to edit)'],
  addLevel: ['添加温度控制', 'Add temperature control'],
  editLevel: ['编辑温度控制', 'Edit temperature control'],
  addHumidity: ['添加湿度控制', 'Add humidity control'],
  up: ['上移', '上移'],
  down: ['下移', '下移'],
  add: ['添加', 'Add'],
  del: ['删除', 'Del'],
  upd: ['更新', 'Upd'],
  submit: ['提交', 'Submit'],

  added: ['添加成功', 'Added'],
  updated: ['修改完成', 'Updated'],
  deleted: ['删除完成', 'Deleted'],
  noneSelected: ['请选择记录', 'Please select a record'],
  atTop: ['已经到顶', 'Already at the top'],
  atBottom: ['已经到底', 'Already at the bottom'],
  saved: ['已存入内存', 'Saved in memory'],

  incomplete: ['配置不完整', 'The configuration is incomplete'],
  wrongNumber: ['配置数值错误', 'Wrong number in the configuration'],
  noName: ['请输入方案名称', 'Please enter the name of the plan'],
  brokenName: ['方案名称不能包含 ^ = #', 'The name of the plan must not contain ^ = #'],
  wrongSteps: [
    '升降温值、回差值和最短持续时间必须是有效数值',
    'Temperature step, hysteresis and shortest hold time must be valid numbers',
  ],
  wrongSeconds: [
    '控湿运行和间隔时间必须是非负有效数值',
    'How long humidity control runs and pauses must be valid numbers, 0 or more',
  ],
  wrongHumidityCode: [
    '湿度控制指令必须是 32 位有效字符',
    'The humidity control code must have 32 valid characters',
  ],
  wrongLevel: [
    '第 # 条控制指令必须是 32 位有效字符',
    'Control code # must have 32 valid characters',
  ],
} as const satisfies TextSection;
