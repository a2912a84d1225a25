/*
 * Lays out a zone report: slots for the choices, the range and further buttons, a status line, and
 * the chart below. The page that uses it hands in the report and the status and does the reading
 * itself when inquired fires. The component adds the title and the background to the report and
 * keeps whether the choices are open. The layout is asked for once, at creation, and decides on
 * the header, the buttons and the theme.
 */
import { Component, computed, inject, input, output, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { LineReport } from '@core/charts/line-report';
import { LineReportComponent } from '@core/charts/line-report.component';
import { DevicePage } from '@core/device-page';
import { TextSection, textsOf } from '@core/i18n/language';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { isDesktopLayout } from './layout';

/**
 * Each entry holds the Chinese text first, then the English one.
 */
const texts = {
  chooseSeries: ['请勾选要显示的数据', 'Tick what the chart shall show'],
} as const satisfies TextSection;

/**
 * What the reports of a zone have in common: above the chart what to draw, which is folded away on a
 * phone, the range and the buttons.
 */
@Component({
  selector: 'app-report-frame',
  imports: [IonButton, IonContent, LineReportComponent, PageHeaderComponent],
  template: `
    @if (!isDesktop) {
      <app-page-header [heading]="heading()" (back)="leave()" />
    }
    <ion-content>
      <div class="report" [class.desktop]="isDesktop">
        @if (isOpen()) {
          <ng-content select="[choices]" />
        }
        <div class="bar">
          <ng-content select="[range]" />
          <div class="actions">
            @if (!isDesktop) {
              <ion-button fill="outline" [attr.aria-expanded]="isOpen()" (click)="inverse()">
                {{ isOpen() ? '收拢' : '展开' }}
              </ion-button>
            }
            <ion-button (click)="inquire()">查询</ion-button>
            @if (isDesktop) {
              <ion-button fill="outline" (click)="nav.back()">返回</ion-button>
            }
            <ng-content select="[more]" />
          </div>
          <p role="status">{{ status() || (lacksLines() ? uis.chooseSeries : '') }}</p>
        </div>
        <app-line-report
          [report]="titled()"
          [label]="titled().title"
          [theme]="isDesktop ? 'dark' : undefined"
        />
      </div>
    </ion-content>
  `,
  styles: ':host { display: contents; }',
  styleUrl: './report.scss',
})
export class ReportFrameComponent<Row> {
  protected readonly nav = inject(NavController);
  private readonly page = inject(DevicePage);

  readonly heading = input.required<string>();
  /**
   * Title and background are left out of the type because titled fills them in.
   */
  readonly report = input.required<Omit<LineReport<Row>, 'title' | 'background'>>();
  /** How far the reading is */
  readonly status = input.required<string>();
  /**
   * Carries no value: the parent already holds the range and the choices that it projects into the
   * frame.
   */
  readonly inquired = output();

  protected readonly uis = textsOf(texts);
  protected readonly isDesktop = isDesktopLayout();
  /**
   * Starts open, so that a phone shows the choices before the first inquiry. On a desktop it stays
   * true, since the button that turns it is not drawn there and inquire leaves it alone.
   */
  protected readonly isOpen = signal(true);
  /** On a phone the tick boxes are folded away by then: an empty chart would look like missing data. */
  protected readonly lacksLines = computed(
    () => this.report().rows.length > 0 && this.report().series.length === 0,
  );
  /**
   * Follows both the device and the report, so either change redraws the chart. The title joins
   * name, serial and 区: a device "A" with serial "01" gives "A01区". It is also the label of the
   * chart.
   */
  protected readonly titled = computed<LineReport<Row>>(() => {
    const { name, serial } = this.page.device();
    const background = this.isDesktop ? '#100c2a' : '#ffffff';
    return { ...this.report(), title: `${name}${serial}区`, background };
  });

  protected inverse(): void {
    this.isOpen.update((isOpen) => !isOpen);
  }

  /**
   * The parent is told first, then a phone folds the choices away to make room for the chart. From
   * then on lacksLines is what tells a user that no series is ticked.
   */
  protected inquire(): void {
    this.inquired.emit();
    if (!this.isDesktop) this.isOpen.set(false);
  }

  /** The dashboard opens a report without the menu. */
  protected leave(): void {
    // Just the text "1" counts as the dashboard; without the parameter, or with another value, the
    // way leads to the report menu.
    if (this.page.query().get('desktop') === '1') this.nav.back();
    else this.page.back('/house-report-menu');
  }
}
