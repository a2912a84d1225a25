/*
 * Builds the address of a machine's own page for a frame and supplies fixed sample figures for the
 * charts around it. Only `page` depends on the `machine` input; gauges, pie, lines and valves are
 * made once and are the same for every machine.
 */
import { Component, computed, input } from '@angular/core';
import { ChartComponent } from '@core/charts/chart.component';
import { FrameComponent } from '@core/ui/frame.component';
import { withQuery } from '@core/ui/safe-address';
import { gaugeOption, lineOption, pieOption } from './chart-options';
import { DashboardSite } from './sites';

/**
 * One label for each of the four values in the lines below; the lengths must match.
 */
const TIMES = ['10:10', '10:20', '10:30', '10:40'];

/** A fertigation machine's own page, beside a sample of the figures that a machine gathers. */
@Component({
  selector: 'app-fertigation-panel',
  imports: [ChartComponent, FrameComponent],
  templateUrl: './fertigation-panel.component.html',
  styleUrl: './fertigation-panel.component.scss',
})
export class FertigationPanelComponent {
  /** Without one nothing is shown, but what its page tells the machine goes on. */
  readonly machine = input<DashboardSite>();

  /**
   * Cuts the current route off at the hash and puts the machine page's route there, so the frame
   * loads this same app. Without a machine the address is empty.
   */
  protected readonly page = computed(() => {
    const machine = this.machine();
    if (!machine) return '';
    const { address, series, user } = machine;
    const app = location.href.split('#')[0];
    return withQuery(`${app}#/fertilizer`, { address, series, usercode: user });
  });

  protected readonly gauges = [
    { label: 'EC', option: gaugeOption('ec', 1.5) },
    { label: 'pH', option: gaugeOption('ph', 5.6) },
    { label: '温度', option: gaugeOption('temperature', 25.5) },
  ];

  /**
   * Colours go by position: the third, red, belongs to `灌溉错误`.
   */
  protected readonly irrigation = pieOption(
    '灌溉统计',
    [
      { name: '未灌溉', value: 20 },
      { name: '已灌溉', value: 10 },
      { name: '灌溉错误', value: 0 },
    ],
    ['#1afffd', '#00ff00', '#ff0000'],
  );

  protected readonly lines = [
    { label: 'EC', option: lineOption('EC', TIMES, [1.52, 1.55, 1.56, 1.52], 'EC') },
    { label: 'PH', option: lineOption('PH', TIMES, [5.6, 5.5, 5.6, 5.5], 'PH') },
  ];

  /**
   * Index 5 is the sixth valve, `六号电磁阀`, the only one shown open.
   */
  protected readonly valves = ['一', '二', '三', '四', '五', '六', '七', '八', '九'].map(
    (number, i) => ({ name: `${number}号电磁阀`, open: i === 5 }),
  );
}
