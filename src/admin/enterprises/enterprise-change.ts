import { Injectable, inject, signal } from '@angular/core';
import { Refusal } from '@core/codec/packed-message';
import { AlertToastPresenter, failureText } from '@core/ui/alert-toast-presenter';
import { SignedInUser } from '../account/signed-in-user';
import { breaksEnterpriseText } from './enterprise-admin.service';

interface Outcomes {
  done: string;
  refused: string;
  failed: string;
}

export const SUBMITTED: Outcomes = {
  done: '成功提交',
  refused: '成功失败:',
  failed: '更新错误:',
};

/** Sends a change of an enterprise in the name of the signed-in user, one at a time, and tells the outcome. */
@Injectable()
export class EnterpriseChange {
  private readonly user = inject(SignedInUser);
  private readonly message = inject(AlertToastPresenter);

  readonly isBusy = signal(false);

  /** True when the cloud has made the change. `typed` are the texts that go into it. */
  async submit(
    typed: readonly string[],
    { done, refused, failed }: Outcomes,
    send: (operator: string) => Promise<void>,
  ): Promise<boolean> {
    if (this.isBusy()) return false;
    if (typed.some(breaksEnterpriseText)) {
      void this.message.toast('不能包含 # | ,');
      return false;
    }
    this.isBusy.set(true);
    try {
      await send(this.user.code);
      void this.message.toast(done);
      return true;
    } catch (failure) {
      const isRefused = failure instanceof Refusal;
      void this.message.toast((isRefused ? refused : failed) + failureText(failure));
      return false;
    } finally {
      this.isBusy.set(false);
    }
  }
}
