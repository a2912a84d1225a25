import { Signal, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, ParamMap } from '@angular/router';
import { skip } from 'rxjs';

/** What the address of a page says that is opened for no device of the app's own. */
export function pageQuery(): Signal<ParamMap> {
  const { snapshot, queryParamMap } = inject(ActivatedRoute);
  return toSignal(queryParamMap.pipe(skip(1)), { initialValue: snapshot.queryParamMap });
}
