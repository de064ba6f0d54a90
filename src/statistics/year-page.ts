/** What pages have in common that show the figures of one year: going back and forth, and choosing another one. */
import { Loading } from '@/own-pages/loading';
import { t } from '@/shell/language';
import { ofNewest } from '@/shell/latest';

const YEARS_BACK = 10;

const startOf = (year: number | string) => Date.UTC(Number(year), 0, 1);

export abstract class YearPage {
  /** The host's picker gives it as a text. */
  curYear: number | string = new Date().getFullYear();
  curYearTime = 0;
  nowYear = 0;
  yesYear = 0;
  /** Whether there is an earlier year, and a later one. */
  isL = true;
  isR = false;
  loading = new Loading();
  protected readonly askNewest = ofNewest();

  /** Asks for the figures of the year. */
  abstract featchData(): void;

  /** Begins with this year. */
  dateYear(): void {
    const year = new Date().getFullYear();
    this.nowYear = startOf(year);
    this.yesYear = startOf(year - YEARS_BACK);
    this.takeYear(year);
  }

  protected takeYear(year: number | string): void {
    this.curYear = year;
    this.curYearTime = startOf(year);
    this.isL = this.curYearTime > this.yesYear;
    this.isR = this.curYearTime < this.nowYear;
  }

  dateImgShow(year: number | string): void {
    this.takeYear(year);
    this.featchData();
  }

  yearLeft(): void {
    this.dateImgShow(Number(this.curYear) - 1);
  }
  yearRight(): void {
    this.dateImgShow(Number(this.curYear) + 1);
  }

  selectYear(): void {
    const { curYearTime: value, yesYear: start, nowYear: end } = this;
    const request = { type: 'yyyy', title: t('选择年份'), value, start, end } as const;
    window.nativeDate.selectDate(request, (year) => this.dateImgShow(year));
  }
}
