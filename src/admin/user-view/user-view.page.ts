import { Component } from '@angular/core';
import { UserAccountsComponent } from '@core/device-users/user-accounts.component';
import { userPage } from '@core/device-users/user-pages';
import { CONTROLLER_USERS } from './controller-users';
import { WorkingZoneComponent } from './working-zone.component';

/** The accounts of a greenhouse controller. */
@Component({
  selector: 'app-user-view',
  imports: [UserAccountsComponent, WorkingZoneComponent],
  providers: [userPage(CONTROLLER_USERS)],
  template: `
    <app-user-accounts>
      <app-working-zone class="card" />
    </app-user-accounts>
  `,
  styleUrl: '../../core/ui/cards.scss',
})
export class UserViewPage {}
