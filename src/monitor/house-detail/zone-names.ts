import { Injectable, inject } from '@angular/core';
import { Device } from '@core/device';
import { textsOf } from '@core/i18n/language';
import { CURTAINS } from '@core/outputs/outputs';
import { RELAYS } from '@core/outputs/relays';
import { nameCache, readKeptNames } from '@core/services/name-cache';
import { ControllerNames, NameConfigService, NameFile } from '@core/services/name-config';
import { HouseSession } from '@core/session/house-session';
import { failureText, isGivenUp } from '@core/failure';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { device_detail, variable_labels } from './house-detail.texts';

/** The series whose name file serves controllers without names of their own. */
const DEFAULT_SERIES = '10000000';

/** Returns the labels of variables on screens, by memory key. The name file may add some and replace others. */
export function variableNames(names: ControllerNames & Partial<NameFile>): Record<string, string> {
  const relays = RELAYS.map(({ memoryKey, nameIndex }) => [memoryKey, names.relays[nameIndex]]);
  const curtains = CURTAINS.map((curtain) => [curtain.memoryKey, names.devices[curtain.nameIndex]]);
  const named = [...relays, ...curtains].map(([key, name]) => [key, name ?? '']);
  return { ...Object.fromEntries(named), ...textsOf(variable_labels), ...names.vars };
}

/** Reads the names that another page has handed over in the address. Some pages encode them twice. */
export function readHandedNames(text: string | null): ControllerNames | undefined {
  if (!text) return undefined;
  try {
    return readKeptNames(decodeURIComponent(text)) ?? readKeptNames(text);
  } catch {
    return readKeptNames(text);
  }
}

/** Brings a controller's names into the session, from the nearest source that has them. */
@Injectable()
export class ZoneNames {
  private readonly query = inject(NameConfigService);
  private readonly session = inject(HouseSession);
  private readonly message = inject(AlertToastPresenter);

  async load(device: Device, handedOver: string | null): Promise<void> {
    // The cache comes first: names in the page's address stay there even when they have been changed since.
    const near = nameCache.read(device) ?? readHandedNames(handedOver);
    const names = near ?? (await this.readFile(device));
    this.session.setVars(device, variableNames(names ?? { relays: [], devices: [] }));
    if (names) this.query.feedNames(device, names);
  }

  private async readFile(device: Device): Promise<NameFile | undefined> {
    try {
      return await this.query.queryNameFile(device);
    } catch (failure) {
      if (isGivenUp(failure)) return undefined;
      console.warn(`查询变量数据失败:${failureText(failure)}，尝试使用默认配置`);
      try {
        return await this.query.queryNameFile({ ...device, series: DEFAULT_SERIES });
      } catch {
        void this.message.toast(textsOf(device_detail).namesError + failureText(failure));
        return undefined;
      }
    }
  }
}
