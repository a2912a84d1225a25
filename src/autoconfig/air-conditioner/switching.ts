import { inject } from '@angular/core';
import { commandOrderOf } from '@core/command-order';
import { Device } from '@core/device';
import { Latest } from '@core/polling';
import { ConfigPage } from '../config-page';

type Command = 'start' | 'stop';

/** Switches an air conditioner at once. Whoever wants it off does not wait until it has answered to be on. */
export class Switching {
  private readonly page = inject(ConfigPage);
  private readonly commands = new Latest();
  readonly underWay = this.page.perDevice<Command | undefined>(() => undefined);

  /** True when the device has confirmed. A start that was stopped meanwhile has nothing more to say. */
  async tell(
    what: Command,
    send: (device: Device) => Promise<void>,
    failed: (failure: unknown) => void,
  ): Promise<boolean> {
    const isNewest = this.commands.next();
    this.underWay.set(what);
    const told = await this.page.send(
      (device) => {
        const order = commandOrderOf(device, 'x');
        const command = () => send(device);
        return what === 'stop' ? order.stop(command) : order.start('x', command);
      },
      (_, failure) => {
        if (isNewest()) failed(failure);
      },
    );
    if (!isNewest()) return false;
    this.underWay.set(undefined);
    return !!told;
  }
}
