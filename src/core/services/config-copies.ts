import { Injectable, inject } from '@angular/core';
import { FieldCatalog as F } from '../codec/field-catalog';
import { packMessage, replyBody, responseCodeOf } from '../codec/packed-message';
import { HouseSession } from '../session/house-session';
import { TransportService } from '../transport/transport.service';
import { ProgressOverlay } from '../ui/progress-overlay';

export interface CopyReply {
  /** "00" is done; with any other code `text` is no configuration. */
  responseCode: string;
  text: string;
}

const OPTION = { list: '0', load: '1', delete: '2', save: '3' } as const;

/** "code", response code and the six digits of the length */
const HEAD_LENGTH = 11;

/** Configurations of the current device kept under names; they are told apart by the message. */
abstract class ConfigCopies {
  private readonly transport = inject(TransportService);
  private readonly session = inject(HouseSession);
  private readonly overlay = inject(ProgressOverlay);

  protected abstract readonly messagecode: '046' | '048';

  async list(): Promise<string[]> {
    const { responseCode, text } = await this.process('list');
    if (responseCode !== '00') throw text || `code=${responseCode}`;
    return text.split('^').filter((name) => name !== '');
  }

  load(name: string): Promise<CopyReply> {
    return this.process('load', name);
  }

  delete(name: string): Promise<CopyReply> {
    return this.process('delete', name);
  }

  /** A copy of that name is replaced. */
  save(name: string, configuration: string): Promise<CopyReply> {
    return this.process('save', name, configuration);
  }

  private process(option: keyof typeof OPTION, name = '', text = ''): Promise<CopyReply> {
    const { series, usercode, serial } = this.session.getDevseSsion();
    return this.overlay.during('正在上传到后台', async () => {
      const message = packMessage(
        this.messagecode,
        [F.usercode, usercode],
        [F.serial, serial],
        [F.option, OPTION[option]],
        [F.lldata, name],
        [F.lllllldata, text],
      );
      const body = replyBody(await this.transport.request(message, { series }));
      return { responseCode: responseCodeOf(body), text: body.slice(HEAD_LENGTH) };
    });
  }
}

@Injectable()
export class CloudConfigService extends ConfigCopies {
  protected readonly messagecode = '046';
}

@Injectable()
export class EnterpriseTemplateService extends ConfigCopies {
  protected readonly messagecode = '048';
}
