/*
 * Lets the user choose the direction of one curtain and saves it under that curtain's own key.
 * Whenever the curtain input changes, an effect reloads the form from the store. The form is also
 * registered with the control modes, which can ask whether it has changed and store or revert it
 * through the same save as the button.
 */
import { Component, ElementRef, effect, inject, input, untracked } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { EntryForm } from '@core/open-forms';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { ChoiceComponent } from '@core/ui/choice.component';
import { ConfigPage } from '../../config-page';
import { ConfigStore } from '../../store/config-store';
import { ControlModes } from '../control-modes';

/**
 * Also the list of values that save accepts: a stored direction other than '0' or '1' is loaded as
 * it is but refused on saving.
 */
const DIRECTIONS = [
  { value: '0', text: '正向(100%时候为保温)' },
  { value: '1', text: '反向(0%时候为保温)' },
];

/** At which end of its way a curtain keeps the house warm. That holds for the curtain in all rules, at once. */
@Component({
  selector: 'app-curtain-direction',
  imports: [IonButton, ChoiceComponent],
  template: `
    <app-choice
      label="幕布方向:"
      [choices]="directions"
      [value]="form.fields().direction"
      (chosen)="form.change({ direction: $event })"
    />
    <ion-button fill="outline" (click)="save()">保存设置</ion-button>
  `,
  styleUrl: './panels.scss',
})
export class CurtainDirectionComponent {
  private readonly store = inject(ConfigStore);
  private readonly page = inject(ConfigPage);
  private readonly message = inject(AlertToastPresenter);

  /** The curtain's number; '' while none is chosen. */
  readonly curtain = input.required<string>();

  protected readonly directions = DIRECTIONS;
  protected readonly form = new EntryForm(() => ({ direction: '0' }));

  constructor() {
    // Fetched here because inject works only while the component is being constructed, whereas
    // isConnected is asked later.
    const element: HTMLElement = inject(ElementRef).nativeElement;
    // A required input has no value yet in the constructor; the effect first runs once it is set.
    effect(() => {
      const curtain = this.curtain();
      // Only the curtain may trigger a reload. If reads inside the store or the form were tracked,
      // a later edit could reopen the form over a choice not yet saved.
      untracked(() => this.form.open({ direction: this.store.get(`dir.${curtain}`) ?? '0' }));
    });
    inject(ControlModes).forms.add({
      // It lives on out of sight when the curtain's form is closed.
      isChanged: () => element.isConnected && this.curtain() !== '' && this.form.isChanged(),
      store: () => this.save(),
      revert: () => this.form.revert(),
    });
  }

  /**
   * True only when the page has taken the draft. After a refusal the form is not marked as saved,
   * so the choice still counts as a change.
   */
  protected save(): boolean {
    const [curtain, direction] = [this.curtain(), this.form.fields().direction];
    if (!DIRECTIONS.some(({ value }) => value === direction)) {
      void this.message.toast('请选择幕布的方向');
    } else if (curtain === '') {
      void this.message.toast('请选择幕布');
    } else if (this.page.save((draft) => draft.set(`dir.${curtain}`, direction))) {
      this.form.markSaved();
      void this.message.toast('幕布方向已经存入缓存，等待提交');
      return true;
    }
    return false;
  }
}
