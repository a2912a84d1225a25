import { Injector, Provider, Type } from '@angular/core';
import { RequestOptions, TransportService } from '../transport/transport.service';

export interface SentMessage extends RequestOptions {
  message: string;
  channel: 'greenhouse' | 'fertilizer' | 'file';
}

/** A message service that talks to a device of the test's: it notes what is sent and answers by `reply`. */
export function serviceWith<T>(
  service: Type<T>,
  reply: string | ((message: string) => string | Promise<string>),
  providers: Provider[] = [],
): { service: T; sent: SentMessage[] } {
  const sent: SentMessage[] = [];
  const send =
    (channel: SentMessage['channel']) =>
    async (message: string, options = {}) => {
      sent.push({ message, channel, ...options });
      return typeof reply === 'string' ? reply : reply(message);
    };
  const transport = {
    request: send('greenhouse'),
    requestFertilizer: send('fertilizer'),
    requestAndCutCaret: (message: string, series?: string) => send('file')(message, { series }),
  };
  const injector = Injector.create({
    providers: [
      { provide: TransportService, useValue: transport },
      { provide: service, useFactory: () => new service() },
      ...providers,
    ],
  });
  return { service: injector.get(service), sent };
}
