import {
  MachineUserListQueryService,
  MachineUserUpdateService,
} from '@core/device-users/user-messages';
import { UserPolicy } from '@core/device-users/user-policy';

const ROLES: Readonly<Record<string, string>> = { '0': '员工', '1': '主管', '2': '游客' };

const UNKNOWN = '更新失败, 无该用户';

export const MACHINE_USERS: UserPolicy = {
  kind: 'machine',
  listQuery: MachineUserListQueryService,
  update: MachineUserUpdateService,
  home: '/fertilizer',
  keepsLowerCase: false,
  codeFault: '用户账号只能包含字母！',
  isName: /^[\u4e00-\u9fa5]+$/,
  nameFault: '用户名称必须全是中文！',
  refreshClears: true,
  hasZones: false,
  areaOf: ({ type }) => ROLES[type] ?? '',
  refusals: {
    save: { al: UNKNOWN, it: '您无修改高级用户权限' },
    delete: { al: UNKNOWN, it: '您无删除权限' },
  },
};
