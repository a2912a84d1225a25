/** A zone's live state as the controller sends it; temperatures and humidities are in tenths. */
export interface ZoneDetail {
  /** "0" automatic, "1" manual, "2" half-automatic */
  mode: string;
  /** "1" while the zone answers its controller */
  communication: string;
  /**
   * Temperature, humidity, CO2, light, then soil temperature, humidity, EC and salt. Of each group the
   * first item is the main value, the second is not read, the single sensors follow.
   */
  groups: string[][];
  values: string[];
  /** In the order of the curtains' numbers. */
  positions: string[];
  /** Two texts of sixteen relay states. */
  relays: string[];
}

const LEAST_GROUPS = 8;

/** Reads a text that begins with "00"; throws when parts of it are missing. */
export function readZoneDetail(text: string): ZoneDetail {
  const [, state, groups, values, positions, relays] = text
    .split('^')
    .map((part) => part.split('#'));
  if (!state || !groups || !values || !positions || !relays) throw new Error('数据不全');
  if (groups.length < LEAST_GROUPS || relays.length < 2) throw new Error('数据不全');
  const [mode = '', communication = ''] = state;
  return {
    mode,
    communication,
    groups: groups.map((group) => group.split('|')),
    values,
    positions,
    relays,
  };
}
