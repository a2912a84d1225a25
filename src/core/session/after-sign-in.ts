import { inject } from '@angular/core';
import { CanActivateFn, Router } from '@angular/router';
import { readDevice } from '../device';
import { CredentialStore } from './credential-store';

/** Guards pages that show the user's own sites: without a stored site list the sign-in page opens instead. */
export const afterSignIn: CanActivateFn = async ({ queryParamMap }) => {
  const router = inject(Router);
  if (readDevice(queryParamMap).local) return true;
  const houses = await inject(CredentialStore).get('houses');
  return houses ? true : router.createUrlTree(['/login']);
};
