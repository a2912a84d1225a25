import { TextSection, textsOf } from '@core/i18n/language';

const texts = {
  fall: ['每减少', 'For each fall of'],
  rise: ['每增加', 'For each rise of'],
  levelUp: ['度,升一级', '℃, one level up'],
  hysteresis: ['回差', 'Hysteresis'],
  degrees: ['度', '℃'],
  hold: ['最小维持时间', 'Shortest hold time'],
  minutes: ['分钟', 'minutes'],
} as const satisfies TextSection;

/** A number that the user types and the words around it */
interface StepField<Field extends string> {
  readonly field: Field;
  readonly before: string;
  readonly after: string;
}

/** When a plan goes from one level to the next: its step, its hysteresis and how long a level lasts. */
export function stepFields<Field extends string>(
  isWarm: boolean,
  [step, hysteresis, hold]: readonly [Field, Field, Field],
): readonly StepField<Field>[] {
  const uis = textsOf(texts);
  return [
    { field: step, before: isWarm ? uis.fall : uis.rise, after: uis.levelUp },
    { field: hysteresis, before: uis.hysteresis, after: uis.degrees },
    { field: hold, before: uis.hold, after: uis.minutes },
  ];
}
