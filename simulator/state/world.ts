import { NAME_FILE, nameFile } from '../samples/controller-files';
import { type Cloud, newCloud } from './cloud';
import { type Controller, letTimePass, newController } from './controller';
import { type Machine, letMachineWork, newMachine } from './machine';

export interface World {
  /** Readings and histories stand still at their sample values. */
  readonly frozen: boolean;
  readonly sites: Map<string, Controller | Machine>;
  readonly cloud: Cloud;
}

/** The site whose name file serves controllers that cannot give their own. */
const SAMPLE_SERIES = '10000000';

export function newWorld(frozen: boolean, now: Date): World {
  const sample = newController(SAMPLE_SERIES, 'standard', []);
  sample.files.clear();
  sample.files.set(NAME_FILE, nameFile('standard'));
  const sites = [
    sample,
    newController('10000001', 'standard', ['1', '2', '3']),
    newController('10000002', 'pro', ['1', '2']),
    newMachine('20000001', frozen ? undefined : now),
  ];
  return { frozen, sites: new Map(sites.map((site) => [site.series, site])), cloud: newCloud() };
}

export function advance(world: World, now: Date, seconds: number): void {
  for (const site of world.sites.values()) {
    if (site.kind === 'machine') letMachineWork(site, now);
    else if (!world.frozen) letTimePass(site, now, seconds);
  }
}
