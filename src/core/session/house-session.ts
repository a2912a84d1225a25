import { Injectable, Signal, signal } from '@angular/core';
import { DeviceQuery } from './device-query';
import { PropertyStore } from './property-store';
import { isTextList, isTextRecord, readStoredJson } from './stored-json';
import { VISITOR, userTypeOf } from './user-types';

/** The device that the user works on, as text fields mirrored in session storage. */
export interface DeviceSession {
  data: string;
  address: string;
  series: string;
  usercode: string;
  serial: string;
  name: string;
  type: string;
}

const DEVICE_FIELDS = ['data', 'address', 'series', 'usercode', 'serial', 'name', 'type'] as const;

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

  /** The standard edition's configuration being edited. */
  readonly dev_config = new PropertyStore('dev_config');

  /** The controller's runtime state, read again by each load. */
  readonly runtimeProperties = signal<ReadonlyMap<string, string>>(new Map());

  private readonly device = signal<DeviceSession>(NO_DEVICE);
  private readonly relayNames = storedList('arr');
  private readonly deviceNames = storedList('device');
  private readonly variables = signal<Record<string, string> | undefined>(undefined);
  private readonly valves = new Map<string, Record<string, string>>();

  getDevseSsion(): DeviceSession {
    return this.device();
  }

  setDevseSsion(device: Partial<DeviceQuery> & { data?: string }): void {
    const held = { ...NO_DEVICE };
    for (const field of DEVICE_FIELDS) {
      held[field] = device[field] ?? '';
      sessionStorage.setItem(field, held[field]);
    }
    this.device.set(held);
  }

  /** Whether the current device's last sign-in said that this user may only look. */
  isVisitor(series = this.device().series): boolean {
    return userTypeOf(series) === VISITOR;
  }

  /** The controller's 32 relay names. */
  getSwichName(): readonly string[] {
    return this.relayNames.names();
  }

  setSwichName(names: readonly string[]): void {
    this.relayNames.store(names);
  }

  /** The controller's 32 device names. */
  getDeviceName(): readonly string[] {
    return this.deviceNames.names();
  }

  setDeviceName(names: readonly string[]): void {
    this.deviceNames.store(names);
  }

  /** Display texts of the variables that screens show, by variable id. */
  getVars(): Readonly<Record<string, string>> {
    return this.variables() ?? readStoredJson(sessionStorage, 'vars', isTextRecord) ?? {};
  }

  setVars(vars: Record<string, string>): void {
    sessionStorage.setItem('vars', JSON.stringify(vars));
    this.variables.set(vars);
  }

  /** Valve names of one fertigation machine, by "board_index". */
  getValvesName(series: string): Readonly<Record<string, string>> {
    let names = this.valves.get(series);
    if (!names) {
      names = readStoredJson(sessionStorage, `valves${series}`, isTextRecord) ?? {};
      this.valves.set(series, names);
    }
    return names;
  }

  setValvesName(names: Record<string, string>, series: string): void {
    this.valves.set(series, names);
    sessionStorage.setItem(`valves${series}`, JSON.stringify(names));
  }
}

function storedList(key: string): {
  names: Signal<readonly string[]>;
  store(names: readonly string[]): void;
} {
  const names = signal<readonly string[]>(readStoredJson(sessionStorage, key, isTextList) ?? []);
  return {
    names: names.asReadonly(),
    store: (list) => {
      sessionStorage.setItem(key, JSON.stringify(list));
      names.set([...list]);
    },
  };
}
