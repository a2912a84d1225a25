import { Route } from '@angular/router';

/** A page whose room is not built yet. */
export function inPreparation(path: string): Route {
  return {
    path,
    loadChildren: () => import('./in-preparation.module').then((m) => m.InPreparationModule),
  };
}
