/*
 * Answers from the cloud's own world state: one summary of the zones of all controllers asked for,
 * and one handler that only records a value from the message.
 */
import type { CloudHandlers } from '../exchange';
import { summaryPositions } from './zones';

/** What the cloud itself knows of the sites that report to it. */
export const siteMessages: CloudHandlers = {
  '320': ({ message, world }) => {
    const series = message.split('#').slice(1).filter(Boolean);
    const zones = series.flatMap((one) => {
      const site = world.sites.get(one);
      if (site?.kind !== 'controller') return [];
      return site.zones.map((zone) => {
        const { temperature, humidity, light, co2 } = zone.climate;
        // A zone counts as online only while its site is reachable too; the two fields after its
        // number are then 0 and 1, otherwise 1 and 0.
        const online = zone.online && site.reachable;
        const state = [one, zone.number, online ? 0 : 1, online ? 1 : 0, zone.mode];
        const readings = [temperature, humidity, light, co2];
        return [...state, ...readings, ...summaryPositions(zone)].join(',') + '|';
      });
    });
    return `S320#${zones.join('')}`;
  },

  '905': ({ message, world }) => {
    world.cloud.dropped.push(message.split('#')[2] ?? '');
    return 'ok';
  },
};
