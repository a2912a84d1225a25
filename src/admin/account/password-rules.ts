import { LONGEST_SIGN_IN, userRecordPath } from '@core/session/user-record';
import { NO_USERCODE } from './user-record-file';

/** Why nobody could sign in with this password; "#" ends it within the user's record. */
export function passwordFault(password: string): string | undefined {
  if (password.includes('#')) return '密码不能包含 #';
  if (password.length > LONGEST_SIGN_IN) return `密码不能超过${LONGEST_SIGN_IN}位`;
  return undefined;
}

/** The same for a user whom somebody else registers or helps out. */
export function accountFault(usercode: string, password: string): string | undefined {
  if (!userRecordPath(usercode)) return NO_USERCODE;
  if (usercode === '') return '请输入手机号';
  if (usercode.length > LONGEST_SIGN_IN) return `手机号不能超过${LONGEST_SIGN_IN}位`;
  return password === '' ? '请输入密码' : passwordFault(password);
}
