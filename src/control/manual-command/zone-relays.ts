import { RelayStates, readSwitchStates, switchStateString } from '@core/outputs/relays';
import { ZoneStatusRecord } from './house-status-query.service';

export function isManual({ control_type }: ZoneStatusRecord): boolean {
  return control_type === '1';
}

/** What a damaged record does not tell stays as it was. */
export function relaysOf(record: ZoneStatusRecord, before: RelayStates): RelayStates {
  return {
    switcher: readSwitchStates(record.switcher_status, before.switcher),
    water: readSwitchStates(record.water_status, before.water),
  };
}

/** The zone as it is once it has taken the command. */
export function underManualControl(
  record: ZoneStatusRecord,
  { switcher, water }: RelayStates,
): ZoneStatusRecord {
  return {
    ...record,
    control_type: '1',
    switcher_status: switchStateString(switcher),
    water_status: switchStateString(water),
  };
}
