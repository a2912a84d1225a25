/** Readings as devices send them: temperatures and humidities in tenths. */
export interface Climate {
  temperature: number;
  humidity: number;
  light: number;
  co2: number;
  soilTemperature: number;
  soilHumidity: number;
  soilEc: number;
  soilSalt: number;
  outdoorTemperature: number;
  outdoorHumidity: number;
  outdoorLight: number;
  wind: number;
  /** Vapour pressure deficit in tenths. */
  deficit: number;
  radiation: number;
  photosynthesis: number;
}

export const STILL_CLIMATE: Readonly<Climate> = {
  temperature: 235,
  humidity: 618,
  light: 12000,
  co2: 450,
  soilTemperature: 210,
  soilHumidity: 355,
  soilEc: 120,
  soilSalt: 30,
  outdoorTemperature: 182,
  outdoorHumidity: 555,
  outdoorLight: 20000,
  wind: 25,
  deficit: 12,
  radiation: 300,
  photosynthesis: 500,
};

/** How far a vent of the house stands open: 0 closed, 1 wide open. */
type Opening = number;

/** Returns the climate inside and outside a house. The same moment always gives the same weather. */
export function climateAt(moment: Date, opening: Opening, place: number): Climate {
  const hour = moment.getHours() + moment.getMinutes() / 60 + moment.getSeconds() / 3600;
  const day = Math.floor((moment.getTime() - moment.getTimezoneOffset() * 60_000) / 86_400_000);
  const clouds = 0.35 + 0.25 * Math.sin(day * 1.7) + 0.1 * Math.sin(hour * 2.3 + day);
  const sun = Math.max(0, Math.sin(((hour - 6) / 12) * Math.PI)) * (1 - clouds);
  const outside = 16 + 3 * Math.sin(day / 5) + 5 * Math.sin(((hour - 9) / 12) * Math.PI);
  const warmth = 2 + place * 0.6 + 16 * sun;
  // Air is never still: a sensor shows another value every few seconds, by night too.
  const draught = 0.3 * Math.sin(moment.getTime() / 15_000 + place);
  const inside = outside + warmth * (1 - 0.75 * opening) + draught;
  const humidity = 82 - 1.9 * (inside - 15) - 8 * opening;
  const pressure = 0.61078 * Math.exp((17.27 * inside) / (inside + 237.3));
  return {
    temperature: Math.round(inside * 10),
    humidity: Math.round(Math.min(98, Math.max(25, humidity)) * 10),
    light: Math.round(sun * 55_000),
    co2: Math.round(420 + (sun > 0 ? -40 * sun : 90) * (1 - opening)),
    soilTemperature: Math.round((outside + 4) * 10),
    soilHumidity: Math.round(360 - 40 * sun),
    soilEc: 120,
    soilSalt: 30,
    outdoorTemperature: Math.round(outside * 10),
    outdoorHumidity: Math.round((70 - 20 * sun) * 10),
    outdoorLight: Math.round(sun * 90_000),
    wind: Math.round(15 + 10 * Math.abs(Math.sin(hour + day))),
    deficit: Math.round(pressure * (1 - humidity / 100) * 10),
    radiation: Math.round(sun * 750),
    photosynthesis: Math.round(sun * 1400),
  };
}
