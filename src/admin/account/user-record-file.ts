import { Injectable, inject } from '@angular/core';
import { Refusal } from '@core/codec/packed-message';
import { CLOUD } from '@core/device';
import { ConfigFileQueryService, ConfigFileUpdateService } from '@core/services/config-files';
import { decipherUserRecord, userRecordPath } from '@core/session/user-record';
import { sureChange } from '@core/sure-change';
import {
  AlertToastPresenter,
  changeFailureText,
  failureText,
} from '@core/ui/alert-toast-presenter';

/** The files in which the cloud keeps its users, each open to the user's code only. */
@Injectable()
export class UserRecordFile {
  private readonly reader = inject(ConfigFileQueryService);
  private readonly writer = inject(ConfigFileUpdateService);

  /** The file as it is kept; blank when there is no such user. */
  async readUserRecord(usercode: string): Promise<string> {
    return this.reader.queryWhole(CLOUD, pathOf(usercode));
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
