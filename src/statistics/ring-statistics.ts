/** A statistic with a ring for each currency, over a period. */
import { Loading } from '@/own-pages/loading';
import { withParameter } from '@/shell/addresses';
import { latest } from '@/shell/latest';
import { cellText, readAmount, readTable, type StatisticTable } from './answers';
import { DAY } from './bar-charts';
import { bigNumberTransform, totalText } from './number-text';
import { Statistic } from './statistic';

export interface Ring {
  data: { value: number; name: string }[];
  sum: string;
  /** The name of the currency, and its code. */
  sort: string;
  bzCode: string;
}

/** The rings of the rows that hold any amount. A slice is as large as its amount, whatever the sign. */
function readRings({ rows, places, parts }: StatisticTable): Ring[] {
  const [currency = -1] = places('bzCode');
  return rows.flatMap((row) => {
    const bzCode = cellText(row[currency]);
    const amounts = parts.map(({ title, column }) => ({
      title,
      amount: readAmount(row[places(column).pop() ?? -1]),
    }));
    const data = amounts
      .filter(({ amount }) => amount)
      .map(({ title, amount }) => {
        const value = Math.abs(amount);
        return { value, name: `${bzCode} ${bigNumberTransform(value)}\n${title}` };
      });
    const sum = totalText(amounts.map(({ amount }) => amount));
    return data.length ? [{ data, sum, sort: cellText(row[0]), bzCode }] : [];
  });
}

export class RingStatistics extends Statistic {
  /** 1 for a day, 2 a week, 3 a month, 4 a year. */
  types = DAY;
  dates = '';
  /** The period is known. */
  isDate = false;
  chartObj: Ring[] = [];
  loading = new Loading();
  private readonly askChart = latest();

  protected begin(): void {
    void this.getContions(this.url);
    void this.typeClick(DAY);
  }

  typeClick(period: number): Promise<void> {
    this.types = period;
    this.paramsPOP = [];
    return this.dataFeath(period);
  }

  dataFeath(period: number): Promise<void> {
    this.chartObj = [];
    return this.loading.run(() => {
      const url = withParameter(this.url, `stype=${period}`);
      return this.askChart(this.ask(url, 'chart.bar').then(readTable), (table) => {
        this.dates = table.period;
        this.isDate = true;
        this.orgdata = table.rows;
        this.chartObj = readRings(table);
      });
    });
  }

  protected search(): void {
    void this.dataFeath(this.types);
  }
}
