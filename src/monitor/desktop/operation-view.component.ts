import { Component, computed, input, linkedSignal, output } from '@angular/core';
import { ChartComponent } from '@core/charts/chart.component';
import { compareOption, pieOption, waterfallOption } from './chart-options';
import { NO_SALE_DATA, SaleData, extremes, parseOperateMapData, waterfall } from './operation-data';

/** The business side: what the sales channels bring in and cost. */
@Component({
  selector: 'app-operation-view',
  imports: [ChartComponent],
  templateUrl: './operation-view.component.html',
  styleUrl: './operation-view.component.scss',
})
export class OperationViewComponent {
  readonly operate_string = input.required<string>();
  readonly manage = output();

  /** A record that can't be read leaves the figures as they were. */
  protected readonly sale_data = linkedSignal<string, SaleData>({
    source: this.operate_string,
    computation: (text, previous) => parseOperateMapData(text) ?? previous?.value ?? NO_SALE_DATA,
  });

  protected readonly income = computed(() => extremes(this.sale_data().income_channel, 'value'));
  protected readonly spending = computed(() => extremes(this.sale_data().income_channel, 'cost'));

  protected readonly charts = computed(() => {
    const { income_channel, total_income, total_cost, cost, compare } = this.sale_data();
    return {
      income: waterfallOption('销售量', waterfall(income_channel, 'value', total_income)),
      spending: waterfallOption('渠道支出量', waterfall(income_channel, 'cost', total_cost)),
      incomeShares: pieOption('销售量分析', income_channel),
      costShares: pieOption('营销投入组成', cost),
      compare: compareOption('销售量与投入量分析', compare),
    };
  });
}
