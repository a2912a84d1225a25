import { Injectable, inject } from '@angular/core';
import { Refusal, changeFailureText, failureText } from '@core/failure';
import { CLOUD, forChange } from '@core/device';
import { ConfigFileQueryService, ConfigFileUpdateService } from '@core/services/config-files';
import {
  decipherUserRecord,
  encipherUserRecord,
  passwordRecordOf,
  replacePasswordRecord,
  userRecordPath,
} from '@core/session/user-record';
import { sureChange } from '@core/sure-change';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';

import { SignedInUser } from './signed-in-user';

/** The files in which the cloud keeps its users, each open to the user's code only. */
@Injectable()
export class UserRecordFile {
  private readonly reader = inject(ConfigFileQueryService);
  private readonly writer = inject(ConfigFileUpdateService);
  private readonly user = inject(SignedInUser);

  /** The file as it is kept; blank when there is no such user. */
  async readUserRecord(usercode: string): Promise<string> {
    return this.reader.queryWhole(forChange(CLOUD), pathOf(usercode));
  }

  async writeUserRecord(usercode: string, file: string, operator = ''): Promise<void> {
    const path = pathOf(usercode);
    const isMade = async () => {
      const kept = decipherUserRecord(await this.readUserRecord(usercode), usercode);
      return kept === decipherUserRecord(file, usercode);
    };
    try {
      await sureChange(() => this.writer.update(CLOUD, operator, path, file), isMade);
    } catch (failure) {
      throw new NotWritten(failure);
    }
  }

  /** Gives the outcome in words. Users who change their own password have to know the present one. */
  async changePassword(usercode: string, password: string, present?: string): Promise<string> {
    const file = await this.readUserRecord(usercode);
    if (!file.trim()) return '后台没有查到用户信息';
    const record = decipherUserRecord(file, usercode);
    if (present !== undefined && passwordRecordOf(record) !== present) return '原密码错误';
    const changed = replacePasswordRecord(record, password);
    await this.writeUserRecord(usercode, encipherUserRecord(changed, usercode));
    await this.user.takePassword(usercode, password);
    return '密码已修改';
  }
}

function pathOf(usercode: string): string {
  const path = usercode && userRecordPath(usercode);
  if (!path) throw new Refusal('', NO_USERCODE);
  return path;
}

export const NO_USERCODE = '用户代码不正确';

class NotWritten extends Error {
  constructor(private readonly reason: unknown) {
    super();
  }

  inWords(failed: string, cut = '后台接收到的数据不全'): string {
    if (!(this.reason instanceof Refusal)) return changeFailureText(this.reason, `${failed}\n`);
    return this.reason.code === '05' ? cut : failed;
  }
}

/** Tells the user whether a file was not changed because it could not be read, or not be written. */
export function tellFailure(
  message: AlertToastPresenter,
  failure: unknown,
  texts: { read: string; write: string; cut?: string },
): Promise<void> {
  if (failure instanceof NotWritten) return message.toast(failure.inWords(texts.write, texts.cut));
  return message.toastWithSeconds(`${texts.read}\n${failureText(failure)}`, 10_000);
}

/** For the `providers` of a page that has the transport. */
export const USER_RECORD_FILE = [ConfigFileQueryService, ConfigFileUpdateService, UserRecordFile];
