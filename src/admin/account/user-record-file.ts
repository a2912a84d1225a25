import { Injectable, inject } from '@angular/core';
import { Peer } from '@core/device';
import { Refusal, changeFailureText, failureText, isAnswerLost } from '@core/failure';
import { Save, Saved, saveOnto } from '@core/save-onto';
import { ConfigFileQueryService, ConfigFileUpdateService } from '@core/services/config-files';
import {
  decipherUserRecord,
  encipherUserRecord,
  newUserRecordText,
  passwordRecordOf,
  replacePasswordRecord,
  userRecordPath,
} from '@core/session/user-record';
import { AlertToastPresenter, Questions } from '@core/ui/alert-toast-presenter';
import { SignedInUser } from './signed-in-user';

/** The files in which the cloud keeps its users, each open to the user's code only. */
@Injectable()
export class UserRecordFile {
  private readonly reader = inject(ConfigFileQueryService);
  private readonly writer = inject(ConfigFileUpdateService);
  private readonly user = inject(SignedInUser);

  /** Changes a user's record as the cloud has it now, which is empty when there is no such user. */
  save(
    cloud: Peer,
    usercode: string,
    merge: Save<string>['merge'],
    questions: Questions,
    operator = '',
  ): Promise<Saved<string> | undefined> {
    const path = usercode && userRecordPath(usercode);
    if (!path) throw refusal(NO_USERCODE);
    const read = async (cloud: Peer) => {
      const file = await this.reader.queryWhole(cloud, path);
      return file.trim() && decipherUserRecord(file, usercode);
    };
    const write = (cloud: Peer, record: string) =>
      this.writer.update(cloud, operator, path, encipherUserRecord(record, usercode));
    const text = (record: string) => record;
    return saveOnto(cloud, { path, read, merge, text, write }, questions);
  }

  async add(cloud: Peer, usercode: string, password: string, questions: Questions): Promise<void> {
    const added = newUserRecordText(password);
    const merge = (record: string) => {
      if (record) throw refusal('该用户已存在');
      return { file: added };
    };
    await this.save(cloud, usercode, merge, questions);
  }

  /** Users who change their own password have to know the present one. */
  async changePassword(
    cloud: Peer,
    usercode: string,
    password: string,
    questions: Questions,
    present?: string,
  ): Promise<void> {
    const merge = (record: string) => {
      if (!record) throw refusal('后台没有查到用户信息');
      if (present !== undefined && passwordRecordOf(record) !== present) {
        throw refusal('原密码错误');
      }
      return { file: replacePasswordRecord(record, password) };
    };
    await this.save(cloud, usercode, merge, questions);
    await this.user.takePassword(usercode, password);
  }
}

export const NO_USERCODE = '用户代码不正确';

/** Of the app itself: it has no code. */
const refusal = (reason: string) => new Refusal('', reason);

export const RESET_FAILURES = { read: '更改密码失败:', write: '密码修改失败' };

/** Tells the user whether a file was not changed because it could not be read, or not be written. */
export function tellFailure(
  message: AlertToastPresenter,
  failure: unknown,
  { read, write, cut = '后台接收到的数据不全' }: { read: string; write: string; cut?: string },
): Promise<void> {
  if (failure instanceof Refusal) {
    const byCode = failure.code === '05' ? cut : write;
    return message.toast(failure.code ? byCode : failure.reason);
  }
  // What fails before anything is sent comes as an error.
  if (isAnswerLost(failure) || !(failure instanceof Error)) {
    return message.toast(changeFailureText(failure, `${write}\n`));
  }
  return message.toastWithSeconds(`${read}\n${failureText(failure)}`, 10_000);
}

/** For the `providers` of a page that has the transport. */
export const USER_RECORD_FILE = [ConfigFileQueryService, ConfigFileUpdateService, UserRecordFile];
