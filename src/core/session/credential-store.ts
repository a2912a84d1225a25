import { Injectable } from '@angular/core';
import { newKey, open, seal } from './text-cipher';

/** Secrets by name. A packaged app puts the phone's own store behind this. */
export abstract class CredentialStore {
  abstract get(name: string): Promise<string | undefined>;
  abstract set(name: string, value: string, lifetime?: CredentialLifetime): Promise<void>;
  abstract remove(name: string): Promise<void>;
}

/** The password that the sign-in page fills in at the next visit. */
export const REMEMBERED_PASSWORD = 'login_password';

interface CredentialLifetime {
  /** The entry ends at this time; without one it stays for ever. */
  expires?: Date;
  /** The entry belongs to this sign-in only, and ends with the browser tab. */
  session?: boolean;
}

interface StoredCredential {
  sealed: string;
  expires: number | null;
  session: boolean;
}

const DATABASE = 'credentials';
const STORE = 'entries';

/**
 * Keeps entries encrypted in the browser's database and their key in another store, so that neither
 * alone gives a secret away. Entries of one sign-in use a key that ends with the tab.
 */
@Injectable()
export class BrowserCredentialStore extends CredentialStore {
  private database?: Promise<IDBDatabase>;

  async get(name: string): Promise<string | undefined> {
    const entry = await this.run<StoredCredential | undefined>('readonly', (s) => s.get(name));
    if (!entry) return undefined;
    if (entry.expires !== null && entry.expires <= Date.now()) {
      await this.remove(name);
      return undefined;
    }
    try {
      return open(entry.sealed, storedKey(entry.session));
    } catch {
      // The entry was encrypted with a key that has ended with its browser tab.
      return undefined;
    }
  }

  async set(name: string, value: string, lifetime: CredentialLifetime = {}): Promise<void> {
    const session = lifetime.session ?? false;
    const entry: StoredCredential = {
      sealed: seal(value, storedKey(session)),
      expires: lifetime.expires?.getTime() ?? null,
      session,
    };
    await this.run('readwrite', (store) => store.put(entry, name));
  }

  async remove(name: string): Promise<void> {
    await this.run('readwrite', (store) => store.delete(name));
  }

  private async run<T>(
    mode: IDBTransactionMode,
    work: (s: IDBObjectStore) => IDBRequest,
  ): Promise<T> {
    this.database ??= openDatabase();
    const database = await this.database;
    return new Promise<T>((resolve, reject) => {
      const transaction = database.transaction(STORE, mode);
      const request = work(transaction.objectStore(STORE));
      transaction.oncomplete = () => resolve(request.result as T);
      transaction.onabort = transaction.onerror = () => reject(transaction.error);
    });
  }
}

function openDatabase(): Promise<IDBDatabase> {
  return new Promise((resolve, reject) => {
    const request = indexedDB.open(DATABASE, 1);
    request.onupgradeneeded = () => request.result.createObjectStore(STORE);
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });
}

function storedKey(session: boolean): string {
  const storage = session ? sessionStorage : localStorage;
  let key = storage.getItem('credential_key');
  if (!key) {
    key = newKey();
    storage.setItem('credential_key', key);
  }
  return key;
}
