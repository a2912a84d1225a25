import { typedNumber } from './curtain-plan';
import { isRecord } from './programme-records';

/** A level of a composed plan. What it switches is not chosen yet. */
interface PlanLevel {
  readonly level: number;
  readonly checks: readonly { name: string; isChecked: boolean }[];
  readonly selects: readonly { name: string; opt: string }[];
  readonly isActive: boolean;
}

export function newLevel(level: number): PlanLevel {
  return {
    level,
    checks: Array.from({ length: 5 }, () => ({ name: '风机1', isChecked: false })),
    selects: Array.from({ length: 11 }, () => ({ name: '外网位置', opt: 'Z' })),
    isActive: true,
  };
}

/** A plan as it is composed. Texts that were typed; a field that was left alone is missing. */
export interface ComposedForm {
  readonly levels: readonly PlanLevel[];
  readonly name?: string;
  readonly addTemp?: string;
  readonly subTemp?: string;
  readonly keepTime?: string;
}

/** The plan that is to be revised; whatever else stands in the address counts as none. */
export function readRevised(text: string | null): Record<string, unknown> | undefined {
  try {
    const revised: unknown = JSON.parse(text ?? '');
    return isRecord(revised) ? revised : undefined;
  } catch {
    return undefined;
  }
}

/** What is not edited here stays in a revised plan. Ventilation plans have no levels, only a name. */
export function composedRecord(
  { name, levels, ...numbers }: ComposedForm,
  isVentilation: boolean,
  revised: Record<string, unknown> = {},
): Record<string, unknown> {
  const named = { ...revised, ...(name !== undefined && { name }) };
  if (isVentilation) return named;
  const keys = ['addTemp', 'subTemp', 'keepTime'] as const;
  const typed = keys.flatMap((key) => {
    const text = numbers[key];
    return text === undefined ? [] : [[key, typedNumber(text)]];
  });
  return { ...named, ...Object.fromEntries(typed), levels };
}
