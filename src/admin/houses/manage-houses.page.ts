import { Location } from '@angular/common';
import { Component, computed, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute, ParamMap } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { Refusal, failureText } from '@core/failure';
import { deviceOf } from '@core/device';
import { textsOf } from '@core/i18n/language';
import { EntryForm } from '@core/open-forms';
import { Latest } from '@core/polling';
import { Reading } from '@core/reading';
import { DeviceAuthService } from '@core/services/device-sign-in';
import { isGreenhouse } from '@core/session/site-list';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { ChoiceComponent } from '@core/ui/choice.component';
import { hideQuery } from '@core/ui/hidden-query';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { PageHeaderComponent } from '@core/ui/page-header.component';
import { ReadingNoticeComponent } from '@core/ui/reading-notice.component';
import { RuleAction, RuleActionsComponent } from '@core/ui/rule-actions.component';
import { RuleListComponent, RuleRow } from '@core/ui/rule-list.component';
import { ACCOUNT_PAGE, AccountPage, isFramedBySameHost } from '../account/account-page';
import { SignedInUser } from '../account/signed-in-user';
import { USER_RECORD_FILE, tellFailure } from '../account/user-record-file';
import { addressFor } from '../enterprises/device-list';
import {
  EnterpriseAdminService,
  EnterpriseDeviceRecord,
} from '../enterprises/enterprise-admin.service';
import { DeviceFinderComponent } from './device-finder.component';
import { manageHouses, siteTypes } from './manage-houses.texts';
import {
  SiteEntry,
  WEATHER_STATION,
  applyDeviceChangeToCache,
  entryFault,
  entryOf,
  moved,
  placeOfSeries,
  typeText,
} from './site-entries';
import { KeptSiteList } from './kept-site-list';

/** The user's own list of sites. It is edited in the copy of this browser and then submitted to the cloud. */
@Component({
  selector: 'app-manage-houses',
  imports: [
    IonButton,
    IonContent,
    IonFooter,
    ChoiceComponent,
    DeviceFinderComponent,
    InputFieldComponent,
    PageHeaderComponent,
    ReadingNoticeComponent,
    RuleActionsComponent,
    RuleListComponent,
  ],
  providers: [
    ACCOUNT_PAGE,
    DeviceAuthService,
    EnterpriseAdminService,
    USER_RECORD_FILE,
    KeptSiteList,
  ],
  templateUrl: './manage-houses.page.html',
  styleUrls: ['../../core/ui/cards.scss', './manage-houses.page.scss'],
})
export class ManageHousesPage {
  protected readonly page = inject(AccountPage);
  private readonly user = inject(SignedInUser);
  private readonly list = inject(KeptSiteList);
  private readonly auth = inject(DeviceAuthService);
  private readonly message = inject(AlertToastPresenter);
  private readonly location = inject(Location);

  protected readonly uis = textsOf(manageHouses);
  protected readonly reading = new Reading();
  private readonly sites = this.list.sites;
  protected readonly selected = signal<number | undefined>(undefined);
  private readonly typed = new EntryForm<SiteEntry>(() => entryOf(['', '', '', '', '', '']));
  protected readonly form = this.typed.fields;
  protected readonly showMachines = signal(false);
  protected readonly showFinder = signal(false);
  private readonly tests = new Latest();

  protected readonly types = Object.entries(textsOf(siteTypes)).map(([value, text]) => ({
    value,
    text,
  }));
  protected readonly rows = computed<readonly RuleRow[]>(() =>
    this.sites()
      .map(entryOf)
      .map(({ type, name, series }, entry) => ({
        entry,
        columns: [`${typeText(type)}-${name}${this.uis.row}${series}`],
      })),
  );
  protected readonly machines = computed(() => [
    { value: '', text: this.uis.none },
    ...this.sites()
      .map(entryOf)
      .filter(({ type }) => type === '1')
      .map(({ series, name }) => ({ value: series, text: name })),
  ]);
  protected readonly moves: readonly RuleAction[] = [
    { text: this.uis.up, run: () => this.move(-1), isRepeated: true, isMain: false },
    { text: this.uis.down, run: () => this.move(1), isRepeated: true },
  ];
  protected readonly actions = computed<readonly RuleAction[]>(() => {
    const disabled = this.reading.state() !== 'done';
    return [
      { text: this.uis.delete, run: () => this.onDel(), disabled, isMain: false, isDanger: true },
      { text: this.uis.save, run: () => this.onSave(), disabled },
      {
        text: this.uis.submit,
        run: () => this.onSubmit(),
        disabled: disabled || this.page.isSaving(),
        isMain: true,
      },
    ];
  });

  constructor() {
    this.page.isNarrow = true;
    this.page.heading = () => this.uis.title;
    // On a return to the page the list is not read again: it may hold edits that are not submitted.
    this.page.whenOpened(() => this.reading.state() === 'done' || void this.load());
    this.page.whenLeft(() => {
      this.tests.cancel();
      // A submission that is under way tells the user by itself when it fails.
      if (!this.page.isSaving()) void this.list.tellUnsent();
    });
    inject(ActivatedRoute)
      .queryParamMap.pipe(takeUntilDestroyed())
      .subscribe((query) => void this.enter(query));
  }

  private async enter(query: ParamMap): Promise<void> {
    this.type('user', query.get('usercode') ?? '');
    this.typed.markSaved();
    const handedOver = query.get('houses');
    if (handedOver) hideQuery(this.location, 'houses');
    // A page without a site list hands over "null" or the like, which must not replace the list that is kept.
    if (handedOver?.includes('#') && isFramedBySameHost()) {
      await this.user.keep(handedOver).catch(() => undefined);
      await this.load();
    }
  }

  protected async load(): Promise<void> {
    await this.reading.read(
      () => this.page.readToEdit(() => this.list.read()),
      (record) => this.show(record),
    );
  }

  /** The selected site stays selected if it is still there. */
  private show(record: string): void {
    const [series = ''] = this.sites()[this.selected() ?? -1] ?? [];
    this.list.show(record);
    const place = placeOfSeries(this.sites(), series, this.selected());
    this.selected.set(place);
    if (place !== undefined && !this.typed.isTyped()) {
      this.typed.openSilently(entryOf(this.sites()[place]!));
    }
  }

  protected type(field: keyof SiteEntry, text: string): void {
    this.typed.change({ [field]: text });
    // The series says which site the buttons save or delete.
    if (field === 'series') this.selected.set(placeOfSeries(this.sites(), text, this.selected()));
  }

  protected onHouseItemChanged(place: number): void {
    this.select(place);
    void this.message.toastWithSeconds(`${this.uis.place}${place}`, 1000);
  }

  /**
   * Puts a device that was found into the form. A site that is listed keeps all but its name; a new one must
   * not get the type of the site shown before.
   */
  protected choose({ serias, name, type }: EnterpriseDeviceRecord): void {
    const place = this.sites().findIndex(([series]) => series === serias);
    if (place >= 0) this.select(place);
    const { address } = this.form();
    const kind = { type, address: addressFor(type, address), fertilizer: '' };
    this.form.update((form) => ({ ...form, ...(place < 0 && kind), series: serias, name }));
    if (place < 0) this.selected.set(undefined);
    this.showFinder.set(false);
  }

  private move(by: -1 | 1): void {
    const place = this.selected();
    if (place === undefined) return;
    const sites = moved(this.sites(), place, place + by);
    if (!sites) return;
    this.sites.set(sites);
    this.onHouseItemChanged(place + by);
    void this.saveDevArrayToLocalStorage().catch((failure) => this.message.toast(failure));
  }

  /** The form still shows the deleted site, so that saving brings it back. Submitting does not. */
  private onDel(): void {
    const place = this.selected();
    if (place === undefined) return;
    this.sites.update((sites) => sites.filter((_, i) => i !== place));
    this.selected.set(undefined);
    this.typed.markSaved();
    void this.saveDevArrayToLocalStorage().catch((failure) => this.message.toast(failure));
  }

  private async onSave(): Promise<void> {
    const entry = this.takeForm();
    if (!entry) return;
    try {
      const record = await this.saveDevArrayToLocalStorage();
      const saved = record ? this.uis.saved : this.uis.onlyHere;
      void this.message.toastWithSeconds(saved, 1500);
    } catch (failure) {
      return this.message.toast(failure);
    }
    // The next site need not wait for the answer.
    void this.testSignIn(entry);
  }

  /** Puts the form's site into the list. Returns undefined, with the reason shown, when the form has a fault. */
  private takeForm(): SiteEntry | undefined {
    const typed = this.form();
    // Devices count their series without leading zeros.
    const isListed = this.sites().some(([series]) => series === typed.series);
    const series = isListed ? typed.series : typed.series.trim().replace(/^0+(?=\d)/, '');
    const entry = { ...typed, series };
    const fault = entryFault(entry);
    if (fault) {
      void this.message.toast(fault);
      return undefined;
    }
    const { sites, place } = applyDeviceChangeToCache(this.sites(), entry, this.selected());
    this.sites.set(sites);
    this.typed.markSaved();
    this.select(place);
    return entry;
  }

  /** Tests whether the device accepts the site's user. Weather stations have no users. */
  private async testSignIn({ password, user, ...site }: SiteEntry): Promise<void> {
    if (site.type === WEATHER_STATION) return;
    const isCurrent = this.tests.next();
    const device = deviceOf({ ...site, usercode: user });
    const kind = isGreenhouse(site.type) ? 'greenhouse' : 'machine';
    try {
      await this.auth.loginDeviceWithUser(device, kind, password);
      if (isCurrent()) void this.message.toastWithSeconds(this.uis.signedIn, 1500);
    } catch (failure) {
      if (!isCurrent()) return;
      const isRefused = failure instanceof Refusal;
      const why = isRefused ? this.uis.refused + failure.code : failureText(failure);
      void this.message.toast(`${this.uis.notSignedIn}\n${why}`);
    }
  }

  private async onSubmit(): Promise<void> {
    if (this.page.isSaving() || (this.typed.isTyped() && !this.takeForm())) return;
    const { nothingKept, notSubmitted, submitted, cut } = this.uis;
    const stays = await this.page.submit(
      async (cloud, questions) => {
        const kept = await this.saveDevArrayToLocalStorage();
        if (!kept) throw new Refusal('', nothingKept);
        return this.list.send(cloud, kept, questions);
      },
      (_, failure) =>
        tellFailure(this.message, failure, { read: notSubmitted, write: notSubmitted, cut }),
    );
    if (!stays?.value) return;
    this.show(await this.user.record());
    if (stays.value === 'mine') void this.message.toast(submitted);
  }

  /**
   * Keeps the list in this browser. Sites that another tab has added or taken out move the selected one: it is
   * found again by its series.
   */
  private async saveDevArrayToLocalStorage(): Promise<string> {
    const record = await this.list.store();
    const { series } = this.form();
    this.selected.update((place) =>
      place === undefined ? undefined : placeOfSeries(this.sites(), series, place),
    );
    return record;
  }

  private select(place: number): void {
    const entry = entryOf(this.sites()[place] ?? []);
    this.selected.set(place);
    this.typed.open(entry);
    this.showMachines.set(entry.type === '0');
  }
}
