/** What the charts of the client use of their library. Nothing else of it is loaded: a new kind of chart is added here. */
import {
  BarChart,
  type BarSeriesOption,
  LineChart,
  type LineSeriesOption,
  PieChart,
  type PieSeriesOption,
} from 'echarts/charts';
import {
  AriaComponent,
  type AriaComponentOption,
  type DataZoomComponentOption,
  DataZoomInsideComponent,
  DataZoomSliderComponent,
  GridComponent,
  type GridComponentOption,
  LegendPlainComponent,
  type LegendComponentOption,
  TitleComponent,
  type TitleComponentOption,
  TooltipComponent,
  type TooltipComponentOption,
} from 'echarts/components';
import { type ComposeOption, type ECharts, init, use } from 'echarts/core';
import { LabelLayout } from 'echarts/features';
import { CanvasRenderer } from 'echarts/renderers';

export type ChartOptions = ComposeOption<
  | BarSeriesOption
  | LineSeriesOption
  | PieSeriesOption
  | AriaComponentOption
  | DataZoomComponentOption
  | GridComponentOption
  | LegendComponentOption
  | TitleComponentOption
  | TooltipComponentOption
>;

/** A new chart in an element. */
export function createChart(element: HTMLElement): ECharts {
  const zooms = [DataZoomInsideComponent, DataZoomSliderComponent];
  const around = [GridComponent, LegendPlainComponent, TitleComponent, TooltipComponent];
  const extras = [AriaComponent, LabelLayout];
  use([BarChart, LineChart, PieChart, ...around, ...zooms, ...extras, CanvasRenderer]);
  return init(element);
}
