import { Injectable, inject } from '@angular/core';
import { CredentialStore, REMEMBERED_PASSWORD } from '@core/session/credential-store';
import { getCookie, inDays, setCookie } from '../cookies';

const DAYS = 7;
const USER_COOKIE = 'user';

/** Fills in the fields at the next visit. The password lies in the credential store only. */
@Injectable({ providedIn: 'root' })
export class RememberedSignIn {
  private readonly credentials = inject(CredentialStore);

  usercode(): string {
    return getCookie(USER_COOKIE);
  }

  /** Where no credential store works, the user types the password each time. */
  async password(): Promise<string> {
    return (await this.credentials.get(REMEMBERED_PASSWORD).catch(() => undefined)) ?? '';
  }

  async remember(usercode: string, password: string): Promise<void> {
    setCookie(USER_COOKIE, usercode, DAYS, 'path=/;SameSite=Lax');
    const expires = inDays(DAYS);
    await this.credentials.set(REMEMBERED_PASSWORD, password, { expires }).catch(() => undefined);
  }

  async forgetPassword(): Promise<void> {
    await this.credentials.remove(REMEMBERED_PASSWORD).catch(() => undefined);
  }
}
