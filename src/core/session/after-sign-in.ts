import { inject } from '@angular/core';
import { CanActivateFn, Router } from '@angular/router';
import { readDevice } from '../device';
import { CredentialStore } from './credential-store';

/** Where the user's own sites are shown: who opens it without ever having signed in does that first. */
export const afterSignIn: CanActivateFn = async ({ queryParamMap }) => {
  const router = inject(Router);
  if (readDevice(queryParamMap).local) return true;
  const houses = await inject(CredentialStore).get('houses');
  return houses ? true : router.createUrlTree(['/login']);
};
