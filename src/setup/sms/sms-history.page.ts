import { Component, computed, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { DEVICE_PAGE, DevicePage } from '@core/device-page';
import { TextSection, textsOf } from '@core/i18n/language';
import { Latest } from '@core/polling';
import { MachineFileQueryService } from '@core/services/machine-files';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { ReadingNoticeComponent } from '@core/ui/reading-notice.component';
import { TimeFieldComponent } from '@core/ui/time-field.component';
import { homeOf } from '../device-home';
import { SmsLogEntry, readSmsLog, smsLogPath } from './sms-log';

const smsHistory = {
  title: ['短信历史明细记录', 'SMS log'],
  date: ['日期', 'Date'],
  query: ['查询', 'Query'],
  mobile: ['手机号:', 'Phone: '],
  content: ['短信:', 'Message: '],
  result: ['结果:', 'Result: '],
  time: ['时间:', 'Time: '],
  noDate: ['请选择日期', 'Choose a date'],
  failed: ['查询短信配置错误:', 'The log could not be read: '],
  empty: ['这一天没有短信记录', 'No messages on this day'],
} as const satisfies TextSection;

/** The alarms that a site has sent by text message on one day. */
@Component({
  selector: 'app-sms-history',
  imports: [IonButton, IonContent, PageHeaderComponent, ReadingNoticeComponent, TimeFieldComponent],
  providers: [DEVICE_PAGE, MachineFileQueryService],
  template: `
    <app-page-header [heading]="uis.title" (back)="page.back(home())" />
    <ion-content>
      <div class="page">
        <section class="card">
          <app-time-field
            format="yyyy-MM-dd"
            [label]="uis.date"
            [placeholder]="uis.noDate"
            [(value)]="selectedDate"
          />
          <ion-button (click)="inquirySms()">{{ uis.query }}</ion-button>
          @if (isAsking()) {
            <app-reading-notice reading="under way" />
          }
        </section>
        @if (log(); as log) {
          <h2>{{ log.day }}</h2>
        }
        @for (message of log()?.messages; track $index) {
          <article class="card">
            <h3>{{ uis.mobile }}{{ message.mobile }}</h3>
            <p>{{ uis.content }}{{ message.content }}</p>
            <p>{{ uis.result }}{{ message.result }}</p>
            <p>{{ uis.time }}{{ message.time }}</p>
          </article>
        } @empty {
          @if (log()) {
            <p role="status">{{ uis.empty }}</p>
          }
        }
      </div>
    </ion-content>
  `,
  styleUrl: '../../core/ui/cards.scss',
  styles: `
    article {
      gap: var(--app-space-xs);
      overflow-wrap: anywhere;
    }
    h3 {
      margin: 0;
      font-size: var(--app-font);
    }
  `,
})
export class SmsHistoryPage {
  protected readonly page = inject(DevicePage);
  private readonly files = inject(MachineFileQueryService);
  private readonly toasts = inject(AlertToastPresenter);

  protected readonly uis = textsOf(smsHistory);
  protected readonly home = computed(() => homeOf(this.page.device()));
  protected readonly selectedDate = this.page.perDevice(() => '');
  /** None before the first query. It stays until another one succeeds, whatever date is picked meanwhile. */
  protected readonly log = this.page.perDevice<
    { day: string; messages: readonly SmsLogEntry[] } | undefined
  >(() => undefined);
  private readonly latest = new Latest();
  protected readonly isAsking = signal(false);

  protected async inquirySms(): Promise<void> {
    const day = this.selectedDate();
    if (!day) {
      void this.toasts.toast(this.uis.noDate);
      return;
    }
    const isCurrent = this.latest.next();
    this.isAsking.set(true);
    const answer = await this.page.send(
      (device) => this.files.queryTxt(device, smsLogPath(day)),
      (why) => isCurrent() && void this.toasts.toast(this.uis.failed + why),
    );
    if (!isCurrent()) return;
    this.isAsking.set(false);
    if (answer) this.log.set({ day, messages: readSmsLog(answer.value) });
  }
}
