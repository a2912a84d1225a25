import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, input, linkedSignal } from '@angular/core';
import { textsOf } from '../i18n/language';
import { FlowArrowDirective, Point } from './flow-arrow.directive';
import { machineTexts } from './machine.texts';
import { FlowName, MachineStatus, machineView, tankPercent } from './machine-view';

/** The pipes, in the drawing's units, each from its source to where its water goes. */
const PIPES: Record<FlowName, readonly Point[]> = {
  purify: [
    [0, 31],
    [74.5, 31],
    [74.5, 37],
  ],
  return: [
    [14, 6],
    [14, 31],
    [74.5, 31],
    [74.5, 37],
  ],
  circulation: [
    [83, 50],
    [87, 50],
    [87, 61],
    [3, 61],
    [3, 39],
    [66, 39],
  ],
  supply: [
    [83, 50],
    [87, 50],
    [87, 6],
  ],
};

const BOTTLES = ['A', 'B', 'C', 'D', 'E', 'F'];

/** Process diagram of a fertigation machine. It is as wide as its place. */
@Component({
  selector: 'app-machine',
  imports: [FlowArrowDirective, NgTemplateOutlet],
  templateUrl: './machine.component.html',
  styleUrl: './machine.component.scss',
})
export class MachineComponent {
  /** Absent until the machine has answered. */
  readonly status = input<MachineStatus>();

  protected readonly uis = textsOf(machineTexts);
  protected readonly pipes = Object.entries(PIPES).map(([name, way]) => ({
    name: name as FlowName,
    way,
    points: way.join(' '),
  }));

  protected readonly view = computed(() => machineView(this.status()));
  protected readonly running = computed(() => this.status()?.isRun ?? false);

  protected readonly machine_runing_String = computed(
    () => this.uis.machine + (this.status()?.desc ?? ''),
  );

  protected readonly target_title = computed(() => {
    const { mtarget_ec = '0', mtarget_ph = '0' } = this.status() ?? {};
    return `${this.uis.target}:EC${mtarget_ec},pH ${mtarget_ph}`;
  });

  protected readonly readings = computed(() => {
    const status = this.status();
    return [
      { name: this.uis.temp, value: status?.machine_tempreture },
      { name: 'EC', value: status?.machine_ec },
      { name: 'ph', value: status?.machine_ph },
    ];
  });

  protected readonly bottles = computed(() => {
    const { bottles } = this.view();
    const scale = this.status()?.mscale;
    const fertilizers = BOTTLES.map((letter, i) => ({
      name: `${letter}${this.uis.fertilizer}`,
      // A long word would run into the next bottle's.
      caption: this.uis.fertilizer.length > 1 ? letter : `${letter}${this.uis.fertilizer}`,
      on: bottles[i],
      share: scale?.[i] ?? '0',
    }));
    return [
      ...fertilizers,
      { name: this.uis.PH, caption: this.uis.PH, on: bottles[6], share: undefined },
    ];
  });

  /** A level that is no number leaves the water where it was. */
  protected readonly water = linkedSignal<number | undefined, number>({
    source: () => tankPercent(this.status()?.machine_water_high),
    computation: (percent, previous) => percent ?? previous?.value ?? 30,
  });
}
