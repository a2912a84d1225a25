import { SENSOR_FAULT } from '@core/services/zone-queries';
import { fromScaled } from '@core/numbers';
import { Texts } from '@core/i18n/language';
import { ZoneStatusRecord } from './house-status-query.service';
import { manualCommand } from './manual-command.texts';

interface ZoneReading {
  label: string;
  value: string;
  unit: string;
}

/** The readings of a zone; each is empty until the zone has been read. */
export function zoneReadings(
  record: Pick<ZoneStatusRecord, 'temprature' | 'wet' | 'light'> | undefined,
  uis: Texts<typeof manualCommand>,
): ZoneReading[] {
  const reading = (label: string, text: string | undefined, scale: number, unit: string) => {
    if (text === undefined) return { label, value: '', unit: '' };
    const value = text === SENSOR_FAULT ? '' : fromScaled(text || '0', scale);
    return value === '' ? { label, value: uis.info1, unit: '' } : { label, value, unit };
  };
  return [
    reading(uis.temp, record?.temprature, 10, '℃'),
    reading(uis.wet, record?.wet, 10, '%'),
    reading(uis.light, record?.light, 1, 'lux'),
  ];
}
