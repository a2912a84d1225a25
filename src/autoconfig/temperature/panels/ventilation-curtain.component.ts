/*
 * Edits one ventilation curtain, spread over tabs. The chosen tab selects the face that is shown
 * and also where an edit of a face goes, while the effects of light and humidity are merged into
 * the curtain itself. Each edit replaces the curtain as a whole through the model, so the parent
 * gets a new object each time.
 */
import { Component, computed, model } from '@angular/core';
import { CurveTableComponent } from '@core/ui/curve-table.component';
import { InputFieldComponent } from '@core/ui/input-field.component';
import { RadioChoiceComponent } from '@core/ui/radio-choice.component';
import { TabsComponent } from '@core/ui/tabs.component';
import { TemperatureCurtain, VentilationCurtainConfig, VentilationFaceConfig } from './ventilation';

/**
 * The first two are also the names of the curtain's faces, and `face` and `changeFace` use them as
 * keys.
 */
export type ParameterTab = 'windward' | 'leeward' | 'light' | 'humidity';

/** How one curtain opens: each face by temperature and wind, some curtains also by light and humidity. */
@Component({
  selector: 'app-ventilation-curtain',
  imports: [CurveTableComponent, InputFieldComponent, TabsComponent, RadioChoiceComponent],
  templateUrl: './ventilation-curtain.component.html',
  styleUrl: './panels.scss',
})
export class VentilationCurtainComponent<Curtain extends VentilationCurtainConfig> {
  readonly curtain = model.required<Curtain>();
  /**
   * Kept by the parent, so the tab can outlast a change of curtain.
   */
  readonly tab = model.required<ParameterTab>();

  protected readonly numbers = FACE_NUMBERS;
  protected readonly openings = OPENINGS;
  protected readonly windInfluences = WIND_INFLUENCES;
  protected readonly lightInfluences = LIGHT_INFLUENCES;
  protected readonly humidityInfluences = HUMIDITY_INFLUENCES;
  protected readonly sources = SOURCES;

  /** The curtain where it also goes by light and humidity. */
  protected readonly withEffects = computed<TemperatureCurtain | undefined>(() => {
    // The wider type lets the `in` test below narrow the curtain, which the type parameter alone
    // would not promise.
    const curtain: VentilationCurtainConfig = this.curtain();
    return 'lightEffect' in curtain ? curtain : undefined;
  });
  /**
   * Without the effects only the two faces remain, so those must stay first in `TABS`.
   */
  protected readonly tabs = computed(() => (this.withEffects() ? TABS : TABS.slice(0, 2)));
  /**
   * Undefined on the tabs for light and humidity, which belong to no face.
   */
  protected readonly face = computed(() => {
    const tab = this.tab();
    return tab === 'windward' || tab === 'leeward' ? this.curtain()[tab] : undefined;
  });

  /**
   * To be called only while a face's tab is open: on 'light' it would add a property of that name
   * to the curtain.
   */
  protected changeFace<K extends keyof VentilationFaceConfig>(
    field: K,
    value: VentilationFaceConfig[K],
  ): void {
    this.curtain.update((curtain) => ({
      ...curtain,
      [this.tab()]: { ...this.face(), [field]: value },
    }));
  }

  /**
   * Replaces whole top-level properties; a nested effect must be passed complete, or its other
   * values are lost.
   */
  protected change(effects: Partial<TemperatureCurtain>): void {
    this.curtain.update((curtain) => ({ ...curtain, ...effects }));
  }
}

const TABS: readonly { value: ParameterTab; text: string }[] = [
  { value: 'windward', text: '迎风面参数' },
  { value: 'leeward', text: '背风面参数' },
  { value: 'light', text: '光照影响' },
  { value: 'humidity', text: '湿度影响' },
];

/**
 * These fields are edited for each face separately, so windward and leeward can differ.
 */
const FACE_NUMBERS = [
  { field: 'lagSeconds', label: '滞后时长', unit: '秒' },
  { field: 'minimumDelaySeconds', label: '最小延时', unit: '秒' },
  { field: 'responsePBand', label: '快慢Pband', unit: '' },
  { field: 'rainMaxOpeningPercent', label: '下雨最大开度', unit: '%' },
] as const;

const OPENINGS = [
  { field: 'temperatureDifferenceC', heading: '温差℃', cell: '温差' },
  { field: 'openingPercent', heading: '开度%', cell: '开度' },
] as const;

const WIND_INFLUENCES = [
  { field: 'windSpeedMps', heading: '风速m/s', cell: '风速' },
  { field: 'influence', heading: '影响度%', cell: '风速影响度' },
  { field: 'maxOpeningPercent', heading: '最大开度%', cell: '风速最大开度' },
] as const;

const LIGHT_INFLUENCES = [
  { field: 'illuminanceLux', heading: '光照lux', cell: '光照' },
  { field: 'influencePercent', heading: '影响度%', cell: '光照影响度' },
] as const;

const HUMIDITY_INFLUENCES = [
  { field: 'humidityPercent', heading: '湿度%', cell: '室外湿度' },
  { field: 'influencePercent', heading: '影响度%', cell: '湿度影响度' },
] as const;

/**
 * The values say whether the light indoors or outdoors counts.
 */
const SOURCES = [
  { value: 'indoor', text: '根据室内光照影响' },
  { value: 'outdoor', text: '根据室外光照影响' },
];
