/*
 * Puts the header, a notice, the switch and a footer with the save button around the settings that
 * a page projects into it. The form state stays in the editor that the page hands in as `light`:
 * the switch shows its isOn and reports through change(), and the footer calls its save().
 * ConfigPage is not provided here, so it comes from the page around.
 */
import { Component, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { textsOf } from '@core/i18n/language';
import { TickComponent } from '@core/ui/tick.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { RuleActionsComponent } from '@core/ui/rule-actions.component';
import { ConfigNoticeComponent } from '../config-notice.component';
import { ConfigPage } from '../config-page';
import { feed_light_config } from './feed-light-config.texts';
import { FillLightForm } from './fill-light';
import { FillLightEditor } from './fill-light-editor';

/** What the pages of the three fill lights have in common: the switch above their settings, and saving. */
@Component({
  selector: 'app-fill-light-frame',
  imports: [
    IonContent,
    IonFooter,
    ConfigNoticeComponent,
    TickComponent,
    PageHeaderComponent,
    RuleActionsComponent,
  ],
  template: `
    <app-page-header [heading]="heading()" (back)="page.back('feed-light-config')" />
    <ion-content>
      <div class="page">
        <app-config-notice />
        <section class="card">
          <app-tick
            name="enable"
            [on]="light().form().isOn"
            (ticked)="light().change({ isOn: $event })"
            [label]="switchText()"
          />
        </section>
        <ng-content />
      </div>
    </ion-content>
    <ion-footer><app-rule-actions [actions]="actions" /></ion-footer>
  `,
  styleUrl: '../../core/ui/cards.scss',
  styles: `
    /* Header, content and footer are laid out by the page around them. */
    :host {
      display: contents;
    }
  `,
})
export class FillLightFrameComponent {
  readonly heading = input.required<string>();
  readonly switchText = input.required<string>();
  /**
   * Picking these public members keeps the editor's private fields, whose types depend on the
   * form, out of the type comparison. So an editor of a form with more fields fits as well.
   */
  readonly light =
    input.required<Pick<FillLightEditor<FillLightForm>, 'form' | 'change' | 'save'>>();

  protected readonly page = inject(ConfigPage);
  protected readonly uis = textsOf(feed_light_config);
  /**
   * The input is read when the button runs: a required input has no value yet while the fields are
   * set up, and reading it then would throw.
   */
  protected readonly actions = [{ text: this.uis.save, run: () => this.light().save() }];
}
