/*
 * Ties the ventilation settings of the selected period to the store. `savedSettings` is given a
 * reader and a writer; edits are gathered in `config` through `change`, and `write` puts them into
 * the draft after the check has found no fault. Reading, checking and storing follow the rules in
 * `ventilation.ts`, so the class adds the choice of period, the messages and the wording. The
 * tables below the class refer to fields by their keys in `VentilationConfig`, so a key renamed
 * there must be renamed here, too.
 */
import { Component, inject } from '@angular/core';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { ChoiceComponent } from '@core/ui/choice.component';
import { PhraseFieldComponent } from '@core/ui/phrase-field.component';
import { TickComponent } from '@core/ui/tick.component';
import { TabsComponent } from '@core/ui/tabs.component';
import { ConfigPage } from '../../config-page';
import { ConfigStore } from '../../store/config-store';
import { PeriodEditor } from '../period-editor';
import { periodBlock } from '../periods';
import { LightInfluenceComponent } from './light-influence.component';
import { perOpening, savedSettings } from './per-opening';
import {
  VentilationConfig,
  newHumidityCurtain,
  newTemperatureCurtain,
  readVentilation,
  ventilationFault,
  writeVentilation,
} from './ventilation';
import { VentilationCurtainsComponent } from './ventilation-curtains.component';

/**
 * How the selected period holds its temperature and humidity with curtains. Hide it while another tab is
 * shown: it holds what is typed until `save`.
 */
@Component({
  selector: 'app-ventilation',
  imports: [
    ChoiceComponent,
    TabsComponent,
    LightInfluenceComponent,
    PhraseFieldComponent,
    TickComponent,
    VentilationCurtainsComponent,
  ],
  templateUrl: './ventilation.component.html',
  styleUrl: './panels.scss',
})
export class VentilationComponent {
  private readonly store = inject(ConfigStore);
  private readonly page = inject(ConfigPage);
  private readonly periods = inject(PeriodEditor);
  private readonly message = inject(AlertToastPresenter);

  private readonly settings = savedSettings(
    (period) => readVentilation(this.store, period),
    (config) => this.write(config),
  );
  protected readonly config = this.settings.edit;
  readonly save = this.settings.save;
  protected readonly tabs = [
    { value: 'temperature', text: '温度设置' },
    { value: 'humidity', text: '湿度设置' },
  ] as const;
  protected readonly tab = perOpening<'temperature' | 'humidity'>(() => 'temperature');

  /**
   * A template reaches only the members of its class, so the module's constants are handed on
   * here. They may stand below the class because these initializers run when a component is
   * created, after the module has been evaluated.
   */
  protected readonly entryNumbers = ENTRY_NUMBERS;
  protected readonly temperatureNumbers = TEMPERATURE_NUMBERS;
  protected readonly humidityNumbers = HUMIDITY_NUMBERS;
  protected readonly lowHumidityModes = LOW_HUMIDITY_MODES;
  protected readonly newTemperatureCurtain = newTemperatureCurtain;
  protected readonly newHumidityCurtain = newHumidityCurtain;

  protected change<G extends keyof VentilationConfig, F extends keyof VentilationConfig[G]>(
    group: G,
    field: F,
    value: VentilationConfig[G][F],
  ): void {
    // Copies the config and the one group, and keeps the other groups as the same objects. Writing
    // into the old object would leave the reference as it was, and a signal would then tell nobody
    // of the change.
    this.config.update((config) => ({ ...config, [group]: { ...config[group], [field]: value } }));
  }

  private write(config: VentilationConfig): boolean {
    const period = this.periods.selected();
    // A missing period has a fault of its own, so the second condition below serves the type
    // checker: after it, `period` is a number.
    const fault = period === undefined ? '请选择需要保存通风设置的时间' : ventilationFault(config);
    if (fault !== undefined || period === undefined) {
      void this.message.toast(fault);
      return false;
    }
    const block = periodBlock(period);
    // `writeVentilation` stores values whatever their faults, so the check above has to come
    // first. If the page does not save, the caller gets `false` and no success is announced.
    if (!this.page.save((draft) => writeVentilation(draft, block, config))) return false;
    void this.message.toast('通风设置保存成功');
    return true;
  }
}

const ENTRY_NUMBERS = [
  [
    {
      field: 'forcedCoolingStartTemperatureC',
      before: '强制降温从',
      name: '强制降温开始温度',
      after: '℃开始',
    },
  ],
  [
    {
      field: 'forcedHeatingStartTemperatureC',
      before: '强制升温从',
      name: '强制升温开始温度',
      after: '℃开始',
    },
  ],
  [
    { field: 'indoorTemperatureAboveC', before: '气温大于', name: '气温大于', after: '℃' },
    { field: 'indoorTemperatureBelowC', before: '小于', name: '小于', after: '℃' },
  ],
] as const;

const TEMPERATURE_NUMBERS = [
  { field: 'targetTemperatureC', before: '最佳温度', name: '最佳温度', after: '℃' },
  { field: 'deadbandC', before: '+-', name: '温度不调节范围', after: '℃ 不调节' },
] as const;

/**
 * Each `name` is also the label of that field in `ventilation.ts`, so a refusal such as
 * "湿度不调节范围必须是有效数字" can be matched to its input. The upper temperature has an empty `before`,
 * because the "到" after the lower one leads on to it.
 */
const HUMIDITY_NUMBERS = [
  [
    { field: 'targetRelativeHumidityPercent', before: '最佳湿度', name: '最佳湿度', after: '%' },
    { field: 'deadbandPercent', before: '+-', name: '湿度不调节范围', after: '% 不调节' },
  ],
  [
    { field: 'priorityTemperatureMinC', before: '温度在', name: '湿度优先温度下限', after: '℃ 到' },
    { field: 'priorityTemperatureMaxC', before: '', name: '湿度优先温度上限', after: '℃ 优先湿度' },
  ],
  [
    {
      field: 'lockSeconds',
      before: '湿度用幕布调整之后，锁定',
      name: '湿度调整锁定时长',
      after: '秒',
    },
  ],
] as const;

/**
 * The values must be those that `oneOf` accepts for `lowHumidityControlMode`; another one would be
 * refused on saving.
 */
const LOW_HUMIDITY_MODES = [
  { value: '0', text: '0-湿度低开加湿' },
  { value: '1', text: '1-湿度低调幕布' },
];
