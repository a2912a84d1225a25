import { Injectable, inject, signal } from '@angular/core';
import { Peer } from '@core/device';
import { Refusal } from '@core/failure';
import { textsOf } from '@core/i18n/language';
import { joinUserRecord, splitUserRecord } from '@core/session/user-record';
import { Winner } from '@core/codec/merge';
import { AlertToastPresenter, Questions } from '@core/ui/alert-toast-presenter';
import { SignedInUser } from '../account/signed-in-user';
import { UserRecordFile } from '../account/user-record-file';
import { manageHouses } from './manage-houses.texts';
import { StoredSite, mergedSites, wholeSites } from './site-entries';

/** The site list as it is edited here: each edit is kept in this browser, and submitted to the cloud later. */
@Injectable()
export class KeptSiteList {
  private readonly user = inject(SignedInUser);
  private readonly file = inject(UserRecordFile);
  private readonly message = inject(AlertToastPresenter);

  readonly sites = signal<readonly StoredSite[]>([]);
  /** The list in this browser's copy when this page last read or stored it. Another tab may edit the copy, too. */
  private before: readonly StoredSite[] = [];
  /** The user whose list was read. Another tab may have signed in as somebody else since. */
  private owner = '';
  private stored: Promise<unknown> = Promise.resolve();

  read(): Promise<string> {
    this.owner = this.user.code;
    return this.user.record();
  }

  show(record: string): void {
    this.before = wholeSites(splitUserRecord(record).sites);
    this.sites.set(this.before);
  }

  /**
   * Keeps the list in this browser. Resolves to the user's whole record, or to '' when nobody has signed in to
   * the cloud: then nothing is kept.
   */
  store(): Promise<string> {
    const stored = this.stored.then(() => this.storeNow());
    this.stored = stored.catch(() => undefined);
    return stored;
  }

  private async storeNow(): Promise<string> {
    const [kept, basis] = [await this.user.record(), await this.user.basis()];
    if (this.user.code !== this.owner) throw new Refusal('', textsOf(manageHouses).otherUser);
    if (!kept) return '';
    const record = splitUserRecord(kept);
    const [before, mine, theirs] = [this.before, this.sites(), wholeSites(record.sites)];
    const isEditedElsewhere = JSON.stringify(theirs) !== JSON.stringify(before);
    const sites = isEditedElsewhere ? mergedSites({ before, mine, theirs }, 'mine').sites : mine;
    this.sites.set(sites);
    const edited = joinUserRecord({ ...record, sites });
    await this.user.keep(edited, basis);
    this.before = sites;
    return edited;
  }

  /**
   * Tells a user who leaves the page that edits were not submitted, also those of an earlier visit. The next
   * sign-in replaces them.
   */
  async tellUnsent(): Promise<void> {
    await this.stored;
    if (this.user.code !== this.owner) return;
    const [mine, before] = [await this.user.record(), await this.user.basis()].map((record) =>
      JSON.stringify(wholeSites(splitUserRecord(record).sites)),
    );
    if (mine !== before) void this.message.toast(textsOf(manageHouses).unsent);
  }

  /**
   * Puts the edits into the cloud's list and leaves the rest of the user's record there as it is. `kept` is
   * this browser's copy of the record, which is sent whole if the cloud has lost the user. Resolves to whose
   * version of the disputed sites stays, or to undefined when the user decided nothing: then nothing is sent.
   */
  async send(cloud: Peer, kept: string, questions: Questions): Promise<Winner | undefined> {
    const code = this.owner;
    const { sites: mine } = splitUserRecord(kept);
    const { sites: before } = splitUserRecord(await this.user.basis());
    const merge = (present: string, winner: Winner) => {
      if (!present) return { file: kept };
      const record = splitUserRecord(present);
      const { sites, disputed } = mergedSites({ before, mine, theirs: record.sites }, winner);
      const named = (series: string) =>
        [...mine, ...record.sites].find((site) => site[0] === series)?.[4] ?? '';
      const names = disputed.map((series) => `${named(series)} ${series}`);
      const event = [textsOf(manageHouses).changedElsewhere, ...names].join('\n');
      return {
        file: joinUserRecord({ ...record, sites }),
        disputed: disputed.length > 0 ? event : undefined,
      };
    };
    const saved = await this.file.save(cloud, code, merge, questions, code);
    if (saved && this.user.code === code) await this.rebase(mine, saved.file);
    return saved?.winner;
  }

  /** Edits that were made while the cloud took the list stay, and will be submitted next. */
  private async rebase(before: readonly (readonly string[])[], record: string): Promise<void> {
    const { sites: mine } = splitUserRecord(await this.user.record());
    const present = splitUserRecord(record);
    const { sites } = mergedSites({ before, mine, theirs: present.sites }, 'mine');
    await this.user.keep(joinUserRecord({ ...present, sites }), record);
  }
}
