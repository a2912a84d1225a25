import { Injectable, inject } from '@angular/core';
import { Peer } from '@core/device';
import { textsOf } from '@core/i18n/language';
import { joinUserRecord, splitUserRecord } from '@core/session/user-record';
import { Questions, Winner } from '@core/ui/alert-toast-presenter';
import { SignedInUser } from '../account/signed-in-user';
import { UserRecordFile } from '../account/user-record-file';
import { manageHouses } from './manage-houses.texts';
import { mergedSites } from './site-entries';

/** Puts the edits of the site list into the cloud's, whatever else has changed in the user's record. */
@Injectable()
export class SiteListUpload {
  private readonly user = inject(SignedInUser);
  private readonly file = inject(UserRecordFile);

  /**
   * `kept` is the record as this browser has it, which takes the cloud's place where that has lost the user. Tells
   * whose version of the same sites stays; nothing when nobody wanted to decide that.
   */
  async send(
    cloud: Peer,
    code: string,
    kept: string,
    questions: Questions,
  ): Promise<Winner | undefined> {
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

  /** What was edited here while the cloud took the list stays, and will be submitted next. */
  private async rebase(before: readonly (readonly string[])[], record: string): Promise<void> {
    const { sites: mine } = splitUserRecord(await this.user.record());
    const present = splitUserRecord(record);
    const { sites } = mergedSites({ before, mine, theirs: present.sites }, 'mine');
    await this.user.keep(joinUserRecord({ ...present, sites }), record);
  }
}
