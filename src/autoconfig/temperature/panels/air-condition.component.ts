/*
 * Shows one of two device panels for the selected period, or none. The device comes from a choice
 * field where the edition has a tab of its own, or else from an action sheet; both ways end in
 * show, which sets the two visibility signals. Further signals decide whether a panel exists at
 * all, so that hiding it need not destroy it. With no period selected, both panels are removed.
 */
import {
  Component,
  DestroyRef,
  ElementRef,
  Injector,
  Signal,
  afterNextRender,
  inject,
  linkedSignal,
} from '@angular/core';
import { ActionSheetController } from '@ionic/angular/action-sheet-controller';
import { ChoiceComponent } from '@core/ui/choice.component';
import { ConfigStore } from '../../store/config-store';
import { ControlModes } from '../control-modes';
import { PeriodEditor } from '../period-editor';
import { AirConditionerComponent } from './air-conditioner.component';
import { FrequencyFanComponent } from './frequency-fan.component';
import { perOpening } from './per-opening';
import { PANEL_POLICIES } from './policies';

const DEVICES = [
  { value: 'infraredAirConditioner', text: '红外空调' },
  { value: 'frequencyFan', text: '变频风机' },
] as const;

type AirConditionConfigType = (typeof DEVICES)[number]['value'] | '';

/**
 * What the selected period drives beside its rules. Hide it while it is not wanted: it holds what is typed.
 * In the standard edition a button opens it by `showAcMenu`.
 */
@Component({
  selector: 'app-air-condition',
  imports: [AirConditionerComponent, ChoiceComponent, FrequencyFanComponent],
  template: `
    @if (periods.selected() !== undefined) {
      @if (hasOwnTab) {
        <section class="card">
          <app-choice
            label="设备类型"
            placeholder="请选择"
            [choices]="devices"
            [value]="
              isShowRedAc() ? devices[0].value : isShowFrequencyFan() ? devices[1].value : ''
            "
            (chosen)="show($event)"
          />
        </section>
      }
      @if (wasFrequencyFanShown()) {
        <app-frequency-fan
          [hidden]="!isShowFrequencyFan() || !periods.isOpen() || modes.mode() !== '0'"
          (closed)="isShowFrequencyFan.set(false)"
        />
      }
      @if (wasRedAcShown()) {
        <app-air-conditioner [hidden]="!isShowRedAc()" (closed)="isShowRedAc.set(false)" />
      }
    }
  `,
  styleUrl: './panels.scss',
})
export class AirConditionComponent {
  private readonly store = inject(ConfigStore);
  private readonly sheets = inject(ActionSheetController);
  private readonly destroyed = inject(DestroyRef);
  private readonly injector = inject(Injector);
  private readonly element: HTMLElement = inject(ElementRef).nativeElement;
  protected readonly periods = inject(PeriodEditor);
  protected readonly modes = inject(ControlModes);

  protected readonly devices = DEVICES;
  protected readonly hasOwnTab = PANEL_POLICIES[this.store.edition].hasOwnTab;
  /**
   * Without a tab of its own, the panel is open from the start when the period's irachow holds
   * something other than '0'. With one, it waits for the choice.
   */
  protected readonly isShowRedAc = perOpening(
    (period) => !this.hasOwnTab && !['', '0'].includes(this.store.get(`${period}irachow`) ?? ''),
  );
  protected readonly wasRedAcShown = lasting(this.isShowRedAc);
  /**
   * No stored key opens this panel: it takes over the state from before, or starts hidden where
   * there is a tab of its own.
   */
  protected readonly isShowFrequencyFan = perOpening<boolean>(
    (_, before) => !this.hasOwnTab && !!before,
  );
  /** With a tab of its own it reads the period anew each time it is chosen. */
  protected readonly wasFrequencyFanShown = this.hasOwnTab
    ? this.isShowFrequencyFan
    : lasting(this.isShowFrequencyFan);

  async showAcMenu(): Promise<void> {
    const sheet = await this.sheets.create({
      header: '空调控制',
      buttons: [
        ...DEVICES.map(({ value, text }) => ({ text, data: value })),
        { text: '取消', role: 'cancel' },
      ],
    });
    // If the component goes away while the sheet is open, the sheet is closed with it. Calling
    // forget takes this handler back once the sheet is gone.
    const forget = this.destroyed.onDestroy(() => void sheet.dismiss());
    await sheet.present();
    const { data: device } = await sheet.onDidDismiss<AirConditionConfigType>();
    forget();
    // Cancelling brings no device, and the panels stay as they were.
    if (!device) return;
    this.show(device);
    // A panel shown for the first time exists only after the next rendering, so scrolling has to
    // wait for it. The injector is passed because the injection context is lost after the awaits.
    afterNextRender(() => this.element.scrollIntoView({ behavior: 'smooth', block: 'center' }), {
      injector: this.injector,
    });
  }

  protected show(device: AirConditionConfigType): void {
    this.isShowRedAc.set(device === 'infraredAirConditioner');
    this.isShowFrequencyFan.set(device === 'frequencyFan');
  }
}

/** A panel stays once it was shown: it holds what is typed. */
function lasting(isShown: Signal<boolean>): Signal<boolean> {
  // Turns from false to true once and does not go back: for false, true, false it gives false,
  // true, true.
  return linkedSignal<boolean, boolean>({
    source: isShown,
    computation: (isShown, previous) => isShown || !!previous?.value,
  });
}
