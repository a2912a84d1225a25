/*
 * Combines three sources into valve lists: the keys ticked in the group form, the keys the machine
 * reports, and the keys unticked from an opened group. read() fills the machine's part and clears
 * the unticked part, while selecting and unselecting change only the form and that last list. The
 * computed lists follow by themselves. Before a save, conflictOf() turns the same state into a
 * check to be run on a garden file.
 */
import { Signal, computed, inject } from '@angular/core';
import { PropertyFile } from '@core/codec/property-file';
import { DevicePage } from '@core/device-page';
import { textsOf } from '@core/i18n/language';
import { EntryForm } from '@core/open-forms';
import { HouseSession } from '@core/session/house-session';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { GroupSwitchQueryService } from '../../manual/manual-messages';
import { ValveNameConfigService, valveName } from '../../valve-names';
import { GroupEdit, NamedValve, heldElsewhere, isShared, offeredValves } from './garden-groups';
import { groupManagement } from './group-management.texts';

/** The valves of the machine: those of the group in the form, and those that can still join it. */
export class GroupValves {
  private readonly page = inject(DevicePage);
  private readonly session = inject(HouseSession);
  private readonly message = inject(AlertToastPresenter);
  private readonly query = inject(GroupSwitchQueryService);
  private readonly names = inject(ValveNameConfigService);
  private readonly uis = textsOf(groupManagement);

  /** By board and index, "1_3". */
  private readonly all = this.page.perDevice<readonly string[]>(() => []);
  /** Those that were taken out of their groups since the last reading. */
  private readonly takenOut = this.page.perDevice<readonly string[]>(() => []);

  readonly included = computed(() =>
    this.group.fields().allIncludeValves.map((key) => this.named(key)),
  );
  /**
   * The Set lists a key once even when the machine reports it and it was also taken out, or was
   * taken out twice.
   */
  readonly offered = computed(() =>
    offeredValves(
      [...new Set([...this.all(), ...this.takenOut()])].map((key) => this.named(key)),
      this.takenOut(),
      this.garden(),
      this.group.fields(),
    ),
  );

  constructor(
    private readonly group: EntryForm<GroupEdit>,
    private readonly garden: Signal<PropertyFile>,
  ) {}

  selectSwitcher({ key }: NamedValve): void {
    this.group.change({ allIncludeValves: [...this.group.fields().allIncludeValves, key] });
  }

  unselectSwitcher({ key }: NamedValve): void {
    const { allIncludeValves } = this.group.fields();
    this.group.change({ allIncludeValves: allIncludeValves.filter((one) => one !== key) });
    // Only a key found in before() is remembered. With 1_3 in the group before, unticking it puts
    // 1_3 in takenOut; ticking 2_1 and unticking it again leaves takenOut as it was.
    if (this.wasIncluded(key)) this.takenOut.update((keys) => [...keys, key]);
  }

  /** Tells why a group cannot be saved: one of its valves was free when it joined, and is no more. */
  conflictOf(name: string): (garden: PropertyFile) => string | undefined {
    // The joined keys are fixed when conflictOf() is called, not when the returned check runs.
    // Shared valves, valves the group had before and valves in takenOut are exempt.
    const joined = this.included()
      .filter((valve) => !isShared(valve.name) && !this.wasIncluded(valve.key))
      .map(({ key }) => key)
      .filter((key) => !this.takenOut().includes(key));
    return (garden) => {
      const held = heldElsewhere(garden, name, joined);
      return (
        held &&
        this.uis.isTaken
          .replace('%valve', () => this.named(held.valve).name)
          .replace('%group', () => held.group)
      );
    };
  }

  async read(): Promise<void> {
    this.takenOut.set([]);
    await Promise.all([this.readValves(), this.readNames()]);
  }

  private async readValves(): Promise<void> {
    const read = await this.page.send(
      (machine) => this.query.send(machine),
      (why) => void this.message.toast(this.uis.valvesFailed + why),
    );
    // A reading that yields nothing leaves the earlier keys in place.
    if (read) this.all.set(read.value.valves.map(({ board, index }) => `${board}_${index}`));
  }

  private async readNames(): Promise<void> {
    await this.page.send(
      (machine) => this.names.load(machine),
      () => void this.message.toast(this.uis.namesFailed),
    );
  }

  private wasIncluded(key: string): boolean {
    return this.group.before().allIncludeValves.includes(key);
  }

  private named(key: string): NamedValve {
    return { key, name: valveName(key, this.session.getValvesName(this.page.device())[key]) };
  }
}
