/** The operations dashboard: how customers, cash, goods, production and people are doing, this year or this month. */
import { markRaw } from 'vue';
import { timeText } from '@/shell/date-text';
import { storedHostUrl } from '@/shell/addresses';
import { pageLanguage } from '@/shell/language';
import { ofNewest } from '@/shell/latest';
import {
  initCashCanvas1,
  initCashCanvas2,
  initGoodsCanvas,
  initProduceCanvas,
  initSalesCanvas,
} from './dashboard-charts';
import {
  ask,
  type FigureName,
  figureRules,
  type Figures,
  type RequestState,
  YEAR,
  yearStart,
} from './dashboard-service';
import { readLanguage } from './dashboard-shell';

const MINUTE = 60_000;
/** Where the server names no interval. */
const LONG = 100 * MINUTE;
/** A timer can't wait longer, and would run all the time. */
const LONGEST = 2 ** 31 - 1;

export function refreshPeriod(minutes: unknown): number {
  const period = Number(minutes) * MINUTE;
  return period > 0 ? Math.min(period, LONGEST) : LONG;
}

export class Dashboard implements RequestState {
  dateType = YEAR;
  CompareType = 1;
  CashType = 1;
  StartTime = yearStart(new Date());
  EndTime?: Date = undefined;
  language = pageLanguage();
  /** What is shown. The charts stand empty at first. */
  figures: Figures = {
    GetSaleMoneyCompare: markRaw(initSalesCanvas()),
    GetCashTrend: markRaw(initCashCanvas1()),
    GetFeeDistribute: markRaw(initCashCanvas2()),
    GetStockCostDistribute: markRaw(initGoodsCanvas()),
    GetProductivity: markRaw(initProduceCanvas()),
  };
  private readonly questions = new Map<FigureName, ReturnType<typeof ofNewest>>();

  /** The host is ready. */
  async start(): Promise<void> {
    info.hosturl = storedHostUrl();
    try {
      await ask('InitAlarmSetting', {}, { mayBeEmpty: true });
      this.init();
      await this.timeRefresh();
    } catch (failure) {
      // The user has been told.
      console.warn(failure);
    }
  }

  /** From now on, the figures are asked for as often as the server says. */
  async timeRefresh(): Promise<void> {
    const minutes = await ask('GetRefreshIterval', {}, { mayBeEmpty: true });
    setInterval(() => this.init(), refreshPeriod(minutes));
  }

  /** Asks for all figures, up to this moment. */
  init(): void {
    const now = new Date();
    this.language = readLanguage();
    this.EndTime = now;
    this.StartTime = this.dateType === YEAR ? yearStart(now) : new Date(now.getFullYear(), now.getMonth(), 1);
    this.refreshKe();
    this.refreshCai();
    this.refreshHuo();
    this.refreshChan();
    this.refreshRen();
    this.load('GetRiskWarn');
  }

  get refreshedAt(): string {
    return this.EndTime ? timeText(this.EndTime) : '';
  }

  private load(...names: FigureName[]): void {
    for (const name of names) void this.loadFigure(name).catch(console.warn);
  }

  /** Until an answer comes, and after a failure, the figure stays as it was. */
  private loadFigure(name: FigureName): Promise<void> {
    const { datums, read } = figureRules[name];
    const question = this.questions.get(name) ?? ofNewest();
    this.questions.set(name, question);
    return question(ask(name, datums(this)), (answer) => {
      const shown = read(answer, this);
      Object.assign(this.figures, { [name]: shown && typeof shown === 'object' ? markRaw(shown) : shown });
    });
  }

  refreshKe(): void {
    this.load('GetTotalSaleMoney', 'GetSaleMoneyCompare', 'GetSaleBestCustomer');
  }
  refreshCai(): void {
    this.load('GetCurrentCash', 'GetCashTrend', 'GetFeeDistribute', 'GetProfitAnalysis');
  }
  refreshHuo(): void {
    this.load('GetAllCost', 'GetStockCostDistribute', 'GetBestSellers');
  }
  refreshChan(): void {
    this.load('GetOrderRemind', 'GetProductivity');
  }
  refreshRen(): void {
    this.load('GetHumanEffect', 'GetHumanEffectBest');
  }

  choosePeriod(type: number): void {
    this.dateType = type;
    this.init();
  }
  chooseComparison(type: number): void {
    this.CompareType = type;
    this.refreshKe();
  }
  chooseCash(type: number): void {
    this.CashType = type;
    this.load('GetFeeDistribute');
  }
}
