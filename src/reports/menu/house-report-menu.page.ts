/*
 * Offers the two reports of one zone and leads back to where the menu was opened. The zone comes
 * from the device page service, and the query of the address decides the way back.
 */
import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { DEVICE_PAGE, DevicePage } from '@core/device-page';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { WayBack } from '@core/way-back';
import { setDesktopLayout } from '../layout';

/** The way into the reports of one zone. */
@Component({
  selector: 'app-house-report-menu',
  imports: [IonContent, PageHeaderComponent],
  providers: [DEVICE_PAGE],
  template: `
    <app-page-header heading="报表" (back)="backToMain()" />
    <ion-content>
      <nav class="page">
        <button type="button" class="wide" (click)="gotoDaily()">日报表数据</button>
        <button type="button" class="wide" (click)="gotoMonth()">月报表数据</button>
      </nav>
    </ion-content>
  `,
  styleUrl: '../../core/ui/cards.scss',
})
export class HouseReportMenuPage {
  private readonly wayBack = inject(WayBack);
  private readonly page = inject(DevicePage);

  protected gotoDaily(): void {
    this.open('daily-report');
  }

  protected gotoMonth(): void {
    this.open('month-report');
  }

  /** To where the menu was opened: a zone, or the list of sites. */
  protected backToMain(): void {
    const query = this.page.query();
    // The opener marks itself in the query. Its `data` is handed back unchanged, or as an empty
    // text when there was none, so that the detail page gets what it was opened with.
    if (query.get('returnDetail') === '1') {
      this.page.back('/house-detail', { data: query.get('data') ?? '' });
      return;
    }
    const { local, address, usercode, name } = this.page.device();
    // Only a local device has its address and user passed on; for others the list of sites opens
    // without parameters.
    const queryParams = local ? { local: '1', address, usercode, name } : {};
    this.wayBack.to('/home-page', queryParams);
  }

  private open(report: string): void {
    // Clears a wide layout that an earlier opener may have left in local storage. It has to happen
    // before the navigation, because the daily report reads it while it is built.
    setDesktopLayout(false);
    this.page.forward(`/house-report-menu/${report}`);
  }
}
