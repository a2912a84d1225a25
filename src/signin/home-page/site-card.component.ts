/*
 * Draws one card from the item its parent hands in and fetches nothing itself. The inputs set the
 * host's classes, and the labelled readings are worked out anew only when the item is another
 * object.
 */
import { Component, computed, input } from '@angular/core';
import { common } from '@core/i18n/common';
import { textsOf } from '@core/i18n/language';
import { isGreenhouse } from '@core/session/site-list';
import { FAULT, SiteStatusItem } from './site-cards';
import { ViewMode } from './view-mode';

/** A zone or a machine at a glance. */
@Component({
  selector: 'app-site-card',
  templateUrl: './site-card.component.html',
  styleUrl: './site-card.component.scss',
  host: {
    '[class]': 'mode()',
    '[class.large]': 'large()',
    '[class.fertilizer]': '!isGreenhouse()',
    '[class.trouble]': '!item().online || item().old',
  },
})
export class SiteCardComponent {
  readonly item = input.required<SiteStatusItem>();
  readonly mode = input.required<ViewMode>();
  readonly large = input(false);

  protected readonly uis = textsOf(common);
  protected readonly isGreenhouse = computed(() => isGreenhouse(this.item().uitype));
  /**
   * The fault flag rests on the text being exactly FAULT, so "--" for a missing value is not
   * marked. From zoneCard, CO2 is never marked, because a sensor fault there has already become
   * "0".
   */
  protected readonly readings = computed(() => {
    const { temperature, humi, light, co2 } = this.item();
    return [
      { label: '温度', value: temperature, unit: '℃' },
      { label: '湿度', value: humi, unit: '%' },
      { label: '光照', value: light, unit: 'lux' },
      { label: 'CO2', value: co2, unit: 'ppm' },
    ].map((reading) => ({ ...reading, fault: reading.value === FAULT }));
  });
}
