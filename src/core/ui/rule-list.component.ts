import { NgTemplateOutlet } from '@angular/common';
import { Component, TemplateRef, contentChild, input, output } from '@angular/core';
import { isStrayTap } from './stray-tap';

/** A line of the list. */
export interface RuleRow {
  /** Number of the entry in the configuration. Entries that the app does not know have no line. */
  readonly entry: number;
  readonly columns: readonly string[];
}

/** A question about an entry names it as its line does. */
export function askedAbout(question: string, rows: readonly RuleRow[], entry?: number): string {
  const columns = rows.find((row) => row.entry === entry)?.columns ?? [];
  return [question, columns.filter(Boolean).join(' ')].filter(Boolean).join('\n');
}

/**
 * The rules that a page edits, above its form. A tap opens one. An `<ng-template>` inside stands below the
 * opened line, such as the list of a period's rules.
 */
@Component({
  selector: 'app-rule-list',
  imports: [NgTemplateOutlet],
  host: { '[class.texts]': '!!widths()' },
  template: `
    @if (headings().length > 0) {
      <div class="line headings" [style.grid-template-columns]="widths()">
        @for (heading of headings(); track $index) {
          <span>{{ heading }}</span>
        }
      </div>
    }
    <div class="rows">
      @for (row of rows(); track row.entry) {
        <button
          type="button"
          class="line"
          [style.grid-template-columns]="widths()"
          [attr.aria-pressed]="row.entry === selected()"
          (click)="tap($event, row)"
        >
          @for (text of row.columns; track $index) {
            <span>{{ text }}</span>
          }
        </button>
        @if (row.entry === selected() && below(); as nested) {
          <div class="nested"><ng-container [ngTemplateOutlet]="nested" /></div>
        }
      } @empty {
        @if (empty()) {
          <p class="empty">{{ empty() }}</p>
        }
      }
    </div>
  `,
  styleUrl: './rule-list.component.scss',
})
export class RuleListComponent {
  readonly headings = input<readonly string[]>([]);
  readonly rows = input.required<readonly RuleRow[]>();
  /** Grid columns, where they hold long texts or no more than a number. */
  readonly widths = input<string>();
  /** Stands there when it is known that there are none. */
  readonly empty = input('');
  /** The marked line: the one that the buttons of the page change or delete. */
  readonly selected = input<number>();
  readonly opened = output<number>();

  protected readonly below = contentChild(TemplateRef);

  /** What opens may put other lines and buttons under the finger. */
  protected tap(event: MouseEvent, { entry, columns }: RuleRow): void {
    if (!isStrayTap(event, columns.join())) this.opened.emit(entry);
  }
}
