import { Injectable, inject } from '@angular/core';
import { FieldCatalog } from '../codec/field-catalog';
import { isErrorReply, packMessage } from '../codec/packed-message';
import { toZlibBase64 } from '../codec/zlib-base64';
import { TransportService } from '../transport/transport.service';
import { ProgressOverlay } from '../ui/progress-overlay';

/** Writes a controller's configuration file, compressed where the controller takes that. */
@Injectable()
export class ConfigUploadService {
  private readonly transport = inject(TransportService);
  private readonly overlay = inject(ProgressOverlay);

  /** Resolves with the controller's answer: "Sok" when it took the file, else its reason. */
  update(
    series: string,
    serial: string,
    usercode: string,
    text: string,
    fileName = '',
  ): Promise<string> {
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
    return this.overlay.during('检查能否压缩', async (show) => {
      const plain = pack('011');
      const probe = await this.transport.request('317', { series }).catch(() => undefined);
      if (probe !== undefined && !isErrorReply(probe)) {
        show('检查成功,正在压缩上传...');
        return this.send(`316${toZlibBase64(pack('316'))}`, series, '压缩提交失败:');
      }
      show(
        probe === undefined
          ? '不能压缩，正在普通上传，建议联系供应商升级后台系统'
          : '不能压缩，正在进行普通上传，建议联系供应商升级后台系统',
      );
      return this.send(plain, series, '提交失败:');
    });
  }

  private send(message: string, series: string, failure: string): Promise<string> {
    return this.transport.request(message, { series }).catch((error) => {
      throw failure + error;
    });
  }
}
