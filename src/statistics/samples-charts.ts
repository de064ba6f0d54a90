/** Charts of further kinds, with fixed figures. */
import type { ToolboxComponentOption } from 'echarts/components';
import type { ChartOptions } from '@/own-pages/chart-library';
import { themeColour } from '@/own-pages/chart-parts';

/**
 * The three lists go together by place: Monday has 120 visitors and a rate of 12. A day added to
 * one needs a figure in the others.
 */
const days = ['周一', '周二', '周三', '周四', '周五', '周六', '周日'];
const visitors = [120, 200, 150, 80, 70, 110, 130];
const rates = [12, 21, 16, 9, 8, 12, 14];

const grid = { top: '16%', left: '4%', right: '4%', bottom: '4%', containLabel: true };
/**
 * A function, so that the colour is asked for when a chart is built and not once when the module
 * loads.
 */
const dashed = () => ({ lineStyle: { type: 'dashed' as const, color: themeColour('--line') } });

/**
 * Five steps whatever the maximum: 250 gives steps of 50, and 25 gives steps of 5. The lines of
 * both axes therefore fall on the same heights.
 */
const axis = (max: number, unit: string) => ({
  type: 'value' as const,
  min: 0,
  max,
  interval: max / 5,
  axisLabel: { formatter: `{value} ${unit}` },
  splitLine: dashed(),
});

/** Columns on one axis, and a line on another. */
export function zxCharts(): ChartOptions {
  const toolbox: ToolboxComponentOption = {
    feature: {
      dataView: { readOnly: false },
      magicType: { type: ['line', 'bar'] },
      restore: {},
      saveAsImage: {},
    },
  };
  // The larger top margin leaves room for the legend and the tools above the columns. The line has
  // yAxisIndex 1 and is measured on the axis up to 25; on the first it would lie almost flat.
  return {
    toolbox,
    grid: { ...grid, top: '24%' },
    legend: { left: 0, top: 0 },
    tooltip: { trigger: 'axis', axisPointer: { type: 'cross' }, confine: true },
    xAxis: { type: 'category', data: days },
    yAxis: [axis(250, '人'), axis(25, '%')],
    series: [
      { type: 'bar', name: '客户', data: visitors, itemStyle: { borderRadius: [8, 8, 0, 0] } },
      { type: 'line', name: '成交率', data: rates, yAxisIndex: 1, symbol: 'circle', symbolSize: 8 },
    ],
  } as ChartOptions;
}

/** A smooth line over an area that fades out. */
export function lineYinChart(): ChartOptions {
  const colour = themeColour('--brand');
  // Two hex digits of opacity are put behind the colour, 99 for 60% and 0d for about 5%, so the
  // brand colour has to be written as # with six digits.
  const colorStops = [
    { offset: 0, color: `${colour}99` },
    { offset: 1, color: `${colour}0d` },
  ];
  return {
    grid,
    xAxis: { type: 'category', data: days, boundaryGap: false },
    yAxis: { type: 'value', splitLine: dashed() },
    series: {
      type: 'line',
      data: visitors,
      smooth: true,
      showSymbol: false,
      color: colour,
      areaStyle: { color: { type: 'linear', x: 0, y: 0, x2: 0, y2: 1, colorStops } },
    },
  };
}

/** Two columns for each day. */
export const twozhuChart = (): ChartOptions => ({
  grid,
  xAxis: { type: 'category', data: days },
  yAxis: { type: 'value', splitLine: dashed() },
  series: [
    { type: 'bar', data: visitors },
    { type: 'bar', data: visitors },
  ],
});

/** A ring around a share, on a dark ground. */
const shareRing = (colours: string[]): ChartOptions => ({
  title: {
    text: '80%',
    left: 'center',
    top: 'center',
    textStyle: { color: '#fff', fontSize: 25, fontWeight: 'normal' },
  },
  series: {
    type: 'pie',
    radius: ['65%', '85%'],
    silent: true,
    label: { show: false },
    labelLine: { show: false },
    emphasis: { scale: false },
    data: colours.map((color, place) => ({ value: 40 - place * 8, itemStyle: { color } })),
  },
});

/**
 * The slices are 40, 32, 24 and 16 by place, whatever the colours are; a sixth colour would get 0.
 * The text in the middle is fixed and isn't worked out from them.
 */
export const drawCharts = () => shareRing(['#5b8ff9', '#5ad8a6', '#f6bd16', '#e8684a']);
/**
 * The same slices, with only the first one set off from the grey.
 */
export const drawCharts4 = () => shareRing(['#5b8ff9', '#ccc', '#ccc', '#ccc']);
