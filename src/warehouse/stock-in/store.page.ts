/*
 * Books parts into stock: the user sets store, reason and quantity, and finds the rack and the
 * goods by name. A search fills `found` for its kind; choosing a row moves it to `chosen` and
 * closes that list, and `submit` reads only `chosen`. If the answer to a submit is lost, the page
 * queries the stock and shows what now lies at that place, so that the user can judge whether the
 * parts have arrived.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { TextSection, textsOf } from '@core/i18n/language';
import { toScaled } from '@core/numbers';
import { lastDevice } from '@core/session/last-device';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { changeFailureText, isAnswerLost } from '@core/failure';
import { ChoiceComponent } from '@core/ui/choice.component';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { ReadingNoticeComponent } from '@core/ui/reading-notice.component';
import { RuleAction, RuleActionsComponent } from '@core/ui/rule-actions.component';
import { RuleListComponent } from '@core/ui/rule-list.component';
import { CLOUD_PAGE, CloudPage } from '@core/visit';
import { choicesOf, isSameLine } from '../goods-tables';
import {
  NameSearchService,
  ParameterEntry,
  ParameterQueryService,
  ParameterUpdateService,
  StockLine,
  StockQueryService,
  StockStoreService,
  TABLE,
} from '../warehouse-messages';
import { WarehouseTables } from '../warehouse-tables';
import { warehouse } from '../warehouse.texts';

const stockIn = {
  title: ['配件入库', 'Parts in'],
  search: ['查找', 'Search'],
  select: ['选择', 'Select'],
  none: ['没有找到', 'None found'],
  num: ['数量', 'Quantity'],
  stock: ['库存查询', 'Stock list'],
  present: ['现有库存：', 'Now in stock: '],
  submit: ['提交', 'Submit'],
  askRack: ['请输入货架名称，搜索加%', 'Enter the name of the rack, % for any text'],
  askGoods: ['请输入货物名称，搜索加%', 'Enter the name of the goods, % for any text'],
  noName: ['名称不合法', 'This is no name'],
  searchFailed: ['查询错误', 'The search failed: '],
  noStore: ['请输入仓库', 'Choose a store'],
  noRack: ['请输入货架', 'Choose a rack'],
  noGoods: ['请输入商品', 'Choose the goods'],
  noNum: ['请输入数量', 'Enter the quantity'],
} as const satisfies TextSection;

/** What is looked for by its name. */
type Kind = 'rack' | 'goods';

/**
 * Both `chosen` and `found` start from this one object; their updates build a new record and leave
 * it unchanged.
 */
const NOTHING: Readonly<Record<Kind, undefined>> = { rack: undefined, goods: undefined };

/** Takes parts into any store and rack, also where none have been yet. */
@Component({
  selector: 'app-store',
  imports: [
    IonButton,
    IonContent,
    ChoiceComponent,
    InputFieldComponent,
    PageHeaderComponent,
    ReadingNoticeComponent,
    RuleActionsComponent,
    RuleListComponent,
  ],
  providers: [
    CLOUD_PAGE,
    NameSearchService,
    ParameterQueryService,
    ParameterUpdateService,
    StockQueryService,
    StockStoreService,
    WarehouseTables,
  ],
  templateUrl: './store.page.html',
  styleUrl: '../../core/ui/cards.scss',
  styles: `
    .search {
      display: grid;
      grid-template-columns: minmax(0, 1fr) auto;
      align-items: end;
      gap: var(--app-space-s);
    }
  `,
})
export class StorePage {
  private readonly page = inject(CloudPage);
  private readonly nav = inject(NavController);
  private readonly message = inject(AlertToastPresenter);
  protected readonly tables = inject(WarehouseTables);
  private readonly names = inject(NameSearchService);
  private readonly stock = inject(StockStoreService);
  private readonly stockQuery = inject(StockQueryService);

  protected readonly uis = textsOf(stockIn);
  protected readonly common = textsOf(warehouse);
  protected readonly kinds: readonly { kind: Kind; label: string; question: string }[] = [
    { kind: 'rack', label: this.common.rack, question: this.uis.askRack },
    { kind: 'goods', label: this.common.goods, question: this.uis.askGoods },
  ];

  protected readonly stores = computed(() => choicesOf(this.tables.all().stores));
  protected readonly reasons = computed(() => choicesOf(this.tables.all().reasonsIn));

  protected readonly store_id = signal('1');
  protected readonly chosen = signal<Readonly<Record<Kind, ParameterEntry | undefined>>>(NOTHING);
  /** What a search has brought, until one of it is chosen */
  protected readonly found =
    signal<Readonly<Record<Kind, readonly ParameterEntry[] | undefined>>>(NOTHING);
  protected readonly goods_num = signal('');
  protected readonly inreason_id = signal('');
  /**
   * Also set while the stock is looked up after a lost answer, which keeps the submit button
   * disabled until that query has ended.
   */
  protected readonly isSearching = signal(false);
  /** What lies there after an answer was lost: the parts may be in it already. */
  protected readonly present = signal('');

  protected readonly actions = computed<readonly RuleAction[]>(() => [
    {
      text: this.uis.submit,
      run: () => this.submit(),
      disabled: this.page.isSaving() || this.isSearching(),
    },
    { text: this.common.parameters, run: () => void this.nav.navigateForward('/parameter') },
    { text: this.uis.stock, run: () => void this.nav.navigateForward('/inquery') },
  ]);

  constructor() {
    this.page.whenOpened(() => void this.inqueryParameters());
  }

  protected inqueryParameters(): Promise<void> {
    return this.tables.load('stores', 'racks', 'goods', 'reasonsIn');
  }

  protected rowsOf(found: readonly ParameterEntry[]) {
    return found.map(({ p_value, p_desc }, entry) => ({
      entry,
      columns: [this.uis.select, String(p_value), p_desc],
    }));
  }

  protected async search(kind: Kind, question: string): Promise<void> {
    // Taken before the prompt opens, since the page may have moved on by the time the user
    // answers. The name is then dropped without a message.
    const isCurrent = this.page.moment();
    const name = await this.page.prompt(question);
    if (!isCurrent()) return;
    if (!name) return this.message.toast(this.uis.noName);
    this.isSearching.set(true);
    const table = kind === 'rack' ? TABLE.racks : TABLE.goods;
    // The name goes out between two `%`, so `pump` becomes `%pump%`. An empty name is stopped
    // above, as it would become a bare `%%`.
    const found = await this.page.send(
      () => this.names.query(table, `%${name}%`),
      (why) => void this.message.toast(this.uis.searchFailed + why),
    );
    // The answer is wrapped in `value`, so an empty list still counts as one and replaces the
    // former rows. Without an answer they stay. The list of the other kind is left alone in both
    // cases.
    if (found) this.found.update((all) => ({ ...all, [kind]: found.value }));
    this.isSearching.set(false);
  }

  protected choose(kind: Kind, place: number): void {
    // The row has to be taken before the list is cleared below; the other way round the choice
    // would end as undefined.
    this.chosen.update((all) => ({ ...all, [kind]: this.found()[kind]?.[place] }));
    this.found.update((all) => ({ ...all, [kind]: undefined }));
  }

  private async submit(): Promise<void> {
    const { rack, goods } = this.chosen();
    const num = toScaled(this.goods_num(), 1);
    const [store, reason] = [this.store_id(), this.inreason_id()];
    // The first gap decides the message: with a store but neither rack nor goods, the user is
    // asked for the rack. A quantity of 0 counts as missing.
    const missing =
      (!store && this.uis.noStore) ||
      (!rack && this.uis.noRack) ||
      (!goods && this.uis.noGoods) ||
      (!num && this.uis.noNum) ||
      (!reason && this.common.chooseReasonIn);
    // The first three checks are part of `missing` already; repeated here, they tell the type
    // checker that the values exist below.
    if (!rack || !goods || !num || missing) return this.message.toast(missing);
    // A stock figure from an earlier lost answer no longer holds once more parts are sent.
    this.present.set('');
    // Fixed before sending, so that the lookup after a lost answer asks for the place the parts
    // were sent to, whatever has been chosen since.
    const parts = { store, rack: rack.p_value, goods: goods.p_value };
    const { usercode } = lastDevice.read();
    const stored = await this.page.submit(
      () => this.stock.store({ ...parts, usercode, reason, num }),
      (_, failure) => {
        void this.message.toast(changeFailureText(failure, this.common.storeFailed));
        // Other failures need no look at the stock: only a lost answer leaves open whether the
        // parts were booked.
        if (!isAnswerLost(failure)) return;
        void this.showPresent({ store_id: store, rack_id: parts.rack, goods_id: parts.goods });
      },
    );
    if (stored) void this.message.toast(this.common.storeDone);
  }

  private async showPresent(place: Omit<StockLine, 'num'>): Promise<void> {
    this.isSearching.set(true);
    const lines = await this.page.send(() => this.stockQuery.query(place.store_id, '', ''));
    this.isSearching.set(false);
    // Without an answer the text stays empty; a 0 would claim that nothing lies there.
    if (!lines) return;
    // The query names only the store, so the line is picked here by store, rack and goods.
    // `isSameLine` does not look at `num`; the 0 just completes the type.
    const line = lines.value.find((one) => isSameLine(one, { ...place, num: 0 }));
    // No line for this place is shown as 0, a line with 12 as 12.
    this.present.set(`${this.uis.present}${line?.num ?? 0}`);
  }
}
