import { nameAt } from '@core/outputs/names';
import { CURTAINS } from '@core/outputs/outputs';

/** What the controller calls the curtain with that number; the number itself where there is no such curtain. */
export function curtainName(names: readonly string[], number: string): string {
  const curtain = CURTAINS[Number(number) - 1];
  return curtain ? nameAt(names, curtain.nameIndex) : number;
}
