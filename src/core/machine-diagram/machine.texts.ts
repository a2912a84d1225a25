/*
 * Pairs the diagram's labels in Chinese and English; the component picks one language through
 * `textsOf` when it is built, so a later change of language does not reach it.
 */
import { TextSection } from '../i18n/language';

export const machineTexts = {
  recycle_water: ['回水', 'recycle water'],
  target: ['当前目标', 'target'],
  supply_water: ['供水', 'supply water'],
  return_water_pump: ['回水泵', 'return water pump'],
  machine: ['施肥机', 'machine'],
  supply_water_pump: ['供水阀', 'supply water pump'],
  recycle_water_valve: ['回水阀', 'recycle water valve'],
  temp: ['温度', 'temp'],
  recycle_pump: ['循环泵', 'recycle pump'],
  purify_water: ['净水阀', 'purify water'],
  fertilizer: ['肥', 'fertilizer'],
  PH: ['酸碱', 'pH'],
  mixing_barrel: ['混肥桶', 'mixing barrel'],
} as const satisfies TextSection;
