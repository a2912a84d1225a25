import { Injectable, inject } from '@angular/core';
import { CredentialStore, REMEMBERED_PASSWORD } from '@core/session/credential-store';
import { replacePasswordRecord } from '@core/session/user-record';
import { SITES_CHANGED } from '@core/ui/frame-events';
import { isFramedBySameHost } from './account-page';

const RECORD = 'houses';
/** The kept record and what the cloud had when its edits began, as a pair: a new sign-in ends the pair. */
const BASIS = 'houses_basis';

/** The cloud user who is signed in, and the copy of the own record that every sign-in leaves behind. */
@Injectable({ providedIn: 'root' })
export class SignedInUser {
  private readonly credentials = inject(CredentialStore);

  /** Another tab may have signed in as somebody else. */
  get code(): string {
    return localStorage.getItem('user') ?? '';
  }

  /** Empty when nobody has signed in to the cloud. */
  async record(): Promise<string> {
    return (await this.credentials.get(RECORD)) ?? '';
  }

  /** `basis` is the cloud's record that it was edited from. */
  async keep(record: string, basis = record): Promise<void> {
    await this.credentials.set(BASIS, JSON.stringify([record, basis]));
    await this.credentials.set(RECORD, record);
    if (isFramedBySameHost()) window.parent.dispatchEvent(new Event(SITES_CHANGED));
  }

  /** The cloud's record from which the kept one was edited, be it in an earlier visit. */
  async basis(): Promise<string> {
    const record = await this.record();
    const [edited, basis] = JSON.parse((await this.credentials.get(BASIS)) ?? '[]') as string[];
    return edited === record && basis !== undefined ? basis : record;
  }

  /** After a change of somebody's password: nothing that is kept brings the user's old one back. */
  async takePassword(usercode: string, password: string): Promise<void> {
    if (usercode !== this.code) return;
    try {
      await this.credentials.remove(REMEMBERED_PASSWORD);
      const record = await this.record();
      if (record) await this.keep(replacePasswordRecord(record, password), await this.basis());
    } catch {
      // The change stands all the same, and the site list is only submitted with the cloud's password.
    }
  }
}
