/*
 * Lists the stock lines that match a store and two name patterns, and offers cards to move, rename
 * or add goods. The tables that give codes their names come from WarehouseTables and the lines
 * from the stock query; goods_array joins the two for display. Work on the cloud runs through
 * confirmed(), which submits it, closes the card on success and then reads the tables again, and
 * the stock too once it has been queried. Moving, deleting and renaming act on the line in
 * `chosen`, which show() has to renew after each reading, because `current` compares objects by
 * identity.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { GOODS_PICTURE_UPLOAD_URL, GOODS_THUMBNAIL_FOLDER_URL } from '@settings';
import { changeFailureText } from '@core/failure';
import { Peer } from '@core/device';
import { textsOf } from '@core/i18n/language';
import { toScaled } from '@core/numbers';
import { EntryForm } from '@core/open-forms';
import { Reading } from '@core/reading';
import { HouseSession } from '@core/session/house-session';
import { AlertToastPresenter, Questions } from '@core/ui/alert-toast-presenter';
import { ChoiceComponent } from '@core/ui/choice.component';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { ReadingNoticeComponent } from '@core/ui/reading-notice.component';
import { RuleAction, RuleActionsComponent } from '@core/ui/rule-actions.component';
import { withQuery } from '@core/ui/safe-address';
import { CLOUD_PAGE, CloudPage } from '@core/visit';
import {
  CHANGE,
  Code,
  ParameterEntry,
  ParameterQueryService,
  ParameterUpdateService,
  StockLine,
  StockMove,
  StockOutService,
  StockQueryService,
  StockStoreService,
  TABLE,
} from '../warehouse-messages';
import { warehouse } from '../warehouse.texts';
import { EntryChange, WarehouseTables } from '../warehouse-tables';
import { choicesOf, entryOf, highestCode, isSameLine, partsOf } from '../goods-tables';
import { inquery } from './inquery.texts';

type Card = 'rename' | 'store' | 'deliver' | 'add';

/** Cards that are about the chosen line */
const OF_LINE: readonly Card[] = ['rename', 'store', 'deliver'];

/**
 * The fields of a card: `text` is a name or a quantity, `reason` says why goods move, where the card asks for
 * that.
 */
const newEntry = () => new EntryForm(() => ({ text: '', reason: '' }), { choices: ['reason'] });

/** The work of a card. Resolves to false when the user has decided against it. */
type Work = (cloud: Peer, questions: Questions) => Promise<boolean | void>;

/** Shows what lies in a store, with all that can be done with it. */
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
    CLOUD_PAGE,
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
  private readonly page = inject(CloudPage);
  private readonly nav = inject(NavController);
  private readonly message = inject(AlertToastPresenter);
  private readonly stock = inject(StockQueryService);
  private readonly stockIn = inject(StockStoreService);
  private readonly stockOut = inject(StockOutService);
  private readonly session = inject(HouseSession);
  protected readonly warehouse = inject(WarehouseTables);

  protected readonly uis = textsOf(inquery);
  protected readonly common = textsOf(warehouse);
  protected readonly pictures = GOODS_THUMBNAIL_FOLDER_URL;
  protected readonly takesPictures = GOODS_PICTURE_UPLOAD_URL !== '';

  protected readonly tables = this.warehouse.all;
  protected readonly choicesOf = choicesOf;
  /** The highest code that new goods were given here. A code that the cloud has refused is not tried again. */
  private triedCode = 0;

  protected readonly p_id = signal('1');
  protected readonly rack_name = signal('');
  protected readonly goods_name = signal('');

  private readonly reading = new Reading();
  /** Undefined before the first query */
  protected readonly lines = signal<readonly StockLine[] | undefined>(undefined);
  /**
   * Keeps isAsking false until the first query, whatever state the reading starts in.
   */
  private readonly hasAsked = signal(false);
  protected readonly isAsking = computed(
    () => this.hasAsked() && this.reading.state() === 'under way',
  );
  /**
   * Recomputed when either the lines or the tables change, so the two may arrive in any order. A
   * code without an entry gets an empty name and its line is still listed.
   */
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

  protected readonly cards = {
    rename: newEntry(),
    store: newEntry(),
    deliver: newEntry(),
    add: newEntry(),
  } satisfies Record<Card, unknown>;
  /**
   * Replaced by a new Set on each change, never altered in place: a signal tells its readers only
   * when it gets another object.
   */
  protected readonly shown = signal<ReadonlySet<Card>>(new Set());
  /**
   * The texts in `missing` stand in the order line, quantity, reason, because move() takes them
   * apart by position.
   */
  private readonly moves = {
    store: {
      missing: [this.uis.noneToStore, this.uis.noNumIn, this.common.chooseReasonIn],
      send: (move: StockMove) => this.stockIn.store(move),
      done: this.common.storeDone,
      failed: this.common.storeFailed,
    },
    deliver: {
      missing: [this.uis.noneToDeliver, this.uis.noNumOut, this.uis.noReasonOut],
      send: (move: StockMove) => this.stockOut.deliver(move),
      done: this.uis.deliverDone,
      failed: this.uis.deliverFailed,
    },
  };

  protected readonly queryActions: readonly RuleAction[] = [
    { text: this.uis.query, run: () => void this.inquiryGoods() },
    { text: this.common.parameters, run: () => void this.nav.navigateForward('/parameter') },
  ];
  /**
   * Delivering is offered only while at least one line is listed. Taking in stays, as its card
   * also leads to the page for a first storing.
   */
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
      disabled: this.page.isSaving(),
      isDanger: true,
    },
  ]);
  protected readonly cardActions = computed<Record<Card, readonly RuleAction[]>>(() => {
    const { confirmRename, confirmIn, firstIn, confirmOut, confirmAdd } = this.uis;
    const disabled = this.page.isSaving();
    // Adding also waits for the tables to be read, so its button is disabled during a rereading as
    // well, even though the old tables still show.
    const areGoodsKnown = this.warehouse.reading.state() === 'done';
    return {
      rename: [{ text: confirmRename, run: () => this.changename(), disabled }],
      store: [
        { text: confirmIn, run: () => this.move('store'), disabled },
        { text: firstIn, run: () => void this.nav.navigateForward('/store') },
      ],
      deliver: [{ text: confirmOut, run: () => this.move('deliver'), disabled }],
      add: [{ text: confirmAdd, run: () => this.addGoods(), disabled: disabled || !areGoodsKnown }],
    };
  });

  constructor() {
    // The tables and the stock are read on each visit, as other pages of the warehouse may have changed them.
    this.page.whenOpened(() => {
      this.session.basesession.usercode = localStorage.getItem('user') ?? '';
      void this.inquiryStores();
      // On the first visit there are no lines yet, so nothing is queried until the user asks. An
      // empty result is still an array and is read again.
      if (this.lines()) void this.inquiryGoods();
    });
  }

  protected inquiryStores(): Promise<void> {
    // The order here is only the order of the request: these names go out as 702^1^2^3^5^4, and
    // the tables in the reply are told apart by their codes.
    return this.warehouse.load('stores', 'racks', 'goods', 'reasonsOut', 'reasonsIn');
  }

  protected async inquiryGoods(): Promise<void> {
    this.hasAsked.set(true);
    // Goods come before the rack in the message, unlike in the rows. Store 1 with "%bolt%" and
    // "A%" is sent as 709^1^%bolt%^A%^!.
    const ask = () => this.stock.query(this.p_id(), this.goods_name(), this.rack_name());
    await this.reading.read(
      () => this.page.readToEdit(ask),
      (lines) => this.show(lines),
      (why) => void this.message.toast(this.uis.queryFailed + why),
    );
  }

  /** The chosen line stays chosen if it is still there. */
  private show(lines: readonly StockLine[]): void {
    this.lines.set(lines);
    const chosen = this.chosen();
    // Finds the new object for the same line, so that a quantity changed by the last move is taken
    // over. A line that is gone gives undefined, which clears the choice.
    this.choose(chosen && lines.find((line) => isSameLine(line, chosen)));
  }

  protected choose(line: StockLine | undefined): void {
    const before = this.chosen();
    this.chosen.set(line);
    // A quantity of 5 typed before any line was chosen, or while the same line is read again,
    // survives. Changing to another line or losing the chosen one empties it, so that it can't be
    // booked on the wrong goods.
    if (!before || (line && isSameLine(before, line))) return;
    // The reason is kept: the next line mostly moves for the same one.
    for (const card of OF_LINE) this.cards[card].open({ ...this.cards[card].fields(), text: '' });
  }

  protected pictureOf(goods: Code): string {
    // Encoded so that a code with special characters stays one part of the path: "a/b" becomes
    // "a%2Fb.jpg".
    return `${this.pictures}${encodeURIComponent(goods)}.jpg`;
  }

  protected changePic(goods: Code): void {
    location.assign(withQuery(GOODS_PICTURE_UPLOAD_URL, { goods_id: String(goods) }));
  }

  private async move(card: 'store' | 'deliver'): Promise<void> {
    const { missing, send, done, failed } = this.moves[card];
    const [noLine, noNum, noReason] = missing;
    const line = this.current()?.line;
    const { text, reason } = this.cards[card].fields();
    // Text that yields no quantity ends in the second message below, before anything is sent.
    const num = toScaled(text, 1);
    if (!line) return this.message.toast(noLine);
    if (!num) return this.message.toast(noNum);
    if (!reason) return this.message.toast(noReason);
    // Built before submitting, so a choice made while saving doesn't redirect the move. partsOf
    // gives the store, rack, goods and user code.
    const move = { ...partsOf(line), reason, num };
    await this.confirmed(card, () => send(move), done, failed);
  }

  /**
   * Deletes the chosen line. This is done as the work of the "store" card, so that the card closes: nothing can
   * be taken into a line that is gone.
   */
  private async deleteGoods(): Promise<void> {
    const line = this.current()?.line;
    const { noneToDelete, deleteDone, deleteFailed } = this.uis;
    if (!line) return this.message.toast(noneToDelete);
    const work = () => this.stockIn.delete(partsOf(line));
    await this.confirmed('store', work, deleteDone, deleteFailed);
  }

  private async addGoods(): Promise<void> {
    const p_desc = this.cards.add.fields().text;
    // Called with the table as the cloud has it at saving, not as this page last read it, so codes
    // added by others count. WarehouseTables keeps the first result for the whole save.
    const edited = (present: readonly ParameterEntry[]) => {
      // With 10 as the highest code the first try takes 11. If that is refused and the table still
      // ends at 10, the next try takes max(11, 10) + 1 = 12.
      this.triedCode = Math.max(this.triedCode, highestCode(present)) + 1;
      return { p_value: this.triedCode, p_desc };
    };
    await this.changeGoods('add', { change: CHANGE.add, before: [], edited }, this.uis.addDone);
  }

  private async changename(): Promise<void> {
    const line = this.current()?.line;
    const p_desc = this.cards.rename.fields().text;
    if (!line) return this.message.toast(this.uis.noneToRename);
    if (!p_desc) return this.message.toast(this.uis.noNewName);
    // Asked only once line and name are there. Declining returns before confirmed(), so the card
    // stays open with its text.
    if (!(await this.page.ask(this.uis.ask, this.uis.askRename))) return;
    // Merging compares the cloud's entry with this table to find out whether somebody else has
    // changed it meanwhile.
    const before = this.tables().goods;
    const goods = { p_value: line.goods_id, p_desc };
    const change = { change: CHANGE.save, before, edited: () => goods };
    await this.changeGoods('rename', change, this.uis.renameDone);
  }

  private changeGoods(card: Card, change: Omit<EntryChange, 'type'>, done: string): Promise<void> {
    const work: Work = async (cloud, questions) => {
      const saved = await this.warehouse.save(cloud, { type: TABLE.goods, ...change }, questions);
      // Anything but a win for the user's own entry, an undefined result included, becomes false:
      // the card stays open and no success is reported.
      return saved?.winner === 'mine';
    };
    return this.confirmed(card, work, done, this.common.updateFailed);
  }

  /** Does the work of a card, and closes the card unless something else was typed in it meanwhile. */
  private async confirmed(card: Card, work: Work, done: string, failed: string): Promise<void> {
    const form = this.cards[card];
    // Kept for the identity check after saving, which tells whether the fields are still the ones
    // that were sent.
    const typed = form.fields();
    const answer = await this.page.submit(
      async (cloud, questions) => {
        // Only false counts as not done. A stock move resolves to undefined and so gives true,
        // while false gives undefined.
        const save = async () => (await work(cloud, questions)) !== false || undefined;
        const isDone = await form.whileSaving(save);
        if (isDone && form.fields() === typed) {
          // Empties the quantity or name but keeps the reason, as choose() does.
          form.openSilently({ ...typed, text: '' });
          // The explicit false matters: deleting a line runs as work of the "store" card even when
          // that card is closed, and a plain toggle would open it.
          this.toggle(card, false);
        }
        return isDone;
      },
      (_, failure) => void this.message.toast(changeFailureText(failure, failed)),
    );
    // True only for finished work, so a refused or abandoned change shows no success.
    if (answer?.value) void this.message.toast(done);
    // Both are read again also after a failure: when an answer was lost, nobody knows what the cloud has.
    void this.inquiryStores();
    if (this.lines()) void this.inquiryGoods();
  }

  private toggle(card: Card, isShown = !this.shown().has(card)): void {
    // A card that is shown goes to the end of the set. With rename and store open, toggling rename
    // leaves store alone, and toggling it again gives store, rename.
    const others = [...this.shown()].filter((one) => one !== card);
    this.shown.set(new Set(isShown ? [...others, card] : others));
  }
}
