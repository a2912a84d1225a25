/*
 * Finds the handler for a message and returns its answer. The series picks a site, or the cloud
 * when it is empty; the kind of site and the channel pick a table; the first three characters of
 * the message pick the entry. Tables are merged by spreading, so where two share a code the later
 * one wins, and the order of the spreads matters.
 */
import type { Channel, CloudHandlers, Exchange, Handlers, Site } from '../exchange';
import type { Controller } from '../state/controller';
import type { Machine } from '../state/machine';
import { UnreadableMessage } from '../wire';
import { controlMessages } from './control';
import { copyMessages } from './copies';
import { deviceMessages, memoryMessages } from './devices';
import { enterpriseMessages } from './enterprises';
import { cloudFileMessages, controllerFileMessages, fertilizerFileMessages } from './files';
import { checkForm } from './forms';
import { groupMessages } from './groups';
import { machineMessages } from './machine';
import { recyclerMessages } from './recycler';
import { siteMessages } from './sites';
import { controllerUserMessages, fertilizerUserMessages } from './users';
import { warehouseMessages } from './warehouse';
import { wateringMessages } from './watering';
import { zoneMessages } from './zones';

const cloud: CloudHandlers = {
  ...cloudFileMessages,
  ...siteMessages,
  ...enterpriseMessages,
  ...warehouseMessages,
};

const controllerByGreenhouse: Handlers<Controller> = {
  ...zoneMessages,
  ...controlMessages,
  ...controllerFileMessages,
  ...wateringMessages,
  ...copyMessages,
  ...controllerUserMessages,
  ...deviceMessages,
};

/**
 * Controllers get exactly these entries on the fertigation channel; machines get them as a base.
 */
const anySiteByFertilizer: Handlers<Site> = {
  ...fertilizerFileMessages,
  ...fertilizerUserMessages,
  ...memoryMessages,
  ...deviceMessages,
};

/**
 * The common entries come first so that a machine's own tables can replace them.
 */
const machineByFertilizer: Handlers<Machine> = {
  ...anySiteByFertilizer,
  ...machineMessages,
  ...groupMessages,
  ...recyclerMessages,
};

const NO_SUCH_MACHINE = 'error:no such machine';

function handlerFor(
  site: Site | undefined,
  channel: Channel,
  code: string,
): ((exchange: Exchange) => string) | undefined {
  if (!site) return channel === 'greenhouse' ? cloud[code] : undefined;
  if (site.kind === 'machine') {
    // Off the fertigation channel a machine answers nothing but the device messages.
    const handler = channel === 'fertilizer' ? machineByFertilizer[code] : deviceMessages[code];
    // The site is bound inside the branch where its kind is known, so each table receives the
    // state type it expects. An unknown code stays undefined and is reported by answer.
    return handler && ((exchange) => handler(site, exchange));
  }
  const handler =
    channel === 'fertilizer' ? anySiteByFertilizer[code] : controllerByGreenhouse[code];
  return handler && ((exchange) => handler(site, exchange));
}

/** Returns the answer of the peer. Throws when the peer cannot read the message or does not know it on this channel. */
export function answer(channel: Channel, series: string, exchange: Exchange): string {
  const site = exchange.world.sites.get(series);
  // An unknown series and an unreachable site get the same reply; only an empty series may go on
  // without a site.
  if (series !== '' && !site?.reachable) return NO_SUCH_MACHINE;
  const code = exchange.message.slice(0, 3);
  // Home pages ask every site for its names; a machine has none.
  if (site?.kind === 'machine' && code === '311') return NO_SUCH_MACHINE;
  const handler = handlerFor(site, channel, code);
  if (!handler) throw new UnreadableMessage(`nobody answers ${code} here`);
  // Checked after the lookup, so that an unknown code is reported as such, and before the handler
  // runs, so that a rejected message changes nothing.
  checkForm(exchange.message);
  return handler(exchange);
}
