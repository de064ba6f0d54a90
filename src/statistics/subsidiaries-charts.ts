/** Bars for companies, one under the other. */
import { fixedDecimals } from '@/document/numbers';
import type { ChartOptions } from '@/own-pages/chart-library';
import { themeColour } from '@/own-pages/chart-parts';
import { phrase, t } from '@/shell/language';
import { axisBounds } from './axis-bounds';
import { categories, categoryTip, unit } from './management-charts';

/**
 * Turns names and values, matched by their place, into the options of a chart with horizontal
 * bars. The values already count ten thousands of yuan, so labels on the axis change to 亿元 from
 * 10,000 on: 12,345 reads 1.23. The tooltip keeps the smaller unit.
 */
const TEN_THOUSAND = 1e4;

/** A value that counts ten thousands of yuan. */
export const valueLabel = (value: number): string =>
  Math.abs(value) < TEN_THOUSAND
    ? phrase(value, unit())
    : phrase(Number((value / TEN_THOUSAND).toFixed(2)), t('亿元'));

export function zhuChart(names: string[], values: number[]): ChartOptions {
  const axis = categories(names);
  // A vertical axis of categories starts at the bottom; inverse puts the first name on top. Longer
  // names are cut at the width given.
  return {
    grid: { top: 4, left: 4, right: 24, bottom: 4, containLabel: true },
    yAxis: { ...axis, inverse: true, axisLabel: { ...axis.axisLabel, width: 80, overflow: 'truncate' } },
    xAxis: {
      type: 'value',
      ...axisBounds(values),
      splitLine: axis.axisLine,
      axisLabel: { ...axis.axisLabel, rotate: 40, formatter: valueLabel },
    },
    series: { type: 'bar', data: values, barWidth: 12, color: themeColour('--brand') },
    tooltip: categoryTip(({ value }) => `${fixedDecimals(value, 2)} ${unit()}`, 'shadow'),
  };
}
