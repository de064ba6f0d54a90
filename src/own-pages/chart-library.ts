/**
 * What the charts of the client use of their library. Nothing else of it is loaded: a new kind of chart is added here, or
 * to `chart-extras.ts` when few charts need it.
 */
import {
  BarChart,
  type BarSeriesOption,
  type LineSeriesOption,
  PieChart,
  type PieSeriesOption,
} from 'echarts/charts';
import {
  type AriaComponentOption,
  type DataZoomComponentOption,
  DataZoomInsideComponent,
  DataZoomSliderComponent,
  GridComponent,
  type GridComponentOption,
  type LegendComponentOption,
  type TitleComponentOption,
  TooltipComponent,
  type TooltipComponentOption,
} from 'echarts/components';
import { type ComposeOption, type ECharts, init, use } from 'echarts/core';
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
  use([BarChart, PieChart, GridComponent, TooltipComponent, ...zooms, CanvasRenderer]);
  return init(element);
}
