import { PropertyFile } from '@core/codec/property-file';
import { fromScaled, parseNumber, toScaled } from '@core/numbers';
import { inFileOrder } from './group-file';

/** One period of heating as it is shown and typed */
export interface HeatingGroup {
  readonly name: string;
  /** `HH:mm:ss` */
  readonly begin: string;
  readonly end: string;
  /** ℃ */
  readonly target: string;
}

export const NEW_GROUP: HeatingGroup = { name: '', begin: '00:00:00', end: '00:00:00', target: '' };

/** The machine counts temperatures in tenths of a degree. */
const TENTHS = 10;

export const isHeatingOn = (file: PropertyFile) => file.get('enabled') === '1';

export function heatingGroupsOf(file: PropertyFile): HeatingGroup[] {
  return Array.from({ length: file.count('group.') }, (_, i) => {
    const stored = file.block(`group.${i + 1}.`);
    return {
      name: stored.get('name') ?? '',
      begin: stored.get('begin_time') || NEW_GROUP.begin,
      end: stored.get('end_time') || NEW_GROUP.end,
      target: fromScaled(stored.get('target_temperature'), TENTHS),
    };
  });
}

/** Puts a group in the place of another, or behind the last one; its target must be a number. */
export function withHeatingGroup(
  file: PropertyFile,
  group: HeatingGroup,
  place?: number,
): PropertyFile {
  return file.edit((draft) => {
    const number = place ?? draft.addItem('group.');
    draft.set(`group.${number}.name`, group.name);
    draft.set(`group.${number}.begin_time`, group.begin);
    draft.set(`group.${number}.end_time`, group.end);
    draft.set(`group.${number}.target_temperature`, toScaled(group.target, TENTHS)!);
  });
}

export function withHeating(file: PropertyFile, isOn: boolean): PropertyFile {
  return file.edit((draft) => draft.set('enabled', isOn ? 1 : 0));
}

/** Returns the file as it is written to the machine. */
export function heatingFile(file: PropertyFile): PropertyFile {
  return inFileOrder(withHeating(file, isHeatingOn(file)), {
    head: ['enabled', 'group.size'],
    group: ['name', 'begin_time', 'end_time', 'target_temperature'],
    tail: [],
  });
}

/** A tank's measures as the recycler reports them; its temperature in tenths of a degree */
export interface HeatingTank {
  readonly height: string;
  readonly wattage: string;
  readonly diameter: string;
  readonly temperature: string;
}

/** Minutes until the tank is as warm as wanted */
export function heatingMinutes(tank: HeatingTank, target: string): number {
  const value = (text: string) => parseNumber(text) ?? 0;
  const [height, wattage, diameter] = [tank.height, tank.wattage, tank.diameter].map(value);
  const missing = value(target) - value(tank.temperature) / TENTHS;
  if (!(wattage! > 0 && missing > 0)) return 0;
  return (((4200 * height! * diameter!) / 20000) * missing) / wattage! / 60;
}
