import { Injectable, inject } from '@angular/core';
import { Peer } from '@core/device';
import { Refusal, changeFailureText } from '@core/failure';
import { EntryForm } from '@core/open-forms';
import { AlertToastPresenter, Questions } from '@core/ui/alert-toast-presenter';
import { CloudPage } from '@core/visit';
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
  private readonly page = inject(CloudPage);
  private readonly user = inject(SignedInUser);
  private readonly message = inject(AlertToastPresenter);

  /**
   * `form` holds what is sent, and `typed` are the texts in it. `send` gives nothing when the user has decided
   * against it. After a failure, `unsure` has to read again.
   */
  async submit<T>(
    form: Pick<EntryForm<object>, 'whileSaving'>,
    typed: readonly string[],
    { done, refused, failed }: Outcomes,
    send: (operator: string, cloud: Peer, questions: Questions) => Promise<T | undefined>,
    unsure: () => void,
  ): Promise<T | undefined> {
    if (typed.some(breaksEnterpriseText)) {
      void this.message.toast('不能包含 # | ,');
      return undefined;
    }
    const answer = await this.page.submit(
      (cloud, questions) => form.whileSaving(() => send(this.user.code, cloud, questions)),
      (_, failure) => {
        const isRefused = failure instanceof Refusal;
        void this.message.toast(changeFailureText(failure, isRefused ? refused : failed));
        unsure();
      },
    );
    if (answer?.value !== undefined) void this.message.toast(done);
    return answer?.value;
  }
}
