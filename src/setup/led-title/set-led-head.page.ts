/*
 * Sends a typed title to a zone's LED display in one of three modes, each with its own button. A
 * press runs `save`, which hands the page a named command; the LED service sends it and throws
 * unless the reply reports success. The name of a command ties it to its button, which shows by it
 * that it is busy.
 */
import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { DEVICE_PAGE, DevicePage } from '@core/device-page';
import { TextSection, textsOf } from '@core/i18n/language';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { Refusal, changeFailureText } from '@core/failure';
import { CommandButtonComponent } from '@core/ui/command-button.component';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { setup } from '../setup.texts';
import { LedTitleMode, LedTitleService } from './led-title.service';

const ledTitle = {
  title: ['设置LED标题', 'LED title'],
  label: ['标题', 'Title'],
  placeholder: ['请输入标题', 'Enter a title'],
  restore: ['恢复默认', 'Restore the default'],
  saveAsDefault: ['保存为默认', 'Save as the default'],
  done: ['修改成功', 'The title is changed'],
  refused: ['修改错误:', 'The title was refused: '],
  failed: ['修改异常:', 'The title could not be changed: '],
} as const satisfies TextSection;

/** Sets what stands on the LED display of one zone. Controllers don't tell their present title. */
@Component({
  selector: 'app-set-led-head',
  imports: [
    IonButton,
    IonContent,
    CommandButtonComponent,
    InputFieldComponent,
    PageHeaderComponent,
  ],
  providers: [DEVICE_PAGE, LedTitleService],
  template: `
    <app-page-header [heading]="uis.title" (back)="page.back()" />
    <ion-content>
      <div class="page">
        <section class="card">
          <app-input-field
            mode="text"
            [label]="uis.label"
            [placeholder]="uis.placeholder"
            [value]="title()"
            (typed)="title.set($event)"
          />
        </section>
        @for (action of actions; track action.mode) {
          <app-command-button
            [label]="action.text"
            [outlined]="action.mode !== '0'"
            [busy]="page.orderOf(object).isUnderWay(nameOf(action.mode))"
            (pressed)="save(action.mode)"
          />
        }
        <ion-button expand="block" fill="clear" (click)="page.back()">{{ common.back }}</ion-button>
      </div>
    </ion-content>
  `,
  styleUrl: '../../core/ui/cards.scss',
})
export class SetLedHeadPage {
  protected readonly page = inject(DevicePage);
  private readonly message = inject(AlertToastPresenter);
  private readonly display = inject(LedTitleService);

  protected readonly uis = textsOf(ledTitle);
  protected readonly common = textsOf(setup);
  /**
   * The template draws the buttons in this order and fills the one with mode "0"; the others are
   * outlined.
   */
  protected readonly actions: readonly { mode: LedTitleMode; text: string }[] = [
    { mode: '0', text: this.common.save },
    { mode: '1', text: this.uis.restore },
    { mode: '2', text: this.uis.saveAsDefault },
  ];
  protected readonly title = this.page.perDevice(() => '');
  /**
   * The template looks up running orders under this key and `save` files them under it; with two
   * different keys a button would miss its own order.
   */
  protected readonly object = 'LED title';

  /**
   * Mode "2" with the title Farm gives "2 Farm", so orders differ by their text as well as by
   * their mode.
   */
  protected nameOf(mode: LedTitleMode): string {
    return `${mode} ${this.title()}`;
  }

  protected async save(mode: LedTitleMode): Promise<void> {
    if (this.page.refusesVisitor(this.common.visitor)) return;
    // Held now, so that the title sent is the one in the command's name even if typing goes on.
    const title = this.title();
    // Mode "1" passes on whatever stands in the field, too.
    const done = await this.page.command(
      this.object,
      { name: this.nameOf(mode), send: (zone) => this.display.request(zone, mode, title) },
      (_, failure) => {
        // A reply such as "S^01" arrives as a `Refusal` with the code "01" and is worded as
        // refused; a failure of another kind is worded as a change that did not work.
        const failed = failure instanceof Refusal ? this.uis.refused : this.uis.failed;
        void this.message.toast(changeFailureText(failure, failed));
      },
    );
    // The field keeps its text, so a title just shown can be made the default next.
    if (done) void this.message.toast(this.uis.done);
  }
}
