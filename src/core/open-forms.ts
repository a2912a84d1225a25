import { DestroyRef, inject } from '@angular/core';

/** A form within a page that has a button of its own, such as that of one curtain within a rule. */
export interface OpenForm {
  /** Something is typed in it that is not stored yet. */
  isChanged(): boolean;
  /** Does what its own button does. False when it cannot: then it has said why. */
  store(): boolean;
}

/**
 * What stands on the screen is what is saved. An outer button first stores the forms that are open within, with
 * their checks: `if (!this.forms.store()) return;`.
 */
export class OpenForms {
  private readonly forms = new Set<OpenForm>();

  /** It counts for as long as the component that shows it. */
  add(form: OpenForm): void {
    this.forms.add(form);
    inject(DestroyRef).onDestroy(() => this.forms.delete(form));
  }

  areChanged(): boolean {
    return [...this.forms].some((form) => form.isChanged());
  }

  /** False when one of them cannot be stored: the outer button does nothing then. */
  store(): boolean {
    return [...this.forms].every((form) => !form.isChanged() || form.store());
  }
}

/** Whether the record in a form still holds what it began with. */
export function isUntouched<Form extends object>(form: Form, before: Form): boolean {
  return (Object.keys(form) as (keyof Form)[]).every((field) => form[field] === before[field]);
}
