/*
 * Draws a menu of three cards from one constant table, with a button for each entry that leads to
 * a page below 'feed-light-config/'. The table holds keys of the text set instead of texts, so the
 * template looks each one up in `uis`. ConfigPage does the navigation, forward as well as back.
 */
import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { textsOf } from '@core/i18n/language';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { CONFIG_PAGE, ConfigPage } from '../config-page';
import { feed_light_config } from './feed-light-config.texts';

/** Everything about fill lamps: where the sun rises for the device, and when the lamps help it out. */
@Component({
  selector: 'app-feed-light-config',
  imports: [IonContent, PageHeaderComponent],
  template: `
    <app-page-header [heading]="uis.title" (back)="page.back()" />
    <ion-content>
      <div class="page">
        @for (section of sections; track section.text) {
          <section class="card">
            <h2>{{ uis[section.text] }}</h2>
            <nav>
              @for (entry of section.entries; track entry.path) {
                <button type="button" (click)="page.forward('feed-light-config/' + entry.path)">
                  {{ uis[entry.text] }}
                </button>
              }
            </nav>
          </section>
        }
      </div>
    </ion-content>
  `,
  styleUrl: '../../core/ui/cards.scss',
  styles: `
    nav {
      grid-template-columns: none;
      grid-auto-columns: minmax(0, 1fr);
      grid-auto-flow: column;
    }
  `,
  providers: [CONFIG_PAGE],
})
export class FeedLightConfigPage {
  protected readonly page = inject(ConfigPage);
  protected readonly uis = textsOf(feed_light_config);

  /**
   * `as const` keeps the keys as literal types, so the compiler can check each lookup in `uis`.
   * The template tracks sections by text and entries by path, so these must stay unique within
   * their list. A new path needs a route of the same name in the module.
   */
  protected readonly sections = [
    { text: 'light_location', entries: [{ text: 'light_GPS', path: 'light-setup-gps' }] },
    { text: 'light_period', entries: [{ text: 'light_period', path: 'light-period' }] },
    {
      text: 'Nutritional_supplement_light',
      entries: [
        { text: 'nt_sunrise', path: 'nt-sunrise' },
        { text: 'nt_daily', path: 'nt-daily' },
        { text: 'nt_sunset', path: 'nt-sunset' },
      ],
    },
  ] as const;
}
