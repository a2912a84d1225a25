/*
 * Edits a list of rows as a table of text fields, one column for each field. The rows live in a
 * two-way `model`: typing, adding and deleting each put a new array there, which redraws the table
 * and reaches the parent by the same step. Nothing is parsed or checked here, so half-typed text
 * such as "-" reaches the parent as well.
 */
import { Component, input, model } from '@angular/core';
import { TextSection, textsOf } from '../i18n/language';
import { isStrayTap } from './stray-tap';
import { SIGNED_NUMBER } from './keyboard';

/**
 * `field` is both the key into a row and the key by which the template tracks the column, so no
 * two columns may share one.
 */
interface CurveColumn<Field extends string = string> {
  readonly field: Field;
  readonly heading: string;
  /** What screen readers call the cells, where that is not the heading: "温差" gives "温差第2行". */
  readonly cell?: string;
  /** True while the column's cells cannot be edited. */
  readonly locked?: boolean;
}

/**
 * `remove` and `row` stand around the row's number, which counts from 1. For index 2 the label
 * reads "删除第3行" or "Delete row 3", which is why the English `row` is empty.
 */
const texts = {
  add: ['添加一行', 'Add a row'],
  remove: ['删除第', 'Delete row '],
  row: ['行', ''],
} as const satisfies TextSection;

/**
 * A table with the points of a curve, such as an opening for each temperature. The numbers are kept as they
 * were typed.
 */
@Component({
  selector: 'app-curve-table',
  template: `
    <table>
      @if (heading()) {
        <caption>
          {{
            heading()
          }}
        </caption>
      }
      <thead>
        <tr>
          @for (column of columns(); track column.field) {
            <th scope="col">{{ column.heading }}</th>
          }
          @if (!fixed()) {
            <th class="end"></th>
          }
        </tr>
      </thead>
      <tbody>
        @for (row of rows(); track $index; let i = $index) {
          <tr>
            @for (column of columns(); track column.field) {
              <td>
                <input
                  #field
                  [attr.inputmode]="SIGNED_NUMBER"
                  autocomplete="off"
                  [attr.aria-label]="(column.cell ?? column.heading) + '第' + (i + 1) + '行'"
                  [value]="row[column.field]"
                  [disabled]="!!column.locked"
                  (input)="type(i, column.field, field.value)"
                />
              </td>
            }
            @if (!fixed()) {
              <td>
                <button
                  type="button"
                  [attr.aria-label]="uis.remove + (i + 1) + uis.row"
                  (click)="remove($event, i)"
                >
                  ×
                </button>
              </td>
            }
          </tr>
        }
      </tbody>
    </table>
    @if (!fixed()) {
      <button type="button" class="add" (click)="add()">{{ uis.add }}</button>
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      align-content: start;
      gap: var(--app-space-s);
    }
    table {
      width: 100%;
      border-collapse: separate;
      table-layout: fixed;
      border-spacing: var(--app-space-xs);
    }
    caption {
      padding-bottom: var(--app-space-xs);
      font-weight: bold;
      text-align: start;
    }
    th {
      color: var(--app-text-soft);
      font-size: var(--app-font-small);
      font-weight: normal;
      text-align: start;
      vertical-align: bottom;
    }
    .end {
      width: var(--app-touch);
    }
    input {
      width: 100%;
    }
    .add {
      color: var(--app-accent);
    }
    td button {
      width: 100%;
      min-height: var(--app-touch);
      padding: 0;
      color: var(--app-trouble);
      font-size: var(--app-font-large);
    }
  `,
})
export class CurveTableComponent<Row extends Readonly<Record<keyof Row, string>>> {
  /**
   * A template reads only members of its class, so the imported constant is repeated as one.
   */
  protected readonly SIGNED_NUMBER = SIGNED_NUMBER;
  readonly columns = input.required<readonly CurveColumn<keyof Row & string>[]>();
  /**
   * Rows are replaced and never altered in place, since a signal does not notice a change inside
   * the same array.
   */
  readonly rows = model.required<readonly Row[]>();
  readonly heading = input('');
  /** Whether rows can neither be added nor deleted. */
  readonly fixed = input(false);

  protected readonly uis = textsOf(texts);

  /**
   * Runs at each keystroke. The row gets a new object every time, but the template tracks rows by
   * index, so the input element stays and keeps its focus. With openings "5" and "10", typing "12"
   * at index 1 gives "5" and "12", and the first row remains the same object.
   */
  protected type(index: number, field: keyof Row, text: string): void {
    this.rows.update((rows) =>
      rows.map((row, i) => (i === index ? { ...row, [field]: text } : row)),
    );
  }

  protected add(): void {
    // Built from the columns, so it also works when the table has no rows to copy from. The cast
    // promises a whole `Row`: a field of `Row` that has no column would be missing from the new
    // row.
    const empty = Object.fromEntries(this.columns().map(({ field }) => [field, ''])) as Row;
    this.rows.update((rows) => [...rows, empty]);
  }

  /** The next row moves under the finger: a second tap must not delete that one, too. */
  protected remove(event: MouseEvent, index: number): void {
    // The check needs the row that stands at the index now, so it has to come before the update.
    // Once index 1 of a, b, c is deleted, index 1 holds c.
    if (isStrayTap(event, this.rows()[index])) return;
    this.rows.update((rows) => rows.filter((_, i) => i !== index));
  }
}
