import { Injectable, computed, inject } from '@angular/core';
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

/** All screen commands count as commands for this one object: the app does not know which part each one drives. */
const SCREENS = 'screens';

/** Sends the commands that a device's screens and menus offer, and tells how each went. */
@Injectable()
export class ScreenCommands {
  private readonly page = inject(DevicePage);
  private readonly memory = inject(MemoryUpdateService);
  private readonly session = inject(HouseSession);
  private readonly message = inject(AlertToastPresenter);
  private readonly uis = textsOf(section);

  /** True while a tapped command is on its way to the device. */
  readonly isUnderWay = computed(() => this.page.orderOf(SCREENS).isBusy());

  /** Resolves to true when the device has accepted the command and the page still shows the device. */
  async send(command: string, name: string): Promise<boolean> {
    if (this.session.isVisitor(this.page.device())) {
      void this.message.toast(this.uis.visitor);
      return false;
    }
    const text = command.trim();
    const answer = await this.page.command(
      SCREENS,
      { name: text, send: (device) => this.memory.updateMem(device, text) },
      (_, failure) => {
        const failed = this.uis.failed.replace('%', () => name);
        void this.message.toast(changeFailureText(failure, failed));
      },
    );
    if (!answer) return false;
    void this.message.toast(this.uis.sent.replace('%', () => name));
    return true;
  }
}
