import { Device, deviceKey } from './device';

const orders = new Map<string, CommandOrder>();

/** That of a zone or machine. It outlives its pages: who comes back finds the command of before still under way. */
export function commandOrderOf(device: Device): CommandOrder {
  const key = `${deviceKey(device)} ${device.serial}`;
  const order = orders.get(key) ?? new CommandOrder();
  orders.set(key, order);
  return order;
}

/** Commands that start and stop the same thing. */
export class CommandOrder {
  private readonly underWay = new Set<Promise<unknown>>();

  /** Goes when those before it have ended: on slow lines the older one might come in last. */
  async start<T>(send: () => Promise<T>, isWanted: () => boolean): Promise<T | undefined> {
    if (this.underWay.size > 0) await Promise.allSettled(this.underWay);
    return isWanted() ? this.follow(send()) : undefined;
  }

  /** Waits for nothing. What was still under way may come in after it: then the device is told again. */
  async stop<T>(send: () => Promise<T>): Promise<T> {
    const before = [...this.underWay];
    const stopped = this.follow(send());
    if (before.length === 0) return stopped;
    await Promise.allSettled([stopped, ...before]);
    return this.follow(send());
  }

  private async follow<T>(sent: Promise<T>): Promise<T> {
    this.underWay.add(sent);
    try {
      return await sent;
    } finally {
      this.underWay.delete(sent);
    }
  }
}
