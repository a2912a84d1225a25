/*
 * Turns one text value into a row of select boxes, one for each part of the format, and back
 * again. The value is the only stored state: its parts, the columns and their options are computed
 * from it. A pick replaces one part, joins all of them and sets the value, from which the columns
 * are computed anew. With a placeholder, an empty value shows a single button instead, which sets
 * the starting value.
 */
import { Component, computed, input, model } from '@angular/core';
import { dateText } from '../dates';
import { TextSection, textsOf } from '../i18n/language';
import { IconComponent } from './icon.component';
import { TimeFormat, TimePart, daysInMonth, joinParts, partsOf, readParts } from './time-parts';

const names = {
  HH: ['时', 'hour'],
  mm: ['分', 'minute'],
  ss: ['秒', 'second'],
  yyyy: ['年', 'year'],
  MM: ['月', 'month'],
  dd: ['日', 'day'],
  clear: ['清空', 'Clear'],
} as const satisfies TextSection;

/**
 * Reaches both ways from the present year: in 2024 the list would run from 2014 to 2034.
 */
const YEARS_AROUND = 10;

/**
 * Picks a time or a date: `<app-time-field label="…" format="HH:mm" [(value)]="start" />`. The value is text in
 * that format, '' while nothing is picked; picking one part fills the others. With a `placeholder` the value
 * can be cleared again.
 */
@Component({
  selector: 'app-time-field',
  imports: [IconComponent],
  template: `
    <span aria-hidden="true">{{ label() }}</span>
    <div role="group" [class.clearable]="placeholder()" [attr.aria-label]="label()">
      @if (placeholder() && !value()) {
        <button
          type="button"
          class="empty"
          [style.min-width.px]="format().length * 26"
          [disabled]="disabled()"
          (click)="value.set(first())"
        >
          {{ placeholder() }}
        </button>
      } @else {
        @for (column of columns(); track column.part; let i = $index; let last = $last) {
          <select
            #field
            [attr.aria-label]="label() + ' ' + uis[column.part]"
            [disabled]="disabled()"
            (change)="pick(i, field.value)"
          >
            @if (column.chosen === '') {
              <option value="" selected disabled>--</option>
            }
            @for (option of column.options; track option) {
              <option [value]="option" [selected]="option === column.chosen">{{ option }}</option>
            }
          </select>
          @if (!last) {
            <i aria-hidden="true">{{ separator() }}</i>
          }
        }
        @if (placeholder()) {
          <button
            type="button"
            [attr.aria-label]="uis.clear"
            [disabled]="disabled()"
            (click)="value.set('')"
          >
            <app-icon name="close" />
          </button>
        }
      }
    </div>
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      justify-content: space-between;
      gap: var(--app-space-xs) var(--app-space-s);
    }
    div {
      display: flex;
      align-items: center;
      gap: var(--app-space-xs);
    }
    /* The fields end at the right edge, also when a long label pushes them onto a line of their own. */
    div:not(.clearable) {
      margin-inline-start: var(--app-time-indent, auto);
    }
    select {
      min-width: 60px;
      font-variant-numeric: tabular-nums;
      text-align: center;
    }
    button {
      min-width: var(--app-touch);
    }
    /* As wide as the fields that a tap puts in its place, so that nothing moves under the finger. */
    .empty {
      padding: 0 var(--app-space-m);
      border: 1px solid var(--app-edge);
      background: var(--app-ground);
      color: var(--app-text-soft);
    }
    i {
      color: var(--app-text-soft);
      font-style: normal;
    }
  `,
})
export class TimeFieldComponent {
  readonly label = input.required<string>();
  readonly format = input<TimeFormat>('HH:mm');
  readonly disabled = input(false);
  readonly value = model('');
  /** Text shown while nothing is picked. A tap on it picks today, or midnight. */
  readonly placeholder = input('');

  protected readonly uis = textsOf(names);
  protected readonly separator = computed(() => (this.format().includes('-') ? '-' : ':'));
  /**
   * Undefined while the value is empty or does not fit the format. The columns then have nothing
   * chosen and show `--`.
   */
  private readonly parts = computed(() => readParts(this.value(), this.format()));
  /**
   * Limits the day column to the chosen month, such as 29 days for 2024-02. With no parts read, it
   * offers 31.
   */
  private readonly daysInMonth = computed(() => daysInMonth(this.parts() ?? [], this.format()));
  /**
   * Columns stand in the order of the format's parts, and `pick` relies on that: the column's
   * index is also the index of the part that it replaces.
   */
  protected readonly columns = computed(() =>
    partsOf(this.format()).map((part, i) => {
      const chosen = this.parts()?.[i] ?? '';
      return { part, chosen, options: optionsOf(part, chosen, this.daysInMonth()) };
    }),
  );

  protected pick(index: number, text: string): void {
    const format = this.format();
    // Copies the parts, because the array belongs to the computed signal and must not be changed
    // in place. With no readable value the other parts come from `first()`: picking hour 08 in an
    // empty `HH:mm` field gives 08:00.
    const parts = [...(this.parts() ?? readParts(this.first(), format) ?? [])];
    parts[index] = text;
    // Joining also corrects the day: with 2024-01-31 chosen, picking month 02 sets 2024-02-29.
    this.value.set(joinParts(parts, format));
  }

  /** The value that picking begins with: today, or midnight. */
  protected first(): string {
    const format = this.format();
    // Cuts midnight to the length of the format: `HH:mm` has five characters and gives 00:00.
    if (!format.includes('-')) return '00:00:00'.slice(0, format.length);
    // Finds where the format lies within a full date, so today's text must have the order
    // `yyyy-MM-dd`. `MM-dd` starts at 5 and takes characters 5 to 9, `yyyy-MM` starts at 0 and
    // takes the first seven.
    const from = 'yyyy-MM-dd'.indexOf(format);
    return dateText(new Date()).slice(from, from + format.length);
  }
}

function optionsOf(part: TimePart, chosen: string, days: number): string[] {
  const year = new Date().getFullYear();
  const [from, to] = {
    HH: [0, 23],
    mm: [0, 59],
    ss: [0, 59],
    yyyy: [year - YEARS_AROUND, year + YEARS_AROUND],
    MM: [1, 12],
    dd: [1, days],
  }[part] as [number, number];
  // Both ends of the range are included. Numbers are padded to the length of the part's name, so 5
  // becomes 05 for `mm`: options are compared with the chosen part as text, and an unpadded 5
  // would not match.
  const options = Array.from({ length: to - from + 1 }, (_, i) =>
    String(from + i).padStart(part.length, '0'),
  );
  // A value that the device has stored is shown even if it could not be picked.
  return chosen === '' || options.includes(chosen) ? options : [chosen, ...options];
}
