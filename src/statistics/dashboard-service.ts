/** The service that knows the figures of the operations dashboard: what each is asked with, and what it is shown as. */
import { refuseAnswer } from '@/own-pages/service';
import { applicationRoot } from '@/shell/addresses';
import { postWithoutAsking } from '@/shell/consent';
import { t } from '@/shell/language';
import type { RequestOptions } from '@/shell/requests';
import {
  type Fee,
  initCashCanvas1,
  initCashCanvas2,
  initGoodsCanvas,
  initProduceCanvas,
  initSalesCanvas,
} from './dashboard-charts';
import {
  formatNum,
  type Profit,
  profitAnalysis,
  renderRank,
  renderRank2,
  twoDecimals,
  warningTile,
} from './dashboard-texts';
import type { Figure } from './figures';

export const [MONTH, YEAR] = [1, 2];

/** What the user has chosen, and the period that follows from it. */
export interface RequestState {
  /** This month or this year. */
  dateType: number;
  /** What sales are compared by: 1 regions, 2 industries. */
  CompareType: number;
  /** The kind of money in the ring, as `cashKinds` has them. */
  CashType: number;
  StartTime: Date;
  /** Nothing before the figures were first asked for. */
  EndTime?: Date;
}

/** By their numbers; 0 is none. */
export const cashKinds = ['', '费用', '收入', '支出'];

export const yearStart = (date: Date) => new Date(date.getFullYear(), 0, 1);

const period = ({ StartTime, EndTime }: RequestState) => ({ StartTime, EndTime });
const yearToDate = ({ StartTime, EndTime }: RequestState) => ({ StartTime: yearStart(StartTime), EndTime });

interface FigureRule<Shown> {
  datums(state: RequestState): Record<string, unknown>;
  read(answer: unknown, state: RequestState): Shown;
}

type Datums = FigureRule<unknown>['datums'];

/** A record; null stands for one without figures. Anything else is a failure. */
const record = <Members, Shown>(
  datums: Datums,
  show: (record: Members, state: RequestState) => Shown,
): FigureRule<Shown> => ({
  datums,
  read: (answer, state) =>
    typeof answer === 'object' ? show((answer ?? {}) as Members, state) : refuseAnswer(answer),
});

/** A list; servers send null for empty ones. */
const list = <Entry, Shown>(
  datums: Datums,
  show: (list: Entry[], state: RequestState) => Shown,
): FigureRule<Shown> => ({
  datums,
  read: (answer, state) => show(Array.isArray(answer) ? answer : [], state),
});

/** A chart needs something to show. */
const chart = <Entry, Shown>(datums: Datums, draw: (list: Entry[], state: RequestState) => Shown) =>
  list(datums, (entries: Entry[], state) => (entries.length ? draw(entries, state) : undefined));

type Amounts<Names extends string> = Partial<Record<Names, Figure>>;

/** By the actions of the service. */
export const figureRules = {
  GetTotalSaleMoney: record(period, ({ TotalMoney }: Amounts<'TotalMoney'>) => formatNum(TotalMoney)),
  GetSaleMoneyCompare: chart(
    (state) => ({ ...period(state), CompareType: state.CompareType }),
    initSalesCanvas,
  ),
  GetSaleBestCustomer: list(period, renderRank),
  GetCurrentCash: record(
    period,
    ({ CashTotal, ShouldRecevice, ShouldPay }: Amounts<'CashTotal' | 'ShouldRecevice' | 'ShouldPay'>) => ({
      total: formatNum(CashTotal),
      toReceive: formatNum(ShouldRecevice),
      toPay: formatNum(ShouldPay),
    }),
  ),
  GetCashTrend: chart(period, initCashCanvas1),
  GetFeeDistribute: chart(
    (state) => ({ ...period(state), Type: state.CashType }),
    (fees: Fee[], { CashType }) => initCashCanvas2(fees, t(cashKinds[CashType]!)),
  ),
  GetProfitAnalysis: record(
    ({ dateType }) => ({ Type: dateType }),
    (profit: Profit, { dateType }) => profitAnalysis(profit, dateType === YEAR),
  ),
  GetAllCost: record(
    period,
    ({ StockAllCost, InventoryTurnover }: Amounts<'StockAllCost' | 'InventoryTurnover'>) => ({
      cost: formatNum(StockAllCost),
      turnover: twoDecimals(InventoryTurnover),
    }),
  ),
  GetStockCostDistribute: chart(() => ({ StartTime: '1990-01-01', EndTime: '2121-01-01' }), initGoodsCanvas),
  GetBestSellers: list(period, renderRank2),
  GetOrderRemind: record(
    yearToDate,
    ({ RushOrders, OverDueOrders }: Amounts<'RushOrders' | 'OverDueOrders'>) => ({
      rush: RushOrders,
      overdue: OverDueOrders,
    }),
  ),
  GetProductivity: chart(period, initProduceCanvas),
  GetHumanEffect: record(
    yearToDate,
    ({ TotalMoney, TotalPeople, AverageMoney }: Amounts<'TotalMoney' | 'TotalPeople' | 'AverageMoney'>) => ({
      total: formatNum(TotalMoney),
      people: TotalPeople,
      average: formatNum(AverageMoney),
    }),
  ),
  GetHumanEffectBest: list(yearToDate, renderRank),
  GetRiskWarn: list(period, (warnings: Parameters<typeof warningTile>[0][]) => warnings.map(warningTile)),
};

export type FigureName = keyof typeof figureRules;

/** What is shown of each figure; nothing before its first answer. */
export type Figures = {
  [Name in FigureName]?: ReturnType<(typeof figureRules)[Name]['read']>;
};

/** Asks the service for something. The user has been told of a failure when this rejects. */
export async function ask(
  action: string,
  datums: Record<string, unknown> = {},
  options: RequestOptions = {},
): Promise<unknown> {
  const url = `${applicationRoot()}SYSN/json/comm/CubrelBoardApi.ashx?actionName=${action}`;
  const dashboardOptions = { unguarded: true, plainHeaders: true, anyValue: true, ...options };
  const answer = await postWithoutAsking<unknown>(url, window.getParams(datums), dashboardOptions);
  // A text is no figure, nor is a command, which has been carried out.
  if (!options.mayBeEmpty && (typeof answer === 'string' || answer === undefined)) throw answer;
  return answer;
}
