/** The bar charts of statistics: what they are made from, and how the chart library is to draw them. */
import type { ChartOptions } from '@/own-pages/chart-library';
import { themeColour, tipText } from '@/own-pages/chart-parts';
import { t } from '@/shell/language';
import { axisBounds } from './axis-bounds';
import { axisText, bigNumberTransform } from './number-text';
import { type Condition, listPage, parameters } from './records-behind';

export interface BarData {
  /** The names of the categories, and the value of each. */
  xdata: string[];
  ydata: number[];
  /** What the server needs to know to list the records behind a bar. */
  yID?: Record<string, unknown>[];
  /** The server page that lists them; empty when the bars lead nowhere. */
  barUrl?: string;
  paramsPOP?: Condition[];
}

/** The periods that a column may stand for. */
export const DAY = 1;
export const WEEK = 2;
const MONTH = 3;

/** What both kinds have in common. */
const series = (data: number[]) => ({ type: 'bar' as const, data: [...data], color: themeColour('--brand') });
const splitLine = (type: 'solid' | 'dashed') => ({ lineStyle: { type, color: themeColour('--line') } });
const axisLabel = () => ({ color: themeColour('--ink-2'), fontSize: 12 });
const category = (names: string[]) => ({
  type: 'category' as const,
  data: [...names],
  axisLine: { lineStyle: { color: themeColour('--line') } },
});
/** A part of the categories, which the user moves but can't make larger. */
const view = (startValue: number, endValue: number) => ({
  type: 'inside' as const,
  startValue,
  endValue,
  zoomLock: true,
  zoomOnMouseWheel: false,
});
const tooltip = (text: (place: number) => string) => ({
  trigger: 'axis' as const,
  axisPointer: { type: 'shadow' as const },
  confine: true,
  formatter: (touched: unknown) => tipText(text((touched as [{ dataIndex: number }])[0].dataIndex)),
});

/** The height, in px, that a bar has at least. */
const BAR_HEIGHT = 80;

/** Bars that grow to the right, from the first category at the top. */
export const barOptions = ({ xdata, ydata }: BarData, unit: string, height: number): ChartOptions => ({
  grid: { top: 10, left: '2%', right: '8%', bottom: 0, containLabel: true },
  yAxis: {
    ...category(xdata),
    inverse: true,
    axisLabel: { ...axisLabel(), width: 80, overflow: 'truncate' },
  },
  xAxis: {
    type: 'value',
    position: 'top',
    minInterval: 1,
    // There is little room beside the names.
    splitNumber: 3,
    splitLine: splitLine('solid'),
    axisLabel: { ...axisLabel(), hideOverlap: true, formatter: axisText },
  },
  series: { ...series(ydata), barWidth: '50%' },
  dataZoom: { ...view(0, Math.floor(height / BAR_HEIGHT)), yAxisIndex: 0 },
  tooltip: {
    ...tooltip((place) => `${xdata[place]}：${bigNumberTransform(ydata[place]!)}${unit}`),
    extraCssText: 'width: 120px; white-space: normal;',
  },
});

const COLUMNS = 4;

/** Columns over periods: four of them are in view. */
export function columnOptions({ xdata, ydata }: BarData, unit: string, period: number): ChartOptions {
  const start = firstInView(xdata, period);
  const end = Math.min(start + COLUMNS, xdata.length) - 1;
  return {
    grid: { top: '5%', left: '4%', right: '4%', bottom: '3%', containLabel: true },
    xAxis: {
      ...category(xdata),
      axisTick: { alignWithLabel: true },
      axisLabel: { ...axisLabel(), interval: 0, width: 80, overflow: 'truncate' },
    },
    yAxis: {
      type: 'value',
      ...valueScale(ydata.slice(start, end + 1)),
      axisLine: { show: false },
      splitLine: splitLine('dashed'),
      axisLabel: { ...axisLabel(), formatter: axisText },
    },
    series: { ...series(ydata), barWidth: 40 },
    dataZoom: view(start, end),
    tooltip: tooltip((place) => bigNumberTransform(ydata[place]!) + unit),
  };
}

/** The first column to be seen, so that the current period is in view. */
export function firstInView(names: string[], period: number, today = new Date()): number {
  const [year, month, day] = [today.getFullYear(), today.getMonth() + 1, today.getDate()];
  const week = `${year}/${getYearWeek(year, month, day)}`;
  const current: Record<number, [before: number, ...names: string[]] | undefined> = {
    [DAY]: [2, `${String(year).slice(-2)}/${month}/${day}`],
    // Some pages show the word in Chinese to everyone.
    [WEEK]: [1, `${week}周`, week + t('周')],
    [MONTH]: [1, `${year}/${month}`],
  };
  const [before, ...wanted] = current[period] ?? [0];
  return Math.max(0, ...wanted.map((name) => names.lastIndexOf(name) - before));
}

/** The value axis for the columns in view, in whole steps on both sides of 0. */
export function valueScale(values: number[]) {
  const { min, max, interval } = axisBounds(values);
  return { min, max: Math.ceil(max / interval) * interval, interval };
}

/** What changes when the user has moved the columns: at first, fewer of them may have been in view than have room. */
export function movedColumns(values: number[], from: number, to: number): ChartOptions {
  const start = Math.max(0, Math.min(from, values.length - COLUMNS));
  const end = Math.min(start + COLUMNS, values.length) - 1;
  return {
    yAxis: valueScale(values.slice(start, end + 1)),
    // Set again at each event, the view would stay behind a slow finger.
    ...(end - start > to - from && { dataZoom: view(start, end) }),
  };
}

const DAY_LENGTH = 86_400_000;

/** The number of a week, which begins on Monday. The month counts from 1. */
export function getYearWeek(year: number, month: number, day: number): number {
  const first = new Date(year, 0, 1);
  const days = Math.round((new Date(year, month - 1, day).getTime() - first.getTime()) / DAY_LENGTH);
  return Math.ceil((days + first.getDay()) / 7);
}

/** A bar has been tapped. */
export function openBar({ barUrl, yID = [], paramsPOP }: BarData, place: number): void {
  // Charts hear of a touch before it is a click, which is all that the guard against repeated taps counts.
  if (barUrl && !window.isFinishCallbak())
    void listPage(barUrl, parameters(Object.entries(yID[place] ?? {})), paramsPOP);
}
