import { Component, computed, inject, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { GOODS_PICTURE_UPLOAD_URL, GOODS_THUMBNAIL_FOLDER_URL } from '@settings';
import { Refusal, changeFailureText, failureText } from '@core/failure';
import { CLOUD, Peer } from '@core/device';
import { textsOf } from '@core/i18n/language';
import { toScaled } from '@core/numbers';
import { Latest } from '@core/polling';
import { HouseSession } from '@core/session/house-session';
import { lastDevice } from '@core/session/last-device';
import { runChange } from '@core/transport/changes';
import { TransportService } from '@core/transport/transport.service';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { ChoiceComponent } from '@core/ui/choice.component';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { ReadingNoticeComponent } from '@core/ui/reading-notice.component';
import { RuleAction, RuleActionsComponent } from '@core/ui/rule-actions.component';
import { withQuery } from '@core/ui/safe-address';
import {
  CHANGE,
  Code,
  ParameterQueryService,
  ParameterUpdateService,
  StockLine,
  StockOutService,
  StockQueryService,
  StockStoreService,
  TABLE,
} from '../warehouse-messages';
import { warehouse } from '../warehouse.texts';
import { WarehouseTables } from '../warehouse-tables';
import { choicesOf, entryOf, highestCode, isSameLine } from '../goods-tables';
import { inquery } from './inquery.texts';

type Card = 'rename' | 'store' | 'deliver' | 'add';

/** What lies in a store, and all that is done with it. */
@Component({
  selector: 'app-inquery',
  imports: [
    IonContent,
    ChoiceComponent,
    InputFieldComponent,
    PageHeaderComponent,
    ReadingNoticeComponent,
    RuleActionsComponent,
  ],
  providers: [
    TransportService,
    ParameterQueryService,
    ParameterUpdateService,
    StockOutService,
    StockQueryService,
    StockStoreService,
    WarehouseTables,
  ],
  templateUrl: './inquery.page.html',
  styleUrls: ['../../core/ui/cards.scss', './inquery.page.scss'],
})
export class InqueryPage {
  private readonly nav = inject(NavController);
  private readonly message = inject(AlertToastPresenter);
  private readonly updateParameter = inject(ParameterUpdateService);
  private readonly stock = inject(StockQueryService);
  private readonly stockIn = inject(StockStoreService);
  private readonly stockOut = inject(StockOutService);
  private readonly session = inject(HouseSession);

  protected readonly uis = textsOf(inquery);
  protected readonly common = textsOf(warehouse);
  protected readonly pictures = GOODS_THUMBNAIL_FOLDER_URL;
  protected readonly takesPictures = GOODS_PICTURE_UPLOAD_URL !== '';

  private readonly warehouse = inject(WarehouseTables);
  protected readonly reading = this.warehouse.reading;
  protected readonly tables = this.warehouse.all;
  protected readonly choicesOf = choicesOf;
  /** Codes that the cloud has refused are not tried again. */
  private triedCode = 0;

  protected readonly p_id = signal('1');
  protected readonly rack_name = signal('');
  protected readonly goods_name = signal('');

  /** None before the first query */
  protected readonly lines = signal<readonly StockLine[] | undefined>(undefined);
  private readonly latest = new Latest();
  protected readonly isAsking = signal(false);
  protected readonly goods_array = computed(() =>
    (this.lines() ?? []).map((line) => ({
      line,
      rack_name: entryOf(this.tables().racks, line.rack_id)?.p_desc ?? '',
      goods_name: entryOf(this.tables().goods, line.goods_id)?.p_desc ?? '',
    })),
  );
  private readonly chosen = signal<StockLine | undefined>(undefined);
  protected readonly current = computed(() =>
    this.goods_array().find(({ line }) => line === this.chosen()),
  );

  protected readonly shown = signal<ReadonlySet<Card>>(new Set());
  protected readonly storenum = signal('');
  protected readonly store_reason = signal('');
  protected readonly outnum = signal('');
  protected readonly outreason = signal('');
  protected readonly newname = signal('');
  protected readonly addgoodsname = signal('');
  /** One change at a time: a second tap would move the stock twice. */
  private readonly isBusy = signal(false);
  private visit = new AbortController();

  protected readonly queryActions: readonly RuleAction[] = [
    { text: this.uis.query, run: () => void this.inquiryGoods() },
    { text: this.common.parameters, run: () => void this.nav.navigateForward('/parameter') },
  ];
  protected readonly lineActions = computed<readonly RuleAction[]>(() => [
    { text: this.uis.in, run: () => this.toggle('store') },
    ...(this.goods_array().length > 0
      ? [{ text: this.uis.out, run: () => this.toggle('deliver') }]
      : []),
    { text: this.uis.rename, run: () => this.toggle('rename') },
    { text: this.uis.add, run: () => this.toggle('add') },
    {
      text: this.uis.delete,
      run: () => this.deleteGoods(),
      disabled: this.isBusy(),
      isDanger: true,
    },
  ]);
  protected readonly renameActions = this.confirm(this.uis.confirmRename, () => this.changename());
  protected readonly addActions = this.confirm(
    this.uis.confirmAdd,
    () => this.addGoods(),
    () => this.reading.state() !== 'done',
  );
  protected readonly deliverActions = this.confirm(this.uis.confirmOut, () => this.deliver());
  private readonly confirmStore = this.confirm(this.uis.confirmIn, () => this.store());
  protected readonly storeActions = computed<readonly RuleAction[]>(() => [
    ...this.confirmStore(),
    { text: this.uis.firstIn, run: () => void this.nav.navigateForward('/store') },
  ]);

  /** What the other pages of the warehouse have changed shows on the way back. */
  ionViewWillEnter(): void {
    this.visit = new AbortController();
    this.session.basesession.usercode = localStorage.getItem('user') ?? '';
    void this.inquiryStores();
    if (this.lines()) void this.inquiryGoods();
  }

  ionViewWillLeave(): void {
    this.visit.abort();
  }

  protected inquiryStores(): Promise<void> {
    return this.warehouse.load('stores', 'racks', 'goods', 'reasonsOut', 'reasonsIn');
  }

  protected inquiryGoods(): Promise<void> {
    return this.readStock((why) => void this.message.toast(this.uis.queryFailed + why));
  }

  private async readStock(failed: (why: string) => void = () => undefined): Promise<void> {
    const isCurrent = this.latest.next();
    this.isAsking.set(true);
    try {
      const lines = await this.stock.query(this.p_id(), this.goods_name(), this.rack_name());
      if (isCurrent()) this.show(lines);
    } catch (failure) {
      if (isCurrent()) failed(failureText(failure));
    }
    if (isCurrent()) this.isAsking.set(false);
  }

  /** The chosen line stays chosen if it is still there. */
  private show(lines: readonly StockLine[]): void {
    this.lines.set(lines);
    this.chosen.update((chosen) => chosen && lines.find((line) => isSameLine(line, chosen)));
  }

  protected onSelectGoods(line: StockLine): void {
    this.chosen.set(line);
  }

  protected pictureOf(goods: Code): string {
    return `${this.pictures}${encodeURIComponent(goods)}.jpg`;
  }

  protected changePic(goods: Code): void {
    location.assign(withQuery(GOODS_PICTURE_UPLOAD_URL, { goods_id: String(goods) }));
  }

  private async store(): Promise<void> {
    const line = this.current()?.line;
    const [num, reason] = [toScaled(this.storenum(), 1) ?? '', this.store_reason()];
    const missing =
      (!line && this.uis.noneToStore) ||
      (!num && this.uis.noNumIn) ||
      (!reason && this.common.chooseReasonIn);
    if (!line || missing) return this.say(missing);
    const isDone = await this.move(
      () => this.stockIn.store({ ...placeOf(line), reason, num }),
      this.common.storeDone,
      this.common.storeFailed,
    );
    if (isDone) this.toggle('store', false);
  }

  private async deliver(): Promise<void> {
    const line = this.current()?.line;
    const [num, reason] = [toScaled(this.outnum(), 1) ?? '', this.outreason()];
    const missing =
      (!line && this.uis.noneToDeliver) ||
      (!num && this.uis.noNumOut) ||
      (!reason && this.uis.noReasonOut);
    if (!line || missing) return this.say(missing);
    const isDone = await this.move(
      () => this.stockOut.deliver({ ...placeOf(line), reason, num }),
      this.uis.deliverDone,
      this.uis.deliverFailed,
    );
    if (isDone) this.toggle('deliver', false);
  }

  private async deleteGoods(): Promise<void> {
    const line = this.current()?.line;
    if (!line) return this.say(this.uis.noneToDelete);
    const isDone = await this.move(
      () => this.stockIn.delete(placeOf(line)),
      this.uis.deleteDone,
      this.uis.deleteFailed,
    );
    if (isDone) this.toggle('store', false);
  }

  private async addGoods(): Promise<void> {
    const p_desc = this.addgoodsname();
    const isDone = await this.change(async (cloud) => {
      // Somebody else may have taken the next code since the page was opened.
      this.triedCode = Math.max(this.triedCode, highestCode(await this.warehouse.goods(cloud))) + 1;
      await this.updateParameter.update(
        TABLE.goods,
        { p_value: this.triedCode, p_desc },
        CHANGE.add,
      );
    }, this.common.updateFailed);
    if (!isDone) return;
    void this.message.toast(this.uis.addDone);
    this.addgoodsname.set('');
    this.toggle('add', false);
    await this.inquiryStores();
  }

  private async changename(): Promise<void> {
    const line = this.current()?.line;
    const p_desc = this.newname();
    if (!line) return this.say(this.uis.noneToRename);
    if (!p_desc) return this.say(this.uis.noNewName);
    const visit = this.visit.signal;
    if (!(await this.message.OkCancel(this.uis.ask, this.uis.askRename, visit))) return;
    const isDone = await this.change(async (cloud) => {
      // The remark goes back with the name: somebody may have changed it since the page was opened.
      const present = entryOf(await this.warehouse.goods(cloud), line.goods_id);
      const goods = { p_value: line.goods_id, p_desc, p_remark: present?.p_remark ?? '' };
      await this.updateParameter.update(TABLE.goods, goods, CHANGE.save);
    }, this.common.updateFailed);
    if (!isDone) return;
    void this.message.toast(this.uis.renameDone);
    this.newname.set('');
    this.toggle('rename', false);
    await this.inquiryStores();
  }

  private async move(work: () => Promise<void>, done: string, failed: string): Promise<boolean> {
    const isDone = await this.change(work, failed);
    if (isDone) {
      void this.message.toast(done);
      await this.inquiryGoods();
    }
    return isDone;
  }

  private async change(work: (cloud: Peer) => Promise<void>, failed: string): Promise<boolean> {
    if (this.isBusy()) return false;
    this.isBusy.set(true);
    try {
      await runChange(CLOUD, work);
      return true;
    } catch (failure) {
      void this.message.toast(changeFailureText(failure, failed));
      // After a lost answer nobody knows what the cloud has.
      if (!(failure instanceof Refusal)) {
        void this.inquiryStores();
        if (this.lines()) void this.readStock();
      }
      return false;
    } finally {
      this.isBusy.set(false);
    }
  }

  private say(text: string | false): void {
    void this.message.toast(text);
  }

  private toggle(card: Card, isShown = !this.shown().has(card)): void {
    this.shown.update((shown) => {
      const others = [...shown].filter((one) => one !== card);
      return new Set(isShown ? [...others, card] : others);
    });
  }

  private confirm(text: string, run: () => Promise<void>, isLocked = () => false) {
    return computed<readonly RuleAction[]>(() => [
      { text, run, disabled: this.isBusy() || isLocked() },
    ]);
  }
}

/** Stock moves under the user of the device that was opened last. */
function placeOf({ store_id, rack_id, goods_id }: StockLine) {
  const { usercode } = lastDevice.read();
  return { store: store_id, rack: rack_id, goods: goods_id, usercode };
}
