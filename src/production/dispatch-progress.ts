/** One dispatch: what it makes, and how much of each process is done. */
import { readNumber } from '@/document/numbers';
import type { ChartOptions } from '@/own-pages/chart-library';
import { themeColour, tipText } from '@/own-pages/chart-parts';
import { Loading } from '@/own-pages/loading';
import { t } from '@/shell/language';
import { type Amount, askTracking, given, listOf, openedWith } from './tracking';

/**
 * Arrives as PgInfo in the answer to GetWAInfo; getPageData puts it through given before the page
 * gets it.
 */
interface DispatchInfo {
  PgTitle: string;
  PgDate: string;
  ProName: string;
  ProUnit: string;
  RkNum: Amount;
  NumMake: Amount;
  ProType: string;
  ProBH: string;
}

/**
 * One entry of WPList. The three amounts are the fields that quantities names, so renaming one
 * here means renaming it there.
 */
interface ProcessRecord {
  WPName: string;
  NumMake: Amount;
  HgNum: Amount;
  BfNum: Amount;
}

/** What the bars of a process stand for. */
export const quantities = [
  { field: 'NumMake', caption: '加工数量', color: '#3480ff' },
  { field: 'HgNum', caption: '合格数量', color: '#7bc0ff' },
  { field: 'BfNum', caption: '报废数量', color: '#8d9ab4' },
] as const;

/** The chart shows a few processes at a time; the user moves on to the others. */
const LAST_IN_VIEW = 2;

/** The finger moves the chart; a thin line at its side says where in all of the processes it is. */
const partInView = () => {
  // startValue and endValue are places in the list of processes, both included, so 0 to 2 shows
  // three. zoomLock keeps the part at that size while it moves.
  const part = { yAxisIndex: 0, startValue: 0, endValue: LAST_IN_VIEW, zoomLock: true };
  const line = { left: '98%', width: 3, handleSize: 0, showDetail: false, brushSelect: false };
  const colours = {
    borderColor: 'transparent',
    backgroundColor: themeColour('--line'),
    fillerColor: themeColour('--ink-3'),
  };
  // Both entries work on the same axis, so moving the chart by finger moves the line along with
  // it.
  return [
    { ...part, type: 'inside' as const, zoomOnMouseWheel: false },
    { ...part, ...line, ...colours, type: 'slider' as const, showDataShadow: false, moveHandleSize: 0 },
  ];
};

const textOf = (process: ProcessRecord, { field }: (typeof quantities)[number]) =>
  String(process[field] ?? '');

/**
 * Needs at least one process, as the maximum of an empty list would be -Infinity; getPageData sees
 * to that.
 */
function processChart(processes: ProcessRecord[]): ChartOptions {
  const axisLabel = { color: themeColour('--ink-2') };
  const most = Math.max(
    ...processes.flatMap((one) => quantities.map((kind) => readNumber(textOf(one, kind)))),
  );
  /** A number that its bar can't hold stands beside it. */
  const bar = (text: string) => {
    const value = readNumber(text);
    // A text is taken to need 3% of the longest bar for each character, and for one more. With
    // most at 1000, "100" needs 120 and stands beside its bar, while "150" fits inside.
    const isShort = value <= most * 0.03 * (text.length + 1);
    return isShort
      ? { value, label: { position: 'right' as const, color: themeColour('--ink-2') } }
      : { value };
  };
  return {
    grid: { top: 8, left: '3%', right: '4%', bottom: '3%', containLabel: true },
    yAxis: {
      type: 'category',
      inverse: true,
      data: processes.map(({ WPName }) => WPName),
      axisLabel: { ...axisLabel, width: 80, overflow: 'break' },
      axisLine: { lineStyle: { color: themeColour('--line') } },
    },
    xAxis: {
      type: 'value',
      min: 0,
      boundaryGap: [0, 0.01],
      axisLabel,
      splitLine: { lineStyle: { color: themeColour('--line') } },
    },
    series: quantities.map((kind) => ({
      type: 'bar',
      name: t(kind.caption),
      color: kind.color,
      barWidth: 16,
      data: processes.map((process) => bar(textOf(process, kind))),
      label: {
        show: true,
        position: 'insideLeft',
        color: '#fff',
        // Shows the amount as the server wrote it, not the number read from it. dataIndex fits
        // because each series maps processes in their order.
        formatter: ({ dataIndex }) => textOf(processes[dataIndex]!, kind),
      },
    })),
    dataZoom: processes.length > LAST_IN_VIEW + 1 ? partInView() : [],
    tooltip: {
      trigger: 'axis',
      axisPointer: { type: 'shadow' },
      confine: true,
      extraCssText: 'white-space: pre-line;',
      // With the axis as trigger, touched holds an entry for each series, all at the same process,
      // so the first is enough.
      formatter: (touched) => {
        const process = processes[(touched as { dataIndex: number }[])[0]!.dataIndex]!;
        const lines = quantities.map((kind) => `${t(kind.caption)}${t('：')}${textOf(process, kind)}`);
        return tipText([process.WPName, ...lines].join('\n'));
      },
    },
  };
}

export class DispatchProgress {
  topObj = { text: '', isshow: false };
  info: DispatchInfo | null = null;
  chart?: ChartOptions = undefined;
  loading = new Loading();

  onPageLoad(): void {
    this.topObj.text = document.title = t('派工进度追踪');
    void this.getPageData();
  }

  /**
   * Without an id in what the page was opened with, waid is sent empty. A list without processes
   * leaves chart undefined instead of reaching processChart.
   */
  getPageData(): Promise<void> {
    const waid = openedWith<{ id: Amount }>()?.id ?? '';
    return this.loading.run(async () => {
      const { PgInfo, WPList } = await askTracking<{ PgInfo: DispatchInfo; WPList: ProcessRecord[] }>(
        'GetWAInfo',
        { waid },
      );
      this.info = given(PgInfo);
      const processes = listOf(WPList);
      this.chart = processes.length ? processChart(processes) : undefined;
    });
  }
}
