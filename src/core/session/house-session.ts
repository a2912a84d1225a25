import { Injectable } from '@angular/core';
import { Device, Peer } from '../device';
import { StoredByDevice, isTextList, isTextRecord } from './stored-by-device';
import { GUEST, VISITOR, userTypeOf } from './user-types';

/** What outlives a page: the signed-in user, and what devices have told of themselves. */
@Injectable({ providedIn: 'root' })
export class HouseSession {
  /** The signed-in user. The password is held in memory only. */
  basesession = { usercode: '', password: '' };

  private readonly relayNames = new StoredByDevice('arr', isTextList, []);
  private readonly deviceNames = new StoredByDevice('device', isTextList, []);
  private readonly variables = new StoredByDevice('vars', isTextRecord, {});
  private readonly valveNames = new StoredByDevice('valves', isTextRecord, {});

  /**
   * Returns whether the device's user may only look. The device has said so at the last sign-in; the guest account
   * of fertigation machines is known by its user code alone.
   */
  isVisitor(device: Device): boolean {
    return userTypeOf(device) === VISITOR || device.usercode === GUEST;
  }

  /** The controller's 32 relay names; empty until they are loaded. */
  getSwichName(device: Peer): readonly string[] {
    return this.relayNames.get(device);
  }

  setSwichName(device: Peer, names: readonly string[]): void {
    this.relayNames.set(device, names);
  }

  /** The controller's 32 device names. */
  getDeviceName(device: Peer): readonly string[] {
    return this.deviceNames.get(device);
  }

  setDeviceName(device: Peer, names: readonly string[]): void {
    this.deviceNames.set(device, names);
  }

  /** Display texts of the variables that the device's screens show, by variable id. */
  getVars(device: Peer): Readonly<Record<string, string>> {
    return this.variables.get(device);
  }

  setVars(device: Peer, vars: Readonly<Record<string, string>>): void {
    this.variables.set(device, vars);
  }

  /** Valve names of a fertigation machine, by "board_index". */
  getValvesName(machine: Peer): Readonly<Record<string, string>> {
    return this.valveNames.get(machine);
  }

  setValvesName(machine: Peer, names: Readonly<Record<string, string>>): void {
    this.valveNames.set(machine, names);
  }
}
