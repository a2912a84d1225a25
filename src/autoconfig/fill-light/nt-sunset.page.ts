import { Component, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { textsOf } from '@core/i18n/language';
import { fromScaled } from '@core/numbers';
import { LightSumQueryService } from '@core/services/configuration-commands';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { ChoiceComponent } from '@core/ui/choice.component';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { TimeFieldComponent } from '@core/ui/time-field.component';
import { CONFIG_PAGE, ConfigPage } from '../config-page';
import { feed_light_config } from './feed-light-config.texts';
import { FillLightEditor } from './fill-light-editor';
import { FillLightFrameComponent } from './fill-light-frame.component';
import { LightCalculatorComponent } from './light-calculator.component';
import { sunset } from './sunset';

/** When the lamps make up in the evening for a day that was too dark. */
@Component({
  selector: 'app-nt-sunset',
  imports: [
    IonButton,
    ChoiceComponent,
    FillLightFrameComponent,
    InputFieldComponent,
    LightCalculatorComponent,
    TimeFieldComponent,
  ],
  templateUrl: './nt-sunset.page.html',
  styleUrls: ['../../core/ui/cards.scss', './results.scss'],
  providers: [CONFIG_PAGE, LightSumQueryService],
})
export class NtSunsetPage {
  private readonly page = inject(ConfigPage);
  private readonly message = inject(AlertToastPresenter);
  private readonly sunsetFindValue = inject(LightSumQueryService);

  protected readonly uis = textsOf(feed_light_config);
  protected readonly light = new FillLightEditor(sunset);
  protected readonly isShow = signal(false);
  protected readonly isShowSum = signal(false);
  protected readonly lightSum = this.page.perDevice(() => '');

  protected readonly starts = [
    { value: '0', text: this.uis.cbx_by_sunset },
    { value: '1', text: this.uis.cbx_by_time },
  ] as const;
  protected readonly restrictions = [
    { value: '0', text: this.uis.not_light_restrain },
    { value: '1', text: this.uis.light_restrain },
  ] as const;

  protected async onCheck(): Promise<void> {
    this.isShowSum.set(true);
    const read = await this.page.send(
      (device) => this.sunsetFindValue.select_umol(device),
      (why) => void this.message.toast(`后台修改失败\n${why}`),
    );
    if (read) this.lightSum.set(`今日光总量为${fromScaled(read.value || '0', 1000)}毫摩尔`);
  }
}
