import { Injector } from '@angular/core';
import { EMPTY_SWITCH_CODE } from '@core/outputs/device-switch-code';
import { ConfigStore } from '../../store/config-store';
import { filledStore } from '../../store/testing/filled-store';
import { pageInjector } from '../../store/testing/page-injector';
import { ControlModes } from '../control-modes';
import { PeriodEditor } from '../period-editor';
import { PERIODS, periodBlock } from '../periods';
import { rulesOf } from '../temperature-rules';

/** Periods by their starts, each with the start temperatures of its rules in °C. */
type Schedule = Readonly<Record<string, readonly number[]>>;

/**
 * The page over a store with that schedule. The fan of each period starts at its hour and the outputs of each
 * rule spell its temperature: so it is seen what belongs to whom.
 */
export function openSchedule(edition: ConfigStore['edition'], schedule: Schedule) {
  const store = filledStore(edition, '');
  store.edit((draft) => {
    draft.set('rule.1.groupsize', Object.keys(schedule).length);
    Object.entries(schedule).forEach(([start, temperatures], i) => {
      const period = periodBlock(i + 1);
      draft.set(`${period}start`, start);
      draft.set(`${period}target_temperature`, Number(start.slice(0, 2)));
      draft.set(`${period}rule.size`, temperatures.length);
      temperatures.forEach((temperature, j) => {
        const rule = `${period}rule.${j + 1}.`;
        const values = { value: temperature * 10, cancelvalue: 10, standardwet: 0 };
        const others = { wetcancelvalue: 0, dev: codeOf(temperature), pidenabled: 0 };
        for (const [key, value] of Object.entries({ ...values, ...others })) {
          draft.set(rule + key, value);
        }
      });
    });
  });
  const said: string[] = [];
  const injector = Injector.create({
    parent: pageInjector(store, said),
    providers: [
      { provide: ControlModes, useFactory: () => new ControlModes() },
      { provide: PeriodEditor, useFactory: () => new PeriodEditor() },
    ],
  });
  const periods = injector.get(PeriodEditor);
  return { store, said, periods, rules: periods.rules, modes: injector.get(ControlModes) };
}

/** In the places that no form shows. */
export const codeOf = (temperature: number) =>
  EMPTY_SWITCH_CODE.slice(0, 28) + String(temperature).padStart(4, '0');

/** The whole schedule, a line for each period: "06:00:00, fan 6: 20 28". */
export function told(store: ConfigStore): string[] {
  return Array.from({ length: store.count(PERIODS) }, (_, i) => {
    const period = periodBlock(i + 1);
    const rules = Array.from({ length: store.count(rulesOf(i + 1)) }, (_, j) => {
      return ` ${Number(store.get(`${period}rule.${j + 1}.value`)) / 10}`;
    });
    const fan = store.get(`${period}target_temperature`) ?? 'none';
    return `${store.get(`${period}start`)}, fan ${fan}:${rules.join('')}`;
  });
}
