/*
 * Holds the wording of the manual operation page, read through textsOf by the page and by
 * ManualRun. Besides labels it contains reasons for refusing a command, which are looked up by
 * their key.
 */
import { TextSection } from '@core/i18n/language';

/**
 * Each pair holds Chinese first, then English. The keys wrongNumber and changedElsewhere are also
 * values returned by code, so renaming one means changing both sides; as const keeps the keys and
 * texts exact for the compiler.
 */
export const manualOperation = {
  manual_control: ['手动控制', 'manual control'],
  timing_irrigation: ['定时灌溉', 'timing irrigation'],
  block_solenoid_valve: ['分组电磁阀', 'block solenoid valve'],
  fertilizer: ['水肥', 'fertilizer'],
  constant_ratio_dilution: ['定比稀释', 'constant ratio dilution'],
  the_target_adjustment: ['目标调节', 'target adjustment'],
  pure_water_proportion: ['纯水占比', 'pure water proportion'],
  acid_and_alkali: ['酸碱占比', 'acid and alkali'],
  target_EC: ['目标EC', 'target EC'],
  target_PH: ['目标pH', 'target_pH'],
  A_fat_proportion: ['A肥占比', 'A fat proportion'],
  B_fat_proportion: ['B肥占比', 'B fat proportion'],
  C_fat_proportion: ['C肥占比', 'C fat proportion'],
  E_fat_proportion: ['E肥占比', 'E fat proportion'],
  F_fat_proportion: ['F肥占比', 'F fat proportion'],
  G_fat_proportion: ['G肥占比', 'G fat proportion'],
  reset: ['重置', 'reset'],
  drainage: ['排水', 'drainage'],
  queued: ['排队中', 'queued'],
  wrongNumber: ['请输入有效的数字', 'Enter a valid number'],
  endless: [
    '请输入定时灌溉的秒数，否则不会自动停止',
    'Enter the seconds of timed irrigation: without them it would never end',
  ],
  changedElsewhere: [
    '机器的运行状态已改变，未发送此操作',
    'The run has changed meanwhile: nothing was sent',
  ],
  fert: ['施肥', 'apply fertilizer'],
} as const satisfies TextSection;
