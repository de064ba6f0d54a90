/** The subsidiaries of a group beside each other, by what they have sold and earned in a year. */
import { markRaw } from 'vue';
import { fixedDecimals } from '@/document/numbers';
import { refuseAnswer } from '@/own-pages/service';
import { phrase, t } from '@/shell/language';
import { type Figure, isKnown, numberOf, sumOf } from './figures';
import { pieData } from './management-charts';
import { askAnalysis } from './management-service';
import { zhuChart } from './subsidiaries-charts';
import { YearPage } from './year-page';

/** The company whose subsidiaries are compared; the build sets it. */
declare const __COMPARED_COMPANY__: number;

interface Performance {
  CompanyName: string;
  MoneyV?: Figure;
  /** Counts before the amount. */
  UserRate?: Figure;
}

interface Rate {
  CompanyName: string;
  Rate: Figure;
}

interface Comparison {
  ChdrenPerformance?: Performance[] | null;
  ChdrenMl?: Performance[] | null;
  ChdrenMlL?: Rate[] | null;
  ChdrenMJl?: Performance[] | null;
  ChdrenMJlL?: Rate[] | null;
  ChdrenRx?: Performance[] | null;
}

/** An amount in yuan as one in units of ten thousand. */
const inTenThousands = (amount: Figure) => fixedDecimals(numberOf(amount) / 1e4, 2);

/** An amount in words; nothing where there is none. */
export const amountText = (amount: Figure) =>
  isKnown(numberOf(amount)) ? phrase(inTenThousands(amount), t('万元')) : '';

const bars = (list: Performance[] | null | undefined = []) =>
  zhuChart(
    (list ?? []).map(({ CompanyName }) => CompanyName),
    (list ?? []).map((one) => Number(inTenThousands('UserRate' in one ? one.UserRate : one.MoneyV))),
  );

const ring = (title: string, list: Rate[] | null | undefined) =>
  pieData(
    t(title),
    (list ?? []).map(({ CompanyName, Rate }) => ({
      name: CompanyName,
      value: fixedDecimals(numberOf(Rate), 2),
    })),
  );

/** In the order of the screen. */
const chartsOf = (data: Comparison) => [
  { title: '毛利', options: bars(data.ChdrenMl) },
  { title: '毛利率', options: ring('毛利率', data.ChdrenMlL), isRing: true },
  { title: '净利', options: bars(data.ChdrenMJl) },
  { title: '净利率', options: ring('净利率', data.ChdrenMJlL), isRing: true },
  { title: '人效', options: bars(data.ChdrenRx) },
];

export class SubsidiaryComparison extends YearPage {
  topObj = { text: '', isshow: false, imgUrl: '' };
  /** What is counted: contracts, or money received. */
  optionsArr = [
    { n: '按合同', v: '0' },
    { n: '按回款', v: '1' },
  ];
  currentIDX: number | string = 0;
  orgData?: Comparison = undefined;
  sumSale = '';
  charts: ReturnType<typeof chartsOf> = [];

  onPageLoad(): void {
    this.topObj.text = t('子公司对比');
    this.dateYear();
    this.featchData();
  }

  featchData(): void {
    void this.loading.run(() => this.askNewest(this.ask(), (data) => this.take(data)));
  }

  private ask(): Promise<Comparison> {
    return askAnalysis({
      CurrYear: this.curYear,
      ProfitType: this.currentIDX,
      actionName: 'ChdrenCompanyData',
      CompanyId: __COMPARED_COMPANY__,
      SaleMoneyValueType: 0,
    });
  }

  private take(data: Comparison): void {
    if (!data) refuseAnswer(data);
    this.orgData = markRaw(data);
    const sales = (data.ChdrenPerformance ?? []).map(({ MoneyV }) => numberOf(MoneyV));
    this.sumSale = inTenThousands(sumOf(sales));
    this.charts = sales.length ? markRaw(chartsOf(data)) : [];
  }

  radioChange(basis: string): void {
    this.currentIDX = basis;
    this.featchData();
  }
}
