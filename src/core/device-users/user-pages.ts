import { Provider } from '@angular/core';
import { DEVICE_PAGE } from '../device-page';
import { DeviceAuthService } from '../services/device-sign-in';
import { UserEditor } from './user-editor';
import { USER_POLICY, UserPolicy } from './user-policy';

/** For the `providers` of a page of accounts. */
export function userPage(policy: UserPolicy): Provider[] {
  return [
    DEVICE_PAGE,
    DeviceAuthService,
    policy.listQuery,
    policy.update,
    UserEditor,
    { provide: USER_POLICY, useValue: policy },
  ];
}
