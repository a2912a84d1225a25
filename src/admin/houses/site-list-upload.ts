import { Injectable, inject } from '@angular/core';
import { textsOf } from '@core/i18n/language';
import {
  decipherUserRecord,
  encipherUserRecord,
  joinUserRecord,
  splitUserRecord,
} from '@core/session/user-record';
import { AlertToastPresenter, Questions } from '@core/ui/alert-toast-presenter';
import { SignedInUser } from '../account/signed-in-user';
import { UserRecordFile } from '../account/user-record-file';
import { manageHouses } from './manage-houses.texts';
import { StoredSite, areSameSites } from './site-entries';

/** Puts the edited site list in the place of the cloud's, whatever else has changed in the user's record. */
@Injectable()
export class SiteListUpload {
  private readonly user = inject(SignedInUser);
  private readonly file = inject(UserRecordFile);
  private readonly message = inject(AlertToastPresenter);

  /**
   * `kept` is the record as this browser has it, for a user whom the cloud has lost. Gives 'theirs' when the
   * list of the cloud, changed by somebody else, took the place of the edited one, and nothing when nobody
   * wanted to decide that.
   */
  async send(
    code: string,
    kept: string,
    sites: readonly StoredSite[],
    visit: AbortSignal,
  ): Promise<'mine' | 'theirs' | undefined> {
    const file = await this.file.readUserRecord(code);
    const cloud = file.trim() ? decipherUserRecord(file, code) : undefined;
    if (cloud !== undefined && (await this.isChangedElsewhere(cloud, sites))) {
      const { changedElsewhere } = textsOf(manageHouses);
      const stays = await new Questions(this.message, visit).askWhoseStays(changedElsewhere);
      if (this.user.code !== code) throw textsOf(manageHouses).otherUser;
      if (stays === 'theirs') await this.user.keep(cloud);
      if (stays !== 'mine') return stays;
    }
    const record = joinUserRecord({ ...splitUserRecord(cloud ?? kept), sites });
    await this.file.writeUserRecord(code, encipherUserRecord(record, code), code);
    if (this.user.code === code) await this.user.keep(await this.user.record(), record);
    return 'mine';
  }

  private async isChangedElsewhere(cloud: string, sites: readonly StoredSite[]): Promise<boolean> {
    const present = splitUserRecord(cloud).sites;
    const before = splitUserRecord(await this.user.basis()).sites;
    return !areSameSites(present, before) && !areSameSites(present, sites);
  }
}
