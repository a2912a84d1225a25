import { Injectable, inject } from '@angular/core';
import { FieldCatalog } from '../codec/field-catalog';
import { isErrorReply, packMessage } from '../codec/packed-message';
import { toZlibBase64 } from '../codec/zlib-base64';
import { Device } from '../device';
import { TransportService } from '../transport/transport.service';
import { isAnswerLost } from '../failure';

/** Writes a controller's configuration file, compressed where the controller takes that. */
@Injectable()
export class ConfigUploadService {
  private readonly transport = inject(TransportService);

  /**
   * Resolves with the controller's answer: "Sok" when it took the file, else its reason. `show` is told
   * each step.
   */
  async update(
    device: Device,
    text: string,
    fileName = '',
    show: (step: string) => void = () => undefined,
  ): Promise<string> {
    const { serial, usercode } = device;
    const path = fileName.trim() || `config/auto/${serial}.properties`;
    const pack = (code: string) =>
      packMessage(
        code,
        [FieldCatalog.serial, serial],
        [FieldCatalog.lllllldata, text],
        [FieldCatalog.config_name, path],
        [FieldCatalog.type, '1'],
        [FieldCatalog.usercode, usercode],
      );
    show('检查能否压缩');
    const probe = await this.transport.request(device, '317').catch(() => undefined);
    if (probe !== undefined && !isErrorReply(probe)) {
      show('检查成功,正在压缩上传...');
      return this.send(`316${toZlibBase64(pack('316'))}`, device, '压缩提交失败:');
    }
    show(
      probe === undefined
        ? '不能压缩，正在普通上传，建议联系供应商升级后台系统'
        : '不能压缩，正在进行普通上传，建议联系供应商升级后台系统',
    );
    return this.send(pack('011'), device, '提交失败:');
  }

  private send(message: string, device: Device, failure: string): Promise<string> {
    return this.transport.request(device, message).catch((error) => {
      // A lost answer is passed on unchanged: the caller recognises it and finds out what became of the file.
      throw isAnswerLost(error) ? error : failure + error;
    });
  }
}
