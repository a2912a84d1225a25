import { Injectable, inject, signal } from '@angular/core';
import { Device } from '../device';
import { TextSection, textsOf } from '../i18n/language';
import { Latest } from '../polling';
import { HouseSession } from '../session/house-session';
import { AlertToastPresenter, changeFailureText } from '../ui/alert-toast-presenter';
import { MemoryUpdateService } from './machine-files';

/** A "%" stands for the command's name. */
const section = {
  sent: ['指令[%]发送成功', 'Command [%] sent'],
  failed: ['指令[%]发送失败\n', 'Command [%] failed\n'],
  visitor: ['游客没有权限操作', 'Visitors may not operate devices'],
} as const satisfies TextSection;

/** Sends the commands that a device's screens and menus offer, and tells how each went. */
@Injectable()
export class ScreenCommands {
  private readonly memory = inject(MemoryUpdateService);
  private readonly session = inject(HouseSession);
  private readonly message = inject(AlertToastPresenter);
  private readonly uis = textsOf(section);
  private readonly latest = new Latest();

  /** The device is being asked for what was tapped last: until it answers, no other tap counts. */
  readonly isUnderWay = signal(false);

  /** The user has gone elsewhere. */
  cancel(): void {
    this.latest.cancel();
    this.isUnderWay.set(false);
  }

  /** True when the device accepted the command. Once the user has gone, nothing of it is said elsewhere. */
  async send(device: Device, command: string, name: string): Promise<boolean> {
    if (this.session.isVisitor(device)) {
      void this.message.toast(this.uis.visitor);
      return false;
    }
    let accepted = false;
    const outcome = await this.alone(async () => {
      try {
        await this.memory.updateMem(device, command.trim());
        accepted = true;
        return this.uis.sent.replace('%', () => name);
      } catch (failure) {
        return changeFailureText(
          failure,
          this.uis.failed.replace('%', () => name),
        );
      }
    });
    if (outcome) void this.message.toast(outcome.value);
    return accepted;
  }

  /** Asks the device for one thing at a time. Gives nothing for a tap too many, and once the user has gone. */
  async alone<T>(ask: () => Promise<T>): Promise<{ value: T } | undefined> {
    if (this.isUnderWay()) return undefined;
    const isCurrent = this.latest.next();
    this.isUnderWay.set(true);
    try {
      const value = await ask();
      return isCurrent() ? { value } : undefined;
    } finally {
      if (isCurrent()) this.isUnderWay.set(false);
    }
  }
}
