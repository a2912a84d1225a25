/*
 * Draws one labelled tick box for each series and holds the ticked ones as a set of the series
 * objects themselves. The set is a model, so a parent can bind it both ways and draw from it.
 */
import { Component, input, model } from '@angular/core';

/** The tick boxes of a report's series: what is ticked is drawn. */
@Component({
  selector: 'app-series-boxes',
  template: `
    @for (one of series(); track one) {
      <label>
        <input type="checkbox" [checked]="ticked().has(one)" (change)="toggle(one)" />
        {{ one.label }}
      </label>
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: repeat(auto-fill, minmax(8.5em, 1fr));
      gap: 0 var(--app-space-m);
    }
    label {
      display: flex;
      align-items: center;
      gap: var(--app-space-s);
      min-height: var(--app-touch);
      overflow-wrap: anywhere;
    }
  `,
})
export class SeriesBoxesComponent<S extends { readonly label: string }> {
  readonly series = input.required<readonly S[]>();
  readonly ticked = model.required<ReadonlySet<S>>();

  protected toggle(one: S): void {
    // The change goes into a copy: a signal that is set to the same object notifies nobody.
    const ticked = new Set(this.ticked());
    if (!ticked.delete(one)) ticked.add(one);
    this.ticked.set(ticked);
  }
}
