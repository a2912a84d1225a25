import { Injectable, inject } from '@angular/core';
import { CredentialStore } from '@core/session/credential-store';

const DAYS = 7;
const USER_COOKIE = 'user';
const PASSWORD = 'login_password';

/** Fills in the fields at the next visit. The password lies in the credential store only. */
@Injectable({ providedIn: 'root' })
export class RememberedSignIn {
  private readonly credentials = inject(CredentialStore);

  usercode(): string {
    return getCookie(USER_COOKIE);
  }

  /** Where no credential store works, the user types the password each time. */
  async password(): Promise<string> {
    return (await this.credentials.get(PASSWORD).catch(() => undefined)) ?? '';
  }

  async remember(usercode: string, password: string): Promise<void> {
    setCookie(USER_COOKIE, usercode, DAYS);
    const expires = inDays(DAYS);
    await this.credentials.set(PASSWORD, password, { expires }).catch(() => undefined);
  }

  async forgetPassword(): Promise<void> {
    await this.credentials.remove(PASSWORD).catch(() => undefined);
  }
}

function setCookie(name: string, value: string, days: number): void {
  const expires = inDays(days).toUTCString();
  document.cookie = `${name}=${encodeURIComponent(value)};expires=${expires};path=/;SameSite=Lax`;
}

function getCookie(name: string): string {
  const entry = document.cookie.split('; ').find((item) => item.startsWith(`${name}=`));
  try {
    return decodeURIComponent(entry?.slice(name.length + 1) ?? '');
  } catch {
    // Another page of the host may have written a cookie of this name.
    return '';
  }
}

function inDays(days: number): Date {
  const date = new Date();
  date.setDate(date.getDate() + days);
  return date;
}
