/*
 * Holds the ticked group ids apart from the strategy form, so ticking changes nothing there until
 * store() copies them over; revert() takes them back from the form.
 */
import { Signal, inject } from '@angular/core';
import { DevicePage } from '@core/device-page';
import { EntryForm, OpenForm } from '@core/open-forms';
import { GardenGroup } from '../groups/garden-groups';
import { StrategyEdit } from './strategy-file';

/** The machine's groups, to be ticked for the edited strategy. */
export class GroupPicker implements OpenForm {
  private readonly page = inject(DevicePage);

  readonly isOpen = this.page.perDevice(() => false);
  /** What is ticked, by id. */
  readonly active = this.page.perDevice<ReadonlySet<string>>(() => new Set());

  constructor(
    private readonly strategy: EntryForm<StrategyEdit>,
    readonly groups: Signal<readonly GardenGroup[]>,
  ) {}

  selectGroup({ id }: GardenGroup): void {
    this.active.update((ids) => {
      // A copy, because a signal given the same Set again would not notify its readers. delete()
      // returns true if the id was ticked, so only a missing id is added.
      const others = new Set(ids);
      return others.delete(id) ? others : others.add(id);
    });
  }

  isChanged(): boolean {
    const bound = this.strategy.fields().groupButton;
    // Equal size plus every bound id ticked means the same groups, in whatever order.
    const isSame =
      bound.length === this.active().size && bound.every(({ id }) => this.active().has(id));
    return this.isOpen() && !isSame;
  }

  store(): true {
    this.isOpen.set(false);
    // Ticked ids without a group in the present list are dropped.
    this.strategy.change({ groupButton: this.groups().filter(({ id }) => this.active().has(id)) });
    return true;
  }

  /** Back to what the strategy has. */
  revert(): void {
    this.isOpen.set(false);
    this.active.set(new Set(this.strategy.fields().groupButton.map(({ id }) => id)));
  }
}
