import { Injectable, inject } from '@angular/core';
import { Device } from '../device';
import { TextSection, textsOf } from '../i18n/language';
import { HouseSession } from '../session/house-session';
import { AlertToastPresenter, failureText } from '../ui/alert-toast-presenter';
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

  /** True when the device accepted the command. */
  async send(device: Device, command: string, name: string): Promise<boolean> {
    if (this.session.isVisitor(device)) {
      void this.message.toast(this.uis.visitor);
      return false;
    }
    try {
      await this.memory.updateMem(device, command.trim());
      void this.message.toast(this.uis.sent.replace('%', () => name));
      return true;
    } catch (failure) {
      void this.message.toast(this.uis.failed.replace('%', () => name) + failureText(failure));
      return false;
    }
  }
}
