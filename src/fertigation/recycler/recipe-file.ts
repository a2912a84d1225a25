import { PropertyFile } from '@core/codec/property-file';
import { fromScaled, parseNumber, toScaled } from '@core/numbers';
import { inFileOrder } from './group-file';

/** The values of a recipe in the order of the file, which holds each of them multiplied by this number. */
const SCALES = {
  ec: 1000,
  ph: 10,
  scale1: 100,
  scale2: 100,
  scale3: 100,
  scale4: 100,
  scale5: 100,
  scale6: 100,
  scale: 1,
  ph_flag: 1,
  storage_diameter: 1,
  storage_min: 1,
  storage_max: 1,
  storage_wanted: 1,
  mother_step_times: 1,
  step_break_seconds: 1,
  send_after_addwater: 1,
  recycle_days: 1,
  min_pluse: 1,
  ph_pluse: 1,
  no_check_ec_on_precircle: 1,
} as const;

export type RecipeValue = keyof typeof SCALES;
const VALUES = Object.keys(SCALES) as RecipeValue[];

/** A recipe as it is shown and typed */
export type Recipe = Readonly<Record<RecipeValue | 'name', string>>;

export const NEW_RECIPE = {
  name: '',
  ...Object.fromEntries(VALUES.map((value) => [value, ''])),
} as Recipe;

export function recipesOf(file: PropertyFile): Recipe[] {
  return Array.from({ length: file.count('group.') }, (_, i) => {
    const stored = file.block(`group.${i + 1}.`);
    const values = VALUES.map((value) => [
      value,
      fromScaled(stored.get(value), SCALES[value]) || '0',
    ]);
    return { name: stored.get('name') ?? '', ...Object.fromEntries(values) };
  });
}

/** Returns the values that were typed but are no numbers. */
export function wrongValues(recipe: Recipe): RecipeValue[] {
  return VALUES.filter((v) => recipe[v].trim() !== '' && parseNumber(recipe[v]) === undefined);
}

/** Puts a recipe in the place of another, or behind the last one. Empty fields count as 0. */
export function withRecipe(file: PropertyFile, recipe: Recipe, place?: number): PropertyFile {
  return file.edit((draft) => {
    const number = place ?? draft.addItem('group.');
    draft.set(`group.${number}.name`, recipe.name);
    for (const value of VALUES) {
      draft.set(`group.${number}.${value}`, toScaled(recipe[value], SCALES[value]) ?? 0);
    }
  });
}

const WINDOW_ENDS = ['st', 'end'] as const;
export type WindowEnd = (typeof WINDOW_ENDS)[number];
const TIME_PARTS = ['hour', 'minute', 'second'] as const;

/** Returns the start or end of the time in which nothing is mixed, as `HH:mm:ss`. */
export function windowOf(file: PropertyFile, end: WindowEnd): string {
  const parts = TIME_PARTS.map((part) => (file.get(`group.${end}_${part}`) ?? '').padStart(2, '0'));
  return parts.every((part) => /^\d\d$/.test(part)) ? parts.join(':') : '00:00:00';
}

export function withWindow(file: PropertyFile, end: WindowEnd, time: string): PropertyFile {
  const parts = time.split(':');
  return file.edit((draft) =>
    TIME_PARTS.forEach((part, i) => draft.set(`group.${end}_${part}`, parts[i] ?? '00')),
  );
}

/** Returns the file as it is written to the machine: in its order, and with both times complete. */
export function recipeFile(file: PropertyFile): PropertyFile {
  const complete = WINDOW_ENDS.reduce((one, end) => withWindow(one, end, windowOf(one, end)), file);
  return inFileOrder(complete, {
    head: ['group.size'],
    group: ['name', ...VALUES],
    tail: WINDOW_ENDS.flatMap((end) => TIME_PARTS.map((part) => `group.${end}_${part}`)),
  });
}
