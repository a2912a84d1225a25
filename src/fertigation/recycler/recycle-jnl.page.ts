import { Component, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { dateText } from '@core/dates';
import { DEVICE_PAGE, DevicePage } from '@core/device-page';
import { TextSection, textsOf } from '@core/i18n/language';
import { Latest } from '@core/polling';
import { MachineFileQueryService } from '@core/services/machine-files';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { TimeFieldComponent } from '@core/ui/time-field.component';

const recycleJournal = {
  title: ['培肥日志查询', 'Fertilizer log query'],
  date: ['日期', 'date'],
  today: ['今日', 'today'],
  next_day: ['后一日', 'next day'],
  previs_day: ['前一日', 'previs day'],
  query: ['查询', 'query'],
  back: ['返回', 'back'],
  failed: ['查询失败', 'Query failed'],
  empty: ['没有查到数据', 'No entries'],
} as const satisfies TextSection;

/** What a machine's recycler wrote down on one day. */
@Component({
  selector: 'app-recycle-jnl',
  imports: [IonButton, IonContent, PageHeaderComponent, TimeFieldComponent],
  providers: [DEVICE_PAGE, MachineFileQueryService],
  template: `
    <app-page-header [heading]="uis.title" (back)="page.back('/fertilizer')" />
    <ion-content>
      <div class="page">
        <section class="card">
          <app-time-field
            format="yyyy-MM-dd"
            [label]="uis.date"
            [value]="day()"
            (valueChange)="choose($event)"
          />
          <div class="actions">
            <ion-button fill="outline" (click)="choose(today())">{{ uis.today }}</ion-button>
            <ion-button fill="outline" (click)="move(1)">{{ uis.next_day }}</ion-button>
            <ion-button fill="outline" (click)="move(-1)">{{ uis.previs_day }}</ion-button>
          </div>
          <div class="actions">
            <ion-button (click)="query()">{{ uis.query }}</ion-button>
            <ion-button fill="outline" (click)="page.back('/fertilizer')">{{
              uis.back
            }}</ion-button>
          </div>
        </section>
        <section class="card journal" role="log" tabindex="0">
          @for (line of log(); track $index) {
            <p>{{ line }}</p>
          }
        </section>
        @if (log()?.length === 0) {
          <p>{{ uis.empty }}</p>
        }
      </div>
    </ion-content>
  `,
  styleUrl: '../../core/ui/cards.scss',
  styles: `
    .actions {
      display: grid;
      grid-auto-columns: minmax(0, 1fr);
      grid-auto-flow: column;
      gap: var(--app-space-s);
    }
    .journal {
      align-content: start;
      gap: var(--app-space-xs);
      white-space: pre-wrap;
      overflow-wrap: anywhere;
    }
    .journal:empty {
      padding: 0;
    }
  `,
})
export class RecycleJnlPage {
  protected readonly page = inject(DevicePage);
  private readonly files = inject(MachineFileQueryService);
  private readonly message = inject(AlertToastPresenter);

  protected readonly uis = textsOf(recycleJournal);
  protected readonly day = signal(this.today());
  protected readonly log = this.page.perDevice<readonly string[] | undefined>(() => undefined);
  private readonly latest = new Latest();

  protected today(): string {
    return dateText(new Date());
  }

  /** Clears the journal when the day changes, so that it never stands below the wrong date. */
  protected choose(day: string): void {
    this.latest.cancel();
    if (day !== this.day()) this.log.set(undefined);
    this.day.set(day);
  }

  protected move(days: 1 | -1): void {
    const [year, month, day] = this.day().split('-').map(Number);
    this.choose(dateText(new Date(year!, month! - 1, day! + days)));
  }

  protected async query(): Promise<void> {
    const isCurrent = this.latest.next();
    const path = `data/jnl/0.${this.day().replaceAll('-', '')}.dat`;
    const answer = await this.page.send(
      (machine) => this.files.queryTxt(machine, path),
      (why) => isCurrent() && void this.message.toast(`${this.uis.failed}\n${why}`),
    );
    if (!answer || !isCurrent()) return;
    this.log.set(answer.value);
    if (answer.value.length === 0) void this.message.toast(this.uis.empty);
  }
}
