import { NgTemplateOutlet } from '@angular/common';
import { Component, TemplateRef, contentChild, input, output } from '@angular/core';
import { isStrayTap } from './stray-tap';

/** A line of the list. */
export interface RuleRow {
  /** Number of the entry in the configuration. Entries that the app does not know have no line. */
  readonly entry: number;
  readonly columns: readonly string[];
}

/** Returns the question with the entry's line below it, so that the user sees which entry is meant. */
export function askedAbout(question: string, rows: readonly RuleRow[], entry?: number): string {
  const columns = rows.find((row) => row.entry === entry)?.columns ?? [];
  return [question, columns.filter(Boolean).join(' ')].filter(Boolean).join('\n');
}

/**
 * The list of rules that a page edits, above the page's form. A tap opens a rule. The content of an
 * `<ng-template>` inside the component stands below the opened line, such as the list of a period's rules.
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
  /** Widths of the grid columns, for columns that hold long texts or no more than a number. */
  readonly widths = input<string>();
  /** Text shown when the list is known to be empty. */
  readonly empty = input('');
  /** The marked line: the one that the buttons of the page change or delete. */
  readonly selected = input<number>();
  readonly opened = output<number>();

  protected readonly below = contentChild(TemplateRef);

  /** The opened form may put other lines and buttons under the finger, where a second tap would hit them. */
  protected tap(event: MouseEvent, { entry, columns }: RuleRow): void {
    if (!isStrayTap(event, columns.join())) this.opened.emit(entry);
  }
}
