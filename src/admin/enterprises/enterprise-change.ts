import { Injectable, inject, signal } from '@angular/core';
import { Refusal, changeFailureText, isAnswerLost } from '@core/failure';
import { CLOUD, Peer } from '@core/device';
import { runChange } from '@core/transport/changes';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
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

  /**
   * `typed` are the texts that go into the change. `send` gives false when it has sent nothing after all; it goes on
   * when the page is left, with what it asks of the given cloud. After
   * a lost answer the page has to read again.
   */
  async submit(
    typed: readonly string[],
    { done, refused, failed }: Outcomes,
    send: (operator: string, cloud: Peer) => Promise<void | false>,
  ): Promise<'done' | 'lost' | undefined> {
    if (this.isBusy()) return undefined;
    if (typed.some(breaksEnterpriseText)) {
      void this.message.toast('不能包含 # | ,');
      return undefined;
    }
    this.isBusy.set(true);
    try {
      if ((await runChange(CLOUD, (cloud) => send(this.user.code, cloud))) === false)
        return undefined;
      void this.message.toast(done);
      return 'done';
    } catch (failure) {
      const isRefused = failure instanceof Refusal;
      void this.message.toast(changeFailureText(failure, isRefused ? refused : failed));
      return isAnswerLost(failure) ? 'lost' : undefined;
    } finally {
      this.isBusy.set(false);
    }
  }
}
