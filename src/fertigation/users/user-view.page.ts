import { Component } from '@angular/core';
import { UserAccountsComponent } from '@core/device-users/user-accounts.component';
import { userPage } from '@core/device-users/user-pages';
import { MACHINE_USERS } from './machine-users';

/** The accounts of a fertigation machine. */
@Component({
  selector: 'app-user-view',
  imports: [UserAccountsComponent],
  providers: [userPage(MACHINE_USERS)],
  template: `<app-user-accounts />`,
})
export class FertilizerUserViewPage {}
