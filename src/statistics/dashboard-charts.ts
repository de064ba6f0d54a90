/** The charts of the operations dashboard, light on dark. Their amounts are in units of ten thousand. */
import type { ChartOptions } from '@/own-pages/chart-library';
import { labelOnLine, tipText } from '@/own-pages/chart-parts';
import { pageLanguage, t } from '@/shell/language';
import { TEN_THOUSAND, twoDecimals } from './dashboard-texts';
import { type Figure, isKnown, numberOf, sumOf } from './figures';

const INK = '#d5e2ff';
const LINE = 'rgba(140, 170, 230, 0.28)';
const BLUE = '#2fa0ff';

const isChinese = () => pageLanguage() === 'cn';

const inTenThousands = (amount: Figure) => numberOf(amount) / TEN_THOUSAND;

const axisLabel = { color: INK, fontSize: 10 };
const grid = { top: 16, left: 4, right: 12, bottom: 4, containLabel: true };
const categories = (names: string[]) => ({
  type: 'category' as const,
  data: names,
  axisTick: { show: false },
  axisLine: { lineStyle: { color: LINE } },
  axisLabel: { ...axisLabel, interval: 0 },
});
const valueAxis = {
  type: 'value' as const,
  axisLabel,
  splitLine: { lineStyle: { color: LINE } },
};

/** A category and its value. */
const plainTip = {
  confine: true,
  extraCssText: 'white-space: pre;',
  formatter: (touched: unknown) => {
    const { name, value } = touched as { name: string; value: number };
    return tipText([` ${name}`, ...(isKnown(value) ? [twoDecimals(value)] : [])].join('  '));
  },
};

/** At the side of the chart that the finger leaves free. */
const besideFinger = {
  extraCssText: 'white-space: pre-line;',
  position: ([x]: [number, number], _: unknown, __: unknown, ___: unknown, size: { viewSize: number[] }) =>
    x < size.viewSize[0]! / 2 ? { top: 60, right: 5 } : { top: 60, left: 5 },
};

export interface Sales {
  CompareName?: string | null;
  TotalMoney?: Figure;
}

const MOST_BARS = 5;

/** Those that have no total stand behind all others. */
function sizeOf({ TotalMoney }: Sales): number {
  const total = numberOf(TotalMoney);
  return isKnown(total) ? total : -Infinity;
}

/** The largest first; what is beyond the first ones is one bar, the last. */
function largest(list: Sales[]): Sales[] {
  const sorted = [...list];
  sorted.sort((a, b) => sizeOf(b) - sizeOf(a));
  const others = sorted.splice(MOST_BARS);
  if (!others.length) return sorted;
  const TotalMoney = sumOf(others.map((one) => numberOf(one.TotalMoney)));
  return [...sorted, { CompareName: t('其他'), TotalMoney }];
}

/** The sales of regions or industries. */
export function initSalesCanvas(list: Sales[] = []): ChartOptions {
  const bars = largest(list);
  const names = bars.map(({ CompareName }) => CompareName ?? '');
  const xAxis = categories(names);
  return {
    grid,
    xAxis: { ...xAxis, axisLabel: { ...xAxis.axisLabel, width: 46, overflow: 'break' } },
    yAxis: valueAxis,
    series: {
      type: 'bar',
      barWidth: 17,
      color: BLUE,
      data: bars.map(({ TotalMoney }) => inTenThousands(TotalMoney)),
    },
    tooltip: plainTip,
  };
}

interface OfMonth {
  /** As "2024-05". */
  Month: string;
}

/** The first one says its year, too. */
const monthNames = (list: OfMonth[]) =>
  list.map(({ Month }, place) => {
    const [year = '', month = ''] = Month.split('-');
    return `${place ? '' : year + t('年')}${Number(month)}${t('月')}`;
  });

const months = (list: OfMonth[]) => {
  const axis = categories(monthNames(list));
  // Twelve of them, on a phone. Their words are short in Chinese alone.
  const room = isChinese() ? { width: 26, overflow: 'break' as const } : { rotate: 60 };
  const label = { ...axis.axisLabel, fontSize: 9, ...room };
  return { ...axis, boundaryGap: false, axisLabel: label };
};

export interface CashMonth extends OfMonth {
  Income?: Figure;
  Expense?: Figure;
  Balance?: Figure;
}

/** Lines that run close together are told apart by more than their colours. */
const cashLines = [
  { word: '收入', member: 'Income', color: '#A1FF4D', type: 'solid', symbol: 'circle' },
  { word: '支出', member: 'Expense', color: '#00EAFF', type: 'dashed', symbol: 'rect' },
  { word: '余额', member: 'Balance', color: '#A800FF', type: 'solid', symbol: 'triangle' },
] as const;

/** The money of each month: what came, what went, and what was left. */
export const initCashCanvas1 = (list: CashMonth[] = []): ChartOptions => ({
  // The names of the lines stand at their ends.
  grid: { ...grid, right: isChinese() ? 34 : 52 },
  xAxis: months(list),
  yAxis: valueAxis,
  series: cashLines.map(({ word, member, color, type, symbol }) => ({
    type: 'line',
    name: t(word),
    data: list.map((month) => inTenThousands(month[member])),
    color,
    symbol,
    symbolSize: 6,
    lineStyle: { type },
    endLabel: { show: true, formatter: '{a}', color: INK, fontSize: 10 },
    labelLayout: { moveOverlap: 'shiftY' },
  })),
  tooltip: {
    ...besideFinger,
    trigger: 'axis',
    formatter: (touched: unknown) => {
      const points = touched as { name: string; seriesName: string; value: number }[];
      const lines = points
        .filter(({ value }) => isKnown(value))
        .map(({ seriesName, value }) => `${seriesName}: ${twoDecimals(value)}`);
      return tipText([points[0]!.name, ...lines].join('\n'));
    },
  },
});

interface Slice {
  name: string;
  value: number;
}

interface TouchedSlice extends Slice {
  seriesName: string;
  percent: number;
}

const sliceText = ({ name, value, percent }: TouchedSlice) =>
  `${name}, ${twoDecimals(value)}, ${twoDecimals(percent)}%`;

function ring(data: Slice[], color: string[], tip: (slice: TouchedSlice) => string, name = ''): ChartOptions {
  return {
    series: {
      type: 'pie',
      name,
      radius: [15, 30],
      color,
      data,
      percentPrecision: 2,
      labelLine: { length: 6, length2: 0, lineStyle: { color: LINE } },
      label: {
        alignTo: 'edge',
        edgeDistance: 4,
        distanceToLabelLine: 0,
        lineHeight: 13,
        overflow: 'break',
        color: '#fff',
        fontSize: 10,
        formatter: (slice: unknown) => `■ ${sliceText(slice as TouchedSlice)}`,
      },
      labelLayout: labelOnLine,
    },
    tooltip: { ...besideFinger, formatter: (slice: unknown) => tipText(tip(slice as TouchedSlice)) },
  };
}

export interface Fee {
  TypeItemName?: string | null;
  TypeItemMoney?: Figure;
}

/** What a kind of money is made up of. The name of the kind heads the tooltips. */
export const initCashCanvas2 = (list: Fee[] = [], kind = ''): ChartOptions =>
  ring(
    list.map(({ TypeItemName, TypeItemMoney }) => ({
      name: TypeItemName ?? '',
      value: inTenThousands(TypeItemMoney),
    })),
    ['#F28B37', '#C260E7', '#5BBD2B', '#4472E8', '#A800FF'],
    (slice) => `${slice.seriesName}\n■ ${sliceText(slice)}`,
    kind,
  );

export interface StockCost {
  ProductSort?: string | null;
  Cost?: Figure;
  CostRatio?: Figure;
}

/** What the stock of each category has cost. */
export const initGoodsCanvas = (list: StockCost[] = []): ChartOptions =>
  ring(
    list.map(({ ProductSort, Cost, CostRatio }) => ({
      name: ProductSort ?? '',
      value: inTenThousands(Cost),
      CostRatio,
    })),
    ['#F28B37', '#C260E7', '#5BBD2B', '#4472E8', '#FF7F6A'],
    sliceText,
  );

export interface ProductionMonth extends OfMonth {
  Money?: Figure;
}

/** What was produced in each month. */
export const initProduceCanvas = (list: ProductionMonth[] = []): ChartOptions => ({
  grid,
  xAxis: months(list),
  yAxis: valueAxis,
  series: {
    type: 'line',
    smooth: true,
    connectNulls: true,
    showSymbol: false,
    color: BLUE,
    areaStyle: { opacity: 0.3 },
    data: list.map(({ Money }) => inTenThousands(Money)),
  },
  tooltip: {
    ...plainTip,
    trigger: 'axis',
    formatter: (touched: unknown) => plainTip.formatter((touched as unknown[])[0]),
  },
});
