import { Injectable, inject } from '@angular/core';
import { FieldCatalog as F } from '../codec/field-catalog';
import { acceptedReply, fileOf, packMessage, wholeFileOf } from '../codec/packed-message';
import { Device } from '../device';
import { TransportService } from '../transport/transport.service';

const OPTION = { list: '0', load: '1', delete: '2', save: '3' } as const;

/** Copies of a device's configuration, stored under names. Each collection of copies has its own message code. */
abstract class ConfigCopies {
  private readonly transport = inject(TransportService);

  protected abstract readonly messagecode: '046' | '048';

  async list(device: Device): Promise<string[]> {
    const names = await this.process(device, 'list');
    return names.split('^').filter((name) => name !== '');
  }

  async load(device: Device, name: string): Promise<string> {
    return this.process(device, 'load', name);
  }

  async delete(device: Device, name: string): Promise<void> {
    await this.process(device, 'delete', name);
  }

  /** Stores the configuration. A copy that has the same name is replaced. */
  async save(device: Device, name: string, configuration: string): Promise<void> {
    await this.process(device, 'save', name, configuration);
  }

  private async process(
    device: Device,
    option: keyof typeof OPTION,
    name = '',
    text = '',
  ): Promise<string> {
    const message = packMessage(
      this.messagecode,
      [F.usercode, device.usercode],
      [F.serial, device.serial],
      [F.option, OPTION[option]],
      [F.lldata, name],
      [F.lllllldata, text],
    );
    const reply = await this.transport.request(device, message);
    const answer = acceptedReply(reply, this.messagecode, F.lllllldata);
    // Only a whole copy may be loaded: half of one would take the place of a whole configuration.
    return option === 'list' || option === 'load' ? wholeFileOf(answer) : fileOf(answer);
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
