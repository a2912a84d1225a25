import { Signal, inject } from '@angular/core';
import { DevicePage } from '@core/device-page';
import { EntryForm, OpenForm } from '@core/open-forms';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';

interface Options<Item> {
  readonly empty: Item;
  /** Fields that nobody can empty again, see `EntryForm` */
  readonly choices?: readonly (keyof Item)[];
  readonly items: () => readonly Item[];
  /** Why the item cannot stand at this place, or behind the others where none is given */
  readonly refusalOf: (
    item: Item,
    place?: number,
  ) => readonly [header: string, text: string] | undefined;
  readonly put: (item: Item, place?: number) => void;
}

/** The form in which the items of a recycler's file are typed. Places are counted from 1. */
export class ListForm<Item extends object> implements OpenForm {
  private readonly page = inject(DevicePage);
  private readonly message = inject(AlertToastPresenter);

  private readonly typed: EntryForm<Item>;
  readonly value: Signal<Item>;
  /** The item that is marked in the list */
  readonly selected = this.page.perDevice<number | undefined>(() => undefined);
  /** The item that the form shows: a new one is not marked. */
  private readonly shown = this.page.perDevice<number | undefined>(() => undefined);

  constructor(private readonly options: Options<Item>) {
    this.typed = new EntryForm(() => options.empty, options);
    this.value = this.typed.fields;
  }

  change(part: Partial<Item>): void {
    this.typed.change(part);
  }

  select(place: number): void {
    this.selected.set(place);
    this.typed.leave();
    this.show(place, this.options.items()[place - 1]!);
  }

  isChanged(): boolean {
    return this.typed.isChanged();
  }

  drop(): void {
    this.typed.drop();
  }

  /** For the page's outer button: the item goes where it came from. */
  store(): boolean {
    return this.putAt(this.shown());
  }

  /** Puts the item into the list, as a new one where no place is given; false, with the reason shown, if refused. */
  putAt(place?: number): boolean {
    const item = this.value();
    const refusal = this.options.refusalOf(item, place);
    if (refusal) {
      void this.message.mention(...refusal);
      return false;
    }
    this.options.put(item, place);
    this.show(place ?? this.options.items().length, item);
    return true;
  }

  /** Reads the list anew. No item is marked then, but the form still belongs to the one that it shows. */
  async reread(read: () => Promise<boolean>): Promise<boolean> {
    const before = this.options.items();
    this.selected.set(undefined);
    const isRead = await read();
    if (isRead) this.follow(before);
    return isRead;
  }

  /** Its item was deleted: what the form shows stays there, but shall not come back by itself. */
  release(): void {
    this.selected.set(undefined);
    this.show(undefined, this.value());
  }

  /** After a reading or saving that may have brought in the changes of others. `before` is the list as it was. */
  follow(before: readonly Item[]): void {
    const after = this.options.items().map((item) => JSON.stringify(item));
    const placeOf = (place?: number) => {
      const item = place === undefined ? undefined : JSON.stringify(before[place - 1]);
      if (item === undefined || after[place! - 1] === item) return place;
      return after.indexOf(item) + 1 || undefined;
    };
    this.selected.update(placeOf);
    const place = placeOf(this.shown());
    if (place === undefined && this.shown() !== undefined) {
      this.typed.leave();
      this.show(undefined, this.options.empty);
    } else this.shown.set(place);
  }

  private show(place: number | undefined, item: Item): void {
    this.shown.set(place);
    this.typed.fill(item);
  }
}
