/*
 * Sets the rules by which the shared account page handles a greenhouse controller's users: the
 * messages it sends, the form of names and the texts of refusals.
 */
import {
  LocalUserListQueryService,
  LocalUserUpdateService,
} from '@core/device-users/user-messages';
import { UserPolicy } from '@core/device-users/user-policy';

export const CONTROLLER_USERS: UserPolicy = {
  kind: 'greenhouse',
  listQuery: LocalUserListQueryService,
  update: LocalUserUpdateService,
  home: '/house-detail',
  keepsLowerCase: true,
  codeFault: '用户账号只能包含小写字母！',
  isName: /^[\w\u4e00-\u9fa5-]{2,10}$/,
  nameFault: '用户名称输入不正确！',
  refreshClears: false,
  hasZones: true,
  areaOf: ({ roomname }) => roomname,
  refusals: { save: { '01': '没有找到该用户！' }, delete: {} },
};
