import { Injectable, computed, inject } from '@angular/core';
import { commandOrderOf } from '../command-order';
import { Device } from '../device';
import { DevicePage } from '../device-page';
import { TextSection, textsOf } from '../i18n/language';
import { HouseSession } from '../session/house-session';
import { AlertToastPresenter } from '../ui/alert-toast-presenter';
import { changeFailureText } from '../failure';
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
  private readonly page = inject(DevicePage);
  private readonly memory = inject(MemoryUpdateService);
  private readonly session = inject(HouseSession);
  private readonly message = inject(AlertToastPresenter);
  private readonly uis = textsOf(section);

  /** What was tapped is on its way to the device. */
  readonly isUnderWay = computed(() => orderOf(this.page.device()).isBusy());

  /** True when the device accepted the command, and the page still shows it. */
  async send(command: string, name: string): Promise<boolean> {
    if (this.session.isVisitor(this.page.device())) {
      void this.message.toast(this.uis.visitor);
      return false;
    }
    const text = command.trim();
    const answer = await this.page.send(
      (device) => orderOf(device).start(text, () => this.memory.updateMem(device, text)),
      (_, failure) => {
        const failed = this.uis.failed.replace('%', () => name);
        void this.message.toast(changeFailureText(failure, failed));
      },
    );
    if (!answer?.value) return false;
    void this.message.toast(this.uis.sent.replace('%', () => name));
    return true;
  }
}

const orderOf = (device: Device) => commandOrderOf(device, 'screens');
