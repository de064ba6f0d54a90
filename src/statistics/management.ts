/** The analysis for managers: what a group, or one of its companies, has sold, earned and spent in a year. */
import { markRaw } from 'vue';
import type { ChartOptions } from '@/own-pages/chart-library';
import { Loading } from '@/own-pages/loading';
import { refuseAnswer } from '@/own-pages/service';
import { checkSession } from '@/own-pages/session';
import { takeBackKey } from '@/shell/back-key';
import { t } from '@/shell/language';
import { ofNewest } from '@/shell/latest';
import { callService } from '@/shell/native';
import type { DocumentHeader } from '@/shell/page-document';
import type { Figure } from './figures';
import {
  lineYinChart,
  type OfMonth,
  type OfYear,
  pieData,
  type Titled,
  twoLineChart,
  twozhuChart,
  zxCharts,
} from './management-charts';
import { askAnalysis, type Id } from './management-service';
import { YearPage } from './year-page';

interface Company {
  CompanyId: Id;
  CompanyName: string;
}

type Lists<Names extends string, Entry> = Partial<Record<Names, Entry[] | null>>;

type Totals =
  | `Sales_${'Ht' | 'Hk'}money`
  | `Profit_Sum${'Ml' | 'Jl'}${'' | 'Rate'}`
  | `${'Cash' | 'Cost' | 'Wages'}_SumMoney`;

export type YearData = Partial<Record<Totals, Figure>> &
  Lists<
    | 'Sales_HtYeaMoney'
    | 'Sales_HtYearRates'
    | 'Sales_Hk_YeaMoney'
    | 'Sales_HkYearRates'
    | `Profit_Year${'Ml' | 'Jl'}${'' | 'Rates'}`
    | `${'Cost' | 'Wages'}_Year${'Moneys' | 'Rates'}`,
    OfYear
  > &
  Lists<'Sales_HtMonthData' | 'Sales_HkMonthData' | 'Cash_flow', OfMonth> & {
    Cash_ChindrenCompany?: { Nodes?: Titled[] | null } | null;
  };

interface Receivables {
  SumWillInMoney?: Figure;
  SumWillOutMoney?: Figure;
  WillInData?: Titled[] | null;
  WillOutData?: { Value: Figure }[] | null;
}

const yearCharts = (data: YearData) => ({
  contracts: zxCharts(data.Sales_HtYeaMoney ?? [], data.Sales_HtYearRates ?? []),
  contractMonths: lineYinChart(data.Sales_HtMonthData ?? []),
  received: zxCharts(data.Sales_Hk_YeaMoney ?? [], data.Sales_HkYearRates ?? []),
  receivedMonths: lineYinChart(data.Sales_HkMonthData ?? []),
  grossProfit: zxCharts(data.Profit_YearMl ?? [], data.Profit_YearMlRates ?? []),
  netProfit: zxCharts(data.Profit_YearJl ?? [], data.Profit_YearJlRates ?? []),
  accounts: pieData(
    t('资金分析'),
    (data.Cash_ChindrenCompany?.Nodes ?? []).map(({ Title, Value }) => ({ name: Title, value: Value })),
  ),
  cashFlow: twoLineChart(data.Cash_flow ?? []),
  costs: zxCharts(data.Cost_YearMoneys ?? [], data.Cost_YearRates ?? []),
  wages: zxCharts(data.Wages_YearMoneys ?? [], data.Wages_YearRates ?? []),
});

const comparison = './analysis/fxchild';

export class ManagementAnalysis extends YearPage {
  /** The whole group comes first. */
  Companlists: Company[] = [];
  curCompIDX?: Id = undefined;
  curComp = '';
  curMonth = 0;
  curDay = 0;
  /** Whether a company is being chosen. */
  isShow = false;
  orgData?: YearData = undefined;
  charts?: ReturnType<typeof yearCharts> = undefined;
  orgFaffData: Receivables = {};
  receivables?: ChartOptions = undefined;
  loadingReceivables = new Loading();
  private readonly askReceivables = ofNewest();

  onPageLoad(): void {
    const today = new Date();
    this.curMonth = today.getMonth() + 1;
    this.curDay = today.getDate();
    this.dateYear();
    void this.loading.run(() => this.featchDataComp());
  }

  private async featchDataComp(): Promise<void> {
    const answer = await askAnalysis<{ header?: DocumentHeader; Companlists?: Company[] | null }>({
      actionName: 'GetChdrenCompany',
    });
    if (!answer) refuseAnswer(answer);
    checkSession({ isNoLogin: false }, answer);
    const group = { CompanyId: 0, CompanyName: t('全集团') };
    this.Companlists = [group, ...(answer.Companlists ?? [])];
    this.compSelect(group);
  }

  featchData(): void {
    // The companies come first; their answer leads here.
    if (this.curCompIDX === undefined) return void (this.loading.hasFailed && this.loading.retry());
    void this.loading.run(() =>
      this.askNewest(this.ask<YearData>('CharData', this.curYear), (data) => {
        if (!data) refuseAnswer(data);
        this.orgData = markRaw(data);
        this.charts = markRaw(yearCharts(data));
        this.featchDataTwo();
      }),
    );
  }

  private ask<Answer extends object>(actionName: string, CurrYear: Id): Promise<Answer> {
    const CompanyId = this.curCompIDX;
    return askAnalysis({ CurrYear, ProfitType: 0, actionName, CompanyId, SaleMoneyValueType: 0 });
  }

  featchDataTwo(): void {
    void this.loadingReceivables.run(() => {
      const date = `${this.curYear}-${this.curMonth}-${this.curDay}`;
      return this.askReceivables(this.ask<Receivables>('PayinAndPayOutData', date), (data) => {
        if (!data) refuseAnswer(data);
        this.orgFaffData = markRaw(data);
        this.receivables = markRaw(twozhuChart(data.WillInData ?? [], data.WillOutData ?? []));
      });
    });
  }

  override dateImgShow(year: Id): void {
    this.showCompanies(false);
    super.dateImgShow(year);
  }
  override selectYear(): void {
    this.showCompanies(false);
    super.selectYear();
  }

  selectMonth(): void {
    const value = new Date(Number(this.curYear), this.curMonth - 1, this.curDay).getTime();
    const request = { type: 'MM-dd', title: t('选择日期'), value, start: '', end: '' } as const;
    window.nativeDate.selectDate(request, (date) => {
      const [month = 0, day = 0] = date.split('-').map(Number);
      this.curMonth = month;
      this.curDay = day;
      this.featchDataTwo();
    });
  }

  selectClick(): void {
    this.showCompanies(!this.isShow);
  }

  private showCompanies(isShown: boolean): void {
    this.isShow = isShown;
    window.changeBodyScroll(isShown);
    if (isShown) takeBackKey({ isOpen: () => this.isShow, leave: () => this.showCompanies(false) });
  }

  compSelect({ CompanyId, CompanyName }: Company): void {
    this.curCompIDX = CompanyId;
    this.curComp = CompanyName;
    this.showCompanies(false);
    this.featchData();
  }

  /** The host opens the comparison of the subsidiaries. */
  dataComp(): void {
    if (info.IsIOS()) callService('ServiceManager', 'openNewWebVC', [comparison]);
    else window.quorvelWeb?.openActivity(comparison);
  }
}
