/** The charts of the attendance board: what the service answers, and how the chart library is to draw it. */
import type { ChartOptions } from '@/own-pages/chart-library';
import { themeColour, tipText } from '@/own-pages/chart-parts';
import { loadWord } from './board-texts';

export interface AttendanceKind {
  /** As the service knows it. */
  type: number;
  text: string;
  colour: string;
  /** Measured in hours, and divided into kinds of its own. */
  isTimed?: boolean;
}

export const attendanceKinds: AttendanceKind[] = [
  { type: 4, text: '迟到', colour: '#ECB93D' },
  { type: 5, text: '早退', colour: '#B6C1DE' },
  { type: 6, text: '旷工', colour: '#E96233' },
  { type: 2, text: '加班', colour: '#33cccc', isTimed: true },
  { type: 1, text: '请假', colour: '#009900', isTimed: true },
  { type: 3, text: '外勤', colour: '#993300', isTimed: true },
];

export interface Summary {
  /** How many were expected, and how many came. */
  YdCount: number;
  SdCount: number;
  /** Who came late, left early, or was absent. */
  CdCount: number;
  ZtCount: number;
  KgCount: number;
}

export interface Analysis {
  Kqlist?: { CoordXCol?: string | null; CoordY1: number }[] | null;
  Dklist?: { Name: string; ClockCount: number }[] | null;
}

const GREY = '#F3F6F8';
/** The grey is hardly seen on white. */
const outlined = () => ({ color: GREY, borderColor: themeColour('--line'), borderWidth: 1 });

/** The upper half of a ring: those who came, out of those who were expected. */
export function gaugeOptions({ YdCount, SdCount }: Summary): ChartOptions {
  const hasPeople = YdCount > 0 || SdCount > 0;
  const away = hasPeople ? Math.max(0, YdCount - SdCount) : 1;
  return {
    series: {
      type: 'pie',
      startAngle: 180,
      radius: ['125%', '165%'],
      center: ['50%', '92%'],
      silent: true,
      label: { show: false },
      labelLine: { show: false },
      data: [
        { value: SdCount, itemStyle: { color: '#4472E8' } },
        { value: away, itemStyle: outlined() },
        { value: Math.max(SdCount, YdCount) || 1, itemStyle: { color: 'transparent' } },
      ],
    },
  };
}

/** What a label may hold, by the number of bars that stand beside each other. */
const lengthFor = (bars: number) => (bars >= 6 ? 6 : bars >= 4 ? 10 : 12);
const sizeFor = (bars: number) => (bars >= 4 ? 8 : 10);

/** A label in up to three lines. */
export function barLabel(label: string, bars: number): string {
  const length = lengthFor(bars);
  const half = length / 2;
  if (label.length > length) return `${label.slice(0, half)}\n${label.slice(half, length)}\n…`;
  return bars >= half ? `${label.slice(0, half)}\n${label.slice(half)}` : label;
}

/** The first ones in one kind of attendance. */
export function barOptions({ Kqlist }: Analysis, { text, colour, isTimed }: AttendanceKind): ChartOptions {
  const bars = (Kqlist ?? []).map(({ CoordXCol, CoordY1 }) => ({
    name: CoordXCol ?? '',
    value: Number(CoordY1),
  }));
  const largest = Math.max(0, ...bars.map(({ value }) => value));
  const plain = { axisLine: { show: false }, axisTick: { show: false } };
  const nameTextStyle = { color: themeColour('--ink-2'), fontSize: 12 };
  return {
    grid: { top: 36, left: 8, right: 16, bottom: 4, containLabel: true },
    xAxis: {
      type: 'category',
      data: bars.map(({ name }) => name),
      axisTick: { show: false },
      axisLine: { lineStyle: { color: themeColour('--line') } },
      axisLabel: {
        interval: 0,
        color: themeColour('--ink-2'),
        fontSize: sizeFor(bars.length),
        lineHeight: 13,
        formatter: (name: string) => barLabel(name, bars.length),
      },
    },
    yAxis: [
      {
        ...plain,
        type: 'value',
        name: `${loadWord(isTimed ? '小时' : '次数')}（${loadWord(text)}）`,
        nameTextStyle: { ...nameTextStyle, align: 'left' },
        minInterval: isTimed ? 0 : 1,
        // Without bars, the axis is there, too.
        min: 0,
        max: isTimed ? largest || 5 : largest < 5 ? 5 : undefined,
        axisLabel: { color: themeColour('--ink-2') },
        splitLine: { lineStyle: { color: themeColour('--line') } },
      },
      {
        ...plain,
        type: 'value',
        name: 'TOP5',
        nameTextStyle: { ...nameTextStyle, align: 'right' },
        min: 0,
        max: 1,
        axisLabel: { show: false },
        splitLine: { show: false },
      },
    ],
    series: { type: 'bar', data: bars, barMaxWidth: 30, color: colour },
    tooltip: {
      confine: true,
      formatter: (touched: unknown) => {
        const { name, value } = touched as (typeof bars)[number];
        return tipText(`${name}: ${value.toFixed(2)}`);
      },
    },
  };
}

/** How many people clocked in, and how. */
export function ringOptions({ Dklist }: Analysis): ChartOptions {
  const parts = Dklist ?? [];
  const ring = { type: 'pie' as const, radius: ['42%', '70%'], center: ['50%', '50%'], silent: true };
  if (!parts.length)
    return {
      series: {
        ...ring,
        label: { show: false },
        labelLine: { show: false },
        data: [{ value: 1, itemStyle: outlined() }],
      },
    };
  return {
    series: {
      ...ring,
      color: ['#5BBD2B', '#4472E8', '#C260E7', '#ECB93D', '#E96233', '#33cccc'],
      itemStyle: { borderColor: '#fff', borderWidth: 2 },
      labelLine: { length: 6, length2: 4 },
      label: { color: themeColour('--ink-2'), fontSize: 11, lineHeight: 14 },
      data: parts.map(({ Name, ClockCount }) => ({ name: `${Name}${ClockCount} 人`, value: ClockCount })),
    },
  };
}
