import { Injectable, signal } from '@angular/core';
import { DeviceQuery } from './device-query';
import { StoredBySeries, isTextList, isTextRecord } from './stored-by-series';
import { VISITOR, userTypeOf } from './user-types';

/** The device that the user works on, as text fields mirrored in session storage. */
export interface DeviceSession extends Omit<DeviceQuery, 'local'> {
  /** The last state of its zone that a page has shown. */
  data: string;
}

const NO_DEVICE: DeviceSession = {
  data: '',
  address: '',
  series: '',
  usercode: '',
  serial: '',
  name: '',
  type: '',
};

/** What outlives a page: the user, the device being worked on and its names. */
@Injectable({ providedIn: 'root' })
export class HouseSession {
  /** The signed-in user. The password is held in memory only. */
  basesession = { usercode: '', password: '' };

  /** The controller's runtime state, read again by each load. */
  readonly runtimeProperties = signal<ReadonlyMap<string, string>>(new Map());

  private readonly device = signal<DeviceSession>(NO_DEVICE);
  private readonly relayNames = new StoredBySeries('arr', isTextList, []);
  private readonly deviceNames = new StoredBySeries('device', isTextList, []);
  private readonly variables = new StoredBySeries('vars', isTextRecord, {});
  private readonly valveNames = new StoredBySeries('valves', isTextRecord, {});

  getDevseSsion(): DeviceSession {
    return this.device();
  }

  setDevseSsion(device: Partial<DeviceSession>): void {
    const held = { ...NO_DEVICE };
    for (const field of Object.keys(held) as (keyof DeviceSession)[]) {
      held[field] = device[field] ?? '';
      sessionStorage.setItem(field, held[field]);
    }
    this.device.set(held);
  }

  /** Whether the current device's last sign-in said that this user may only look. */
  isVisitor(series = this.device().series): boolean {
    return userTypeOf(series) === VISITOR;
  }

  /** The current controller's 32 relay names; empty until they are loaded. */
  getSwichName(): readonly string[] {
    return this.relayNames.get(this.device().series);
  }

  setSwichName(names: readonly string[], series = this.device().series): void {
    this.relayNames.set(series, names);
  }

  /** The current controller's 32 device names. */
  getDeviceName(): readonly string[] {
    return this.deviceNames.get(this.device().series);
  }

  setDeviceName(names: readonly string[], series = this.device().series): void {
    this.deviceNames.set(series, names);
  }

  /** Display texts of the variables that the current device's screens show, by variable id. */
  getVars(): Readonly<Record<string, string>> {
    return this.variables.get(this.device().series);
  }

  setVars(vars: Readonly<Record<string, string>>, series = this.device().series): void {
    this.variables.set(series, vars);
  }

  /** Valve names of one fertigation machine, by "board_index". */
  getValvesName(series: string): Readonly<Record<string, string>> {
    return this.valveNames.get(series);
  }

  setValvesName(names: Readonly<Record<string, string>>, series: string): void {
    this.valveNames.set(series, names);
  }
}
