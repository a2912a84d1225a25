import { leavesFolder } from '../device';
import { decrypt, encrypt } from './text-cipher';

const END = '#$';

/** The sign-in page takes at most so many characters of a user code and of a password. */
export const LONGEST_SIGN_IN = 11;

/** What the file of a cloud user holds, taken apart. */
interface UserRecord {
  password: string;
  /** One list of fields for each site. */
  sites: readonly (readonly string[])[];
  /** The user's business figures, if there are any. */
  operationData?: string | undefined;
}

/**
 * Returns the path under which the cloud keeps a user's site list. Undefined for a code that would lead out of
 * the users' folder: no such user can exist.
 */
export function userRecordPath(usercode: string): string | undefined {
  return leavesFolder(usercode) ? undefined : `user/${usercode}.properties`;
}

/** Returns the site list text that the user's file holds; throws when the file belongs to another user. */
export function decipherUserRecord(file: string, usercode: string): string {
  const text = file.trim().replace(/\^$/, '');
  return decrypt(text.endsWith(END) ? text.slice(0, -END.length) : text, usercode);
}

export function encipherUserRecord(siteList: string, usercode: string): string {
  return encrypt(siteList, usercode) + END;
}

export function passwordRecordOf(record: string): string {
  return record.split('#', 1)[0]!;
}

/** Returns the record with a new password. All that stands behind the password stays as it is. */
export function replacePasswordRecord(record: string, password: string): string {
  return password + record.slice(passwordRecordOf(record).length);
}

export function newUserRecordText(password: string): string {
  return `${password}#`;
}

/** Takes a record apart. Sites begin with their series, a number; business figures begin with a word. */
export function splitUserRecord(record: string): UserRecord {
  const [password = '', ...items] = record.split('#');
  const isSite = (item: string) => !Number.isNaN(Number(item.split('|', 1)[0]));
  return {
    password,
    sites: items
      .filter(isSite)
      .map((item) => item.split('|'))
      .filter((fields) => fields.length > 3),
    operationData: items.filter((item) => !isSite(item)).at(-1),
  };
}

export function joinUserRecord({ password, sites, operationData }: UserRecord): string {
  const items = sites.map((fields) => fields.join('|'));
  return [password, ...items, ...(operationData ? [operationData] : [])].join('#');
}
