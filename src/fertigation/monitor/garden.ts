/*
 * Keeps the irrigation groups of a machine and the state of one opened group fresh through two
 * pollings. The answer for the list fills status, from which the groups and the opened one are
 * derived, and sets the mode. The second polling is started only while a group is open and asks
 * for its id. Stopping keeps the answers for a later start, whereas forgetting drops them, as a
 * change of machine needs.
 */
import { Injectable, computed, inject, signal } from '@angular/core';
import { DevicePage } from '@core/device-page';
import { textsOf } from '@core/i18n/language';
import { Polling } from '@core/polling';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { irrigationGroups } from './fertilizer.texts';
import {
  GardenStatus,
  GardenStatusQueryService,
  GroupStatus,
  GroupStatusQueryService,
  IrrigationGroup,
} from './irrigation-groups';

/**
 * The list is asked for every 2.5 minutes, the opened group ten times as often.
 */
const EVERY_MS = 150_000;
const GROUP_EVERY_MS = 15_000;

/** The irrigation groups of a machine, and how the one stands that the user has opened. */
@Injectable()
export class Garden {
  private readonly page = inject(DevicePage);
  private readonly query = inject(GardenStatusQueryService);
  private readonly groupQuery = inject(GroupStatusQueryService);
  private readonly message = inject(AlertToastPresenter);
  private readonly uis = textsOf(irrigationGroups);

  private readonly status = signal<GardenStatus | undefined>(undefined);
  readonly groups = computed(() => this.status()?.groups ?? []);
  /**
   * polling is declared further down; that works because a computed runs only when it is read.
   */
  readonly isOld = computed(() => !!this.status() && this.polling.isOld());
  /** Whether the machine waters by itself; empty while that is not known. */
  readonly mode = signal('');

  private readonly openId = signal<string | undefined>(undefined);
  /** The opened group with its place in the list, from 1. */
  readonly opened = computed(() => {
    // Looked up by id, so the same group stays open if the list is reordered. An id that is not in
    // the list gives -1 and thereby undefined; the third group is found at 2 and gets index 3.
    const index = this.groups().findIndex(({ id }) => id === this.openId());
    const group = this.groups()[index];
    return group && { ...group, index: index + 1 };
  });
  /** Undefined until the opened group has answered. */
  readonly group = signal<GroupStatus | undefined>(undefined);
  readonly isGroupOld = computed(() => !!this.group() && this.groupPolling.isOld());

  private readonly polling = new Polling({
    everyMs: EVERY_MS,
    ask: (asker) => this.query.send(asker(this.page.device())),
    take: (status) => {
      this.status.set(status);
      this.mode.set(status.isManual ? this.uis.manual : this.uis.auto);
    },
    fail: (_, isNews) => {
      // The mode goes blank at each failure, the toast comes only for news, and the groups stay as
      // last read.
      this.mode.set('');
      if (isNews) void this.message.toast(this.uis.groupsFailed);
    },
  });
  private readonly groupPolling = new Polling({
    everyMs: GROUP_EVERY_MS,
    ask: (asker) => this.groupQuery.send(asker(this.page.device()), this.openId() ?? ''),
    take: (status) => this.group.set(status),
    fail: (_, isNews) => {
      if (isNews && !this.group()) void this.message.toast(this.uis.statusFailed);
    },
  });

  start(): void {
    this.mode.set(this.uis.loading);
    this.polling.start();
    this.readGroup();
  }

  stop(): void {
    this.polling.stop();
    this.groupPolling.stop();
    this.mode.set('');
  }

  forget(): void {
    this.polling.forget();
    this.status.set(undefined);
    this.turnTo(undefined);
  }

  refresh(): void {
    this.polling.refresh();
    if (this.isGroupOpen()) this.groupPolling.refresh();
  }

  /** Also after a command: its effect shall show at once. */
  readGroup(): void {
    if (this.isGroupOpen()) this.groupPolling.start();
  }

  open({ id }: IrrigationGroup): void {
    // Opening the same group again keeps its last answer on show while it is read anew.
    if (id !== this.openId()) this.turnTo(id);
    this.readGroup();
  }

  close(): void {
    this.turnTo(undefined);
  }

  private turnTo(id: string | undefined): void {
    this.groupPolling.forget();
    // Cleared before the id changes, so that one group's values do not appear under another's id.
    this.group.set(undefined);
    this.openId.set(id);
  }

  /** Machines number their groups from 1. */
  private isGroupOpen(): boolean {
    // Without an open group this is Number(undefined), which is NaN, and NaN >= 1 is false; an id
    // that is no number fares the same.
    return Number(this.openId()) >= 1;
  }
}
