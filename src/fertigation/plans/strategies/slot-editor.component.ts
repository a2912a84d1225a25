/*
 * Builds the translated lines, tabs and share lists of the form for one time slot and leaves their
 * arrangement to the template. The edited slot and the chosen tab are both two-way models: the
 * parent supplies them and hears of their changes, so nothing typed is kept in this component
 * alone.
 */
import { Component, model } from '@angular/core';
import { textsOf } from '@core/i18n/language';
import { TabsComponent } from '@core/ui/tabs.component';
import { irrigationStrategy } from './irrigation-strategy.texts';
import { SlotEdit } from './slot-edit';
import { SlotLineComponent } from './slot-line.component';
import { TARGET_SHARES, ratioShares, slotLines } from './slot-lines';
import { SlotSharesComponent } from './slot-shares.component';

/** When one time slot starts, how much it waters, with which recipe, and what keeps it from watering. */
@Component({
  selector: 'app-slot-editor',
  imports: [TabsComponent, SlotLineComponent, SlotSharesComponent],
  templateUrl: './slot-editor.component.html',
  styles: `
    :host {
      display: grid;
      gap: var(--app-space-s);
    }
    .section {
      padding-block: var(--app-space-s);
      border-top: 1px solid var(--app-line);
    }
  `,
})
export class SlotEditorComponent {
  readonly edit = model.required<SlotEdit>();
  /** Stays from one slot to the next. */
  readonly tab = model.required<'irrigation' | 'limit'>();

  /**
   * Must stay above tabs, lines and ratioShares: field initialisers run from top to bottom, and
   * those three read it.
   */
  protected readonly uis = textsOf(irrigationStrategy);
  protected readonly tabs = [
    { value: 'irrigation', text: this.uis.irrigation },
    { value: 'limit', text: this.uis.limit },
  ] as const;
  protected readonly lines = slotLines(this.uis);
  protected readonly targetShares = TARGET_SHARES;
  protected readonly ratioShares = ratioShares(this.uis.water);
}
