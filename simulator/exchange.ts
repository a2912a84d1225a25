/*
 * Types for message handlers kept in records by string key: a site's handler gets the site and the
 * exchange, a cloud handler only the exchange, and both return the reply text synchronously.
 */
import type { Controller } from './state/controller';
import type { Machine } from './state/machine';
import type { World } from './state/world';

export type Channel = 'greenhouse' | 'fertilizer';

export interface Exchange {
  readonly world: World;
  readonly message: string;
  readonly now: Date;
}

export type Handler<Site> = (site: Site, exchange: Exchange) => string;
export type Handlers<Site> = Readonly<Record<string, Handler<Site>>>;
export type CloudHandlers = Readonly<Record<string, (exchange: Exchange) => string>>;
export type Site = Controller | Machine;
