/*
 * Runs a service against a transport that sends nothing. Each of the three transport methods notes
 * its message in the shared list `sent` and then takes the answer from `reply`.
 */
import { Injector, Provider, Type } from '@angular/core';
import { Device, Peer, deviceOf } from '../device';
import { RequestOptions, TransportService } from '../transport/transport.service';

/** Zone 1 of a controller that the cloud reaches. */
export const ZONE: Device = deviceOf({
  series: '10000001',
  usercode: 'admin',
  serial: '1',
  name: '一号温室',
  type: '0',
});

interface SentMessage extends RequestOptions {
  message: string;
  peer: Peer;
  channel: 'greenhouse' | 'fertilizer' | 'file';
}

/**
 * Creates a message service for a test. `sent` collects its messages, and `reply` answers them in the device's
 * place.
 */
export function serviceWith<T>(
  service: Type<T>,
  reply: string | ((message: string) => string | Promise<string>),
  providers: Provider[] = [],
): { service: T; sent: SentMessage[] } {
  const sent: SentMessage[] = [];
  const send =
    (channel: SentMessage['channel']) =>
    async (peer: Peer, message: string, options: RequestOptions = {}) => {
      // Noted before `reply` runs, so that a message whose answer fails is found in `sent` too.
      sent.push({ message, peer, channel, ...options });
      return typeof reply === 'string' ? reply : reply(message);
    };
  const transport = {
    request: send('greenhouse'),
    requestFertilizer: send('fertilizer'),
    requestAndCutCaret: send('file'),
  };
  // The service is built without arguments and has to fetch what it needs by `inject`. `providers`
  // come last, so an entry there replaces the transport above.
  const injector = Injector.create({
    providers: [
      { provide: TransportService, useValue: transport },
      { provide: service, useFactory: () => new service() },
      ...providers,
    ],
  });
  return { service: injector.get(service), sent };
}
