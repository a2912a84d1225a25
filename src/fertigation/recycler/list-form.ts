import { Signal, computed, inject } from '@angular/core';
import { PropertyFile } from '@core/codec/property-file';
import { DevicePage } from '@core/device-page';
import { MachineFile } from '@core/machine-file';
import { EntryForm } from '@core/open-forms';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';

type Notice = readonly [header: string, text: string];

interface Options<Item> {
  readonly file: MachineFile;
  readonly empty: Item;
  /** Fields that nobody can empty again, see `EntryForm` */
  readonly choices?: readonly (keyof Item)[];
  readonly itemsOf: (file: PropertyFile) => readonly Item[];
  /** Returns why the item cannot be stored at this place, or at the end of the list when no place is given. */
  readonly refusalOf: (item: Item, place?: number) => Notice | undefined;
  readonly put: (file: PropertyFile, item: Item, place?: number) => PropertyFile;
  /** While this returns true, `submit` leaves out what is typed in the form. */
  readonly isLocked?: () => boolean;
  readonly texts: {
    readonly noneToDelete: Notice;
    readonly visitor: Notice;
    readonly failed: string;
    readonly saved: Notice;
  };
}

/**
 * The list in a recycler's file and the form for one of its items. Changes stay in the app until `submit` writes the
 * whole file to the machine. Places are counted from 1.
 */
export class ListForm<Item extends object> {
  private readonly page = inject(DevicePage);
  private readonly message = inject(AlertToastPresenter);

  readonly items = computed(() => this.options.itemsOf(this.options.file.content()));
  private readonly typed: EntryForm<Item>;
  readonly value: Signal<Item>;
  /** The place of the marked item: the form shows this item, and buttons change or delete it. */
  readonly selected: Signal<number | undefined>;

  constructor(private readonly options: Options<Item>) {
    const { empty, choices } = options;
    this.typed = new EntryForm(() => empty, { choices });
    this.value = this.typed.fields;
    this.selected = this.typed.entry;
  }

  change(part: Partial<Item>): void {
    this.typed.change(part);
  }

  select(place: number): void {
    this.typed.open(this.items()[place - 1]!, place);
  }

  /**
   * Puts the item of the form into the list, as a new one when no place is given. Returns false when the item is
   * refused, after showing the reason.
   */
  putAt(place?: number): boolean {
    const item = this.value();
    const refusal = this.options.refusalOf(item, place);
    if (refusal) {
      void this.message.mention(...refusal);
      return false;
    }
    this.options.file.edit((file) => this.options.put(file, item, place));
    this.typed.openSilently(item, place ?? this.items().length);
    return true;
  }

  delete(): void {
    const place = this.selected();
    if (place === undefined) return void this.message.mention(...this.options.texts.noneToDelete);
    this.options.file.edit((file) => file.edit((draft) => draft.removeItem('group.', place)));
    // The form keeps its values but counts as unchanged, so that `submit` does not add the deleted item again.
    this.typed.openSilently(this.value());
  }

  async read(): Promise<boolean> {
    const before = this.items();
    const isRead = await this.options.file.read();
    if (isRead) this.follow(before);
    return isRead;
  }

  async submit(): Promise<void> {
    const { file, isLocked, texts } = this.options;
    if (this.page.refusesVisitor(...texts.visitor)) return;
    if (!isLocked?.() && this.typed.isChanged() && !this.putAt(this.selected())) return;
    const before = this.items();
    const failed = (why: string) => void this.message.mention(texts.failed, why);
    if (!(await file.write({ failed }))) return;
    void this.message.mention(...texts.saved);
    this.follow(before);
  }

  /** Finds the marked item again after others' changes have come into the list. `before` is the list as it was. */
  private follow(before: readonly Item[]): void {
    const place = this.selected();
    if (place === undefined) return;
    const item = JSON.stringify(before[place - 1]);
    const after = this.items().map((one) => JSON.stringify(one));
    if (after[place - 1] === item) return;
    if (after.includes(item)) this.typed.entry.set(after.indexOf(item) + 1);
    else this.typed.open(this.options.empty);
  }
}
