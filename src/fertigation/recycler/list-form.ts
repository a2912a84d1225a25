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
  /** Why the item cannot stand at this place, or behind the others where none is given */
  readonly refusalOf: (item: Item, place?: number) => Notice | undefined;
  readonly put: (file: PropertyFile, item: Item, place?: number) => PropertyFile;
  /** What is typed then cannot be stored. */
  readonly isLocked?: () => boolean;
  readonly texts: {
    readonly noneToDelete: Notice;
    readonly visitor: Notice;
    readonly failed: string;
    readonly saved: Notice;
  };
}

/**
 * The items of a recycler's file and the form of one of them. They are edited here, and the machine learns of all
 * at once. Places are counted from 1.
 */
export class ListForm<Item extends object> {
  private readonly page = inject(DevicePage);
  private readonly message = inject(AlertToastPresenter);

  readonly items = computed(() => this.options.itemsOf(this.options.file.content()));
  private readonly typed: EntryForm<Item>;
  readonly value: Signal<Item>;
  /** The item that the form shows, and that buttons change or delete: the marked one. */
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

  /** Puts the item into the list, as a new one where no place is given; false, with the reason shown, if refused. */
  putAt(place?: number): boolean {
    const item = this.value();
    const refusal = this.options.refusalOf(item, place);
    if (refusal) {
      void this.message.mention(...refusal);
      return false;
    }
    this.options.file.edit((file) => this.options.put(file, item, place));
    this.typed.fill(item, place ?? this.items().length);
    return true;
  }

  delete(): void {
    const place = this.selected();
    if (place === undefined) return void this.message.mention(...this.options.texts.noneToDelete);
    this.options.file.edit((file) => file.edit((draft) => draft.removeItem('group.', place)));
    // What the form shows stays there, but shall not come back by itself.
    this.typed.fill(this.value());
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

  /** The changes of others may have come in. `before` is the list as it was. */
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
