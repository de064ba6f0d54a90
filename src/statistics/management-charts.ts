/** The charts of the pages that analyse companies. Their amounts are in units of ten thousand yuan. */
import type { ChartOptions } from '@/own-pages/chart-library';
import { labelOnLine, themeColour, tipText } from '@/own-pages/chart-parts';
import { pageLanguage, phrase, t } from '@/shell/language';
import { axisBounds } from './axis-bounds';
import { type Figure, isKnown, numberOf } from './figures';

/** Told apart by their lightness, too. */
const BLUE = '#1569dc';
const ORANGE = '#f0992e';

/** One word: by itself, the first one counts something else in some languages. */
export const unit = () => t('万元');

export const numbersOf = (list: { Value: Figure }[]) => list.map(({ Value }) => numberOf(Value));

const ink = () => ({ color: themeColour('--ink-2'), fontSize: 11 });
const line = () => ({ lineStyle: { color: themeColour('--line') } });

export const categories = (names: (string | number)[]) => ({
  type: 'category' as const,
  data: names.map(String),
  axisTick: { show: false },
  axisLine: line(),
  axisLabel: ink(),
});

const amounts = () => ({
  type: 'value' as const,
  name: `${t('金额')}/${unit()}`,
  nameTextStyle: { ...ink(), align: 'left' as const },
  axisLabel: { ...ink(), hideOverlap: true },
  splitLine: { lineStyle: { type: 'dashed' as const, color: themeColour('--line') } },
});

/** Languages with longer words have longer numbers, too. */
const grid = () => ({
  top: 34,
  right: '4%',
  bottom: 4,
  left: pageLanguage() === 'en' ? '15%' : '5%',
  containLabel: true,
});

interface Point {
  name: string;
  seriesName: string;
  value: number;
}

const hasValue = ({ value }: Point) => isKnown(value);

/** What is told of the category under the finger: its name, and a line for each series with a value. */
export const categoryTip = (text: (point: Point) => string, pointer: 'line' | 'shadow' = 'line') => ({
  trigger: 'axis' as const,
  confine: true,
  axisPointer: { type: pointer },
  extraCssText: 'white-space: pre-line;',
  formatter: (touched: unknown) => {
    const points = touched as Point[];
    return tipText([points[0]!.name, ...points.filter(hasValue).map(text)].join('\n'));
  },
});

const namedAmount = ({ seriesName, value }: Point) => `${seriesName}: ${value} ${unit()}`;

const legend = (data: string[]) => ({
  bottom: 0,
  left: 'center',
  icon: 'circle',
  itemWidth: 10,
  data,
  textStyle: ink(),
});
/** Leaves room for the legend. */
const gridOverLegend = () => ({ ...grid(), bottom: 30 });

export interface OfYear {
  Year: string | number;
  Value: Figure;
}

/** Amounts by year as bars, and how they have changed as a line. */
export function zxCharts(money: OfYear[], rates: OfYear[]): ChartOptions {
  const [bars, points] = [numbersOf(money), numbersOf(rates)];
  const change = t('同比');
  return {
    grid: grid(),
    xAxis: categories(rates.map(({ Year }) => Year)),
    yAxis: [
      { ...amounts(), ...axisBounds(bars) },
      {
        ...amounts(),
        ...axisBounds(points),
        name: change,
        nameTextStyle: { ...ink(), align: 'right' },
        axisLabel: { ...ink(), hideOverlap: true, formatter: '{value}%' },
      },
    ],
    series: [
      {
        type: 'bar',
        name: t('金额'),
        data: bars,
        barMaxWidth: 16,
        color: BLUE,
        itemStyle: { borderRadius: 8 },
      },
      {
        type: 'line',
        name: change,
        data: points,
        yAxisIndex: 1,
        color: ORANGE,
        symbol: 'circle',
        symbolSize: 6,
      },
    ],
    tooltip: categoryTip(
      (point) => (point.seriesName === change ? `${change}: ${point.value} %` : namedAmount(point)),
      'shadow',
    ),
  };
}

export interface OfMonth {
  Month: string | number;
  Value: Figure;
  Value2?: Figure;
}

/** Without marks, a month between two that have no amount would not be seen. */
const smoothLine = { type: 'line' as const, smooth: true, symbol: 'none', connectNulls: true };

const fading = {
  type: 'linear' as const,
  x: 0,
  y: 0,
  x2: 0,
  y2: 1,
  colorStops: [
    { offset: 0, color: 'rgba(21, 105, 220, 0.35)' },
    { offset: 1, color: '#fff' },
  ],
};

/** How an amount goes through the months. */
export const lineYinChart = (months: OfMonth[]): ChartOptions => ({
  grid: grid(),
  xAxis: { ...categories(months.map(({ Month }) => Month)), boundaryGap: false },
  yAxis: amounts(),
  series: {
    ...smoothLine,
    data: numbersOf(months),
    color: BLUE,
    areaStyle: { color: fading },
  },
  tooltip: {
    ...categoryTip(String),
    formatter: (touched: unknown) => {
      const points = touched as [Point];
      const amounts = points.filter(hasValue).map(({ value }) => phrase(value, unit()));
      const tip = tipText([points[0].name, ...amounts].join(':'));
      tip.className = 'dotted-tip';
      return tip;
    },
  },
});

/** Money that came in and went out. */
export function twoLineChart(months: OfMonth[]): ChartOptions {
  const [income, expense] = [t('收入'), t('支出')];
  return {
    grid: gridOverLegend(),
    xAxis: { ...categories(months.map(({ Month }) => Month)), boundaryGap: false },
    yAxis: amounts(),
    series: [
      {
        ...smoothLine,
        name: expense,
        data: months.map(({ Value2 }) => numberOf(Value2)),
        color: ORANGE,
        lineStyle: { type: 'dashed' },
      },
      { ...smoothLine, name: income, data: numbersOf(months), color: BLUE },
    ],
    legend: legend([income, expense]),
    tooltip: categoryTip(namedAmount),
  };
}

export interface Titled {
  Title: string;
  Value: Figure;
}

/** What is to come in and to go out, beside each other. */
export function twozhuChart(toReceive: Titled[], toPay: { Value: Figure }[]): ChartOptions {
  const [receivable, payable] = [t('预收'), t('预付')];
  const bars = { type: 'bar' as const, barMaxWidth: 12 };
  const names = categories(toReceive.map(({ Title }) => Title));
  return {
    grid: gridOverLegend(),
    xAxis: { ...names, axisLabel: { ...ink(), interval: 0, width: 56, overflow: 'break' } },
    yAxis: amounts(),
    series: [
      { ...bars, name: receivable, data: numbersOf(toReceive), color: BLUE },
      { ...bars, name: payable, data: numbersOf(toPay), color: ORANGE },
    ],
    legend: legend([receivable, payable]),
    tooltip: categoryTip(namedAmount, 'shadow'),
  };
}

const palette = [
  '#1569dc', '#f0992e', '#14a276', '#c65bd0', '#6cc4f5', '#c9281f',
  '#f2cf4a', '#5b50b8', '#8bd3a5', '#8a5a2b', '#f39ab5', '#667085',
]; // prettier-ignore
const LONGEST_NAME = 9;

/** The height of a ring, in rem: its legend has two names to a line. */
export const ringHeight = (slices: number) => Math.max(5, 4 + slices * 0.24);

/** The library draws the number that a text stands for, and labels the slice with the text. */
const sliceValue = (figure: Figure) =>
  numberOf(figure) >= 0 ? (String(figure ?? 0).replace(/,/g, '') as unknown as number) : '-';

/** Parts of a whole, in a ring around its title. What is below 0 is no part of it, and has its figure in the legend. */
export const pieData = (title: string, slices: { name: string; value: Figure }[]): ChartOptions => ({
  // Patterns, for those to whom colours look alike.
  aria: { enabled: true, label: { enabled: false }, decal: { show: true } },
  title: {
    text: title,
    left: '50%',
    top: '40%',
    textAlign: 'center',
    textVerticalAlign: 'middle',
    padding: 0,
    textStyle: { ...ink(), fontSize: 12, fontWeight: 'normal' },
  },
  series: {
    type: 'pie',
    radius: ['30%', '40%'],
    center: ['50%', '40%'],
    color: palette,
    showEmptyCircle: false,
    data: slices.map(({ name, value }) => ({ name, value: sliceValue(value) })),
    labelLine: { length: 8, length2: 0 },
    label: {
      alignTo: 'edge',
      edgeDistance: 4,
      distanceToLabelLine: 0,
      color: themeColour('--ink'),
      fontSize: 11,
      formatter: '{c}，{d}%',
    },
    labelLayout: labelOnLine,
  },
  legend: {
    bottom: 0,
    left: 0,
    icon: 'circle',
    selectedMode: false,
    textStyle: ink(),
    itemWidth: 16,
    itemHeight: 16,
    formatter: (name: string) => {
      const shown = name.length > LONGEST_NAME ? `${name.slice(0, LONGEST_NAME)}...` : name;
      const loss = slices.find((slice) => slice.name === name && numberOf(slice.value) < 0);
      return loss ? `${shown} ${loss.value}` : shown;
    },
  },
});
