import { Injectable, computed, inject } from '@angular/core';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { failureText } from '@core/failure';
import { ConfigPage } from '../config-page';
import { ConfigStore } from '../store/config-store';
import { memoryOf } from './programme-memory';
import {
  BUILT_IN,
  CurtainSet,
  LISTS,
  ListKind,
  PlanLists,
  ProgrammePlan,
  VENTILATION,
  isPlanList,
  isRecord,
  isSamePlan,
  moveSet,
  nextNumber,
  plansOfKind,
  setsOf,
  withComposed,
  withPlan,
} from './programme-records';

interface ProgrammePolicy {
  /** In place of a list that was never saved */
  readonly firstLists: PlanLists;
  /** Lists are read at each return to the page, not only at first. */
  readonly readsAgain: boolean;
}

const POLICIES: Readonly<Record<ConfigStore['edition'], ProgrammePolicy>> = {
  standard: { firstLists: BUILT_IN, readsAgain: false },
  pro: { firstLists: [[], [], []], readsAgain: true },
};

/** The plans of a time point: which one is chosen of each kind, and the curtains of the ventilation plan. */
@Injectable()
export class ProgrammePlans {
  private readonly store = inject(ConfigStore);
  private readonly page = inject(ConfigPage);
  private readonly message = inject(AlertToastPresenter);
  private readonly memory = memoryOf(this.store);
  private readonly policy = POLICIES[this.store.edition];

  /** The kind that was tapped last. */
  readonly kind = this.page.perDevice<ListKind | undefined>(() => undefined);
  /** What stands open below it. */
  readonly open = this.page.perDevice<'plans' | 'sets' | undefined>(() => undefined);
  /** Curtains are saved before anything else is touched. */
  readonly isCovered = this.page.perDevice(() => false);

  readonly chosen = this.page.perDevice<readonly (ProgrammePlan | undefined)[]>(() => []);
  readonly plan = computed(() => this.chosen()[this.kind() ?? -1]);
  readonly sets = computed(() => setsOf(this.plan()));
  readonly setId = this.page.perDevice<number | undefined>(() => undefined);

  /** The programme's own lists; the controller has none of them. */
  private readonly lists = this.page.perDevice<PlanLists | undefined>(() => undefined);
  private readonly takenOff = this.page.perDevice<readonly ProgrammePlan[]>(() => []);

  /** The controller's plans of that kind, with the curtains that were set up for them here. */
  readonly listed = computed(() => {
    const kind = this.kind();
    if (kind === undefined) return [];
    const known = [this.plan(), ...(this.lists()?.[kind] ?? [])];
    return plansOfKind(this.store, LISTS[kind].kind)
      .filter((plan) => !this.takenOff().some((one) => isSamePlan(plan, one)))
      .map((plan) => ({ ...plan, sets: setsOf(known.find((one) => isSamePlan(plan, one))) }));
  });
  /** The one among them that is marked, and that buttons change or take off. */
  readonly marked = computed(() => this.listed().find((plan) => isSamePlan(plan, this.plan())));

  /** At each arrival on the page: takes in what other pages hand over. False while a curtain has no plan to join. */
  arrive(returnIndex: string | null): boolean {
    try {
      if (!this.lists() || this.policy.readsAgain) this.lists.set(this.readLists());
      this.takePlan(returnIndex);
      return this.takeSet();
    } catch {
      // Without a zone or a user nothing is kept; the page has said so when it opened.
      return true;
    }
  }

  show(kind: ListKind): void {
    const isVentilation = kind === VENTILATION;
    this.kind.set(kind);
    this.takenOff.set([]);
    this.open.set(isVentilation ? 'sets' : 'plans');
    this.isCovered.set(isVentilation);
  }

  choose(plan: ProgrammePlan): void {
    this.setId.set(undefined);
    this.keep(plan);
    // A curtain may have been set up before there was a plan for it.
    if (this.kind() === VENTILATION) this.takeSet();
  }

  showPlans(): void {
    this.open.set('plans');
    this.isCovered.set(false);
  }

  showSets(): void {
    if (!this.marked()) return;
    this.setId.set(undefined);
    this.open.set('sets');
    this.isCovered.set(false);
  }

  /** The configuration keeps the plan: it is listed again at the next tap on its kind. */
  takeOffList(): void {
    const plan = this.marked();
    if (plan) this.takenOff.update((plans) => [...plans, plan]);
  }

  closePlans(): void {
    if (this.open() === 'plans') this.open.set(undefined);
    this.isCovered.set(false);
  }

  save(): void {
    const kind = this.kind();
    if (kind === undefined) return;
    try {
      this.memory.set(LISTS[kind].key, this.lists()?.[kind]);
      this.memory.set('planObj', undefined);
      if (kind === VENTILATION) {
        this.memory.set('plan', undefined);
        this.memory.set('windPlan', undefined);
      }
    } catch (failure) {
      return void this.message.toast(failureText(failure));
    }
    this.closePlans();
  }

  deleteSet(): void {
    this.changeSets(this.sets().filter(({ setId }) => setId !== this.setId()));
  }

  move(by: 1 | -1): void {
    const place = this.sets().findIndex(({ setId }) => setId === this.setId());
    const moved = moveSet(this.sets(), place, by);
    if (moved !== this.sets()) this.changeSets(moved);
  }

  private changeSets(sets: readonly CurtainSet[]): void {
    const plan = this.plan();
    if (plan) this.keep({ ...plan, sets });
  }

  /** The form of a curtain adds to the plan as it is remembered. */
  private keep(plan: ProgrammePlan, kind = this.kind()): void {
    if (kind === undefined) return;
    this.chosen.update((chosen) => LISTS.map((_, i) => (i === kind ? plan : chosen[i])));
    if (kind !== VENTILATION) return;
    this.changeList(kind, (list) => withPlan(list, plan));
    try {
      this.memory.set('plan', plan);
    } catch (failure) {
      void this.message.toast(failureText(failure));
    }
  }

  private readLists(): PlanLists {
    return LISTS.map(({ key }, kind) => {
      const stored = this.memory.get(key);
      return isPlanList(stored) ? stored : (this.policy.firstLists[kind] ?? []);
    });
  }

  private changeList(
    kind: ListKind,
    change: (list: readonly ProgrammePlan[]) => readonly ProgrammePlan[],
  ): void {
    this.lists.update((lists) => lists?.map((list, i) => (i === kind ? change(list) : list)));
  }

  private takePlan(returnIndex: string | null): void {
    const record = this.memory.get('planObj');
    const kind = LISTS.findIndex((_, i) => String(i) === returnIndex) as ListKind;
    const list = this.lists()?.[kind];
    if (!list || !isRecord(record)) return;
    const { list: changed, revised } = withComposed(list, record);
    this.changeList(kind, () => changed);
    if (revised) this.keep(revised, kind);
  }

  /** A set bears its number from when it was taken in: no later arrival adds it again. */
  private takeSet(): boolean {
    const record = this.memory.get('windPlan');
    // Saving forgets it, and the page still shows it.
    const plan = this.memory.get('plan') ?? this.chosen()[VENTILATION];
    if (!isRecord(record) || record['setId'] !== undefined) return true;
    if (!isRecord(plan)) return false;
    const sets = setsOf(plan);
    const set: CurtainSet = { ...record, setId: nextNumber(sets.map(({ setId }) => setId)) };
    this.keep({ ...(plan as unknown as ProgrammePlan), sets: [...sets, set] }, VENTILATION);
    this.memory.set('windPlan', set);
    return true;
  }
}
