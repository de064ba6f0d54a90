/** The figures of the operations dashboard, which opens at `/?open=view/statistics/business.html`. */
import { Random } from '../company/random.ts';
import type { PageRequest, Pages, ServiceAnswer } from '../framework/page.ts';

interface Month {
  /** As "2024-05". */
  Month: string;
  sales: number;
  expense: number;
  balance: number;
  produced: number;
}

/** The figures of a month: the same at every look. */
function monthOf(date: Date): Month {
  const random = new Random(date.getFullYear() * 12 + date.getMonth());
  const sales = random.whole(2_600_000, 4_200_000);
  const expense = random.whole(2_100_000, 3_400_000);
  const produced = random.whole(1_900_000, 3_100_000);
  const Month = date.toLocaleDateString('sv').slice(0, 7);
  return { Month, sales, expense, balance: 1_500_000 + sales - expense, produced };
}

/** The months from a date to today, or as many that lie some months back. */
function months(from: Date, back = 0): Month[] {
  const today = new Date();
  const count = (today.getFullYear() - from.getFullYear()) * 12 + today.getMonth() - from.getMonth() + 1;
  return Array.from({ length: count }, (_, place) =>
    monthOf(new Date(from.getFullYear(), from.getMonth() + place - back, 1)),
  );
}

const sum = (amounts: number[]) => amounts.reduce((total, amount) => total + amount, 0);
const inPeriod = (request: PageRequest) => months(new Date(request.text('StartTime')));
const salesIn = (request: PageRequest) => sum(inPeriod(request).map(({ sales }) => sales));

/** Names with their parts of a whole. */
type Shares = [name: string, share: number][];

const regions: Shares = [
  ['华东', 0.31],
  ['华南', 0.2],
  ['华北', 0.17],
  ['西南', 0.11],
  ['华中', 0.09],
  ['东北', 0.07],
  ['西北', 0.05],
];
const trades: Shares = [
  ['装备制造', 0.34],
  ['新能源', 0.27],
  ['轨道交通', 0.22],
  ['食品机械', 0.17],
];
/** By the kinds of money: what is spent, earned and paid. */
const money: Shares[] = [
  [
    ['差旅费', 0.04],
    ['办公费', 0.02],
    ['运输费', 0.05],
    ['招待费', 0.01],
  ],
  [
    ['合同收款', 0.82],
    ['服务收入', 0.13],
    ['其他收入', 0.05],
  ],
  [
    ['采购付款', 0.55],
    ['工资', 0.28],
    ['税费', 0.11],
  ],
];
const stock: Shares = [
  ['原材料', 0.42],
  ['半成品', 0.23],
  ['成品', 0.29],
  ['包装物', 0.06],
];

const split = <Entry>(
  total: number,
  shares: Shares,
  entry: (name: string, part: number, share: number) => Entry,
) => shares.map(([name, share]) => entry(name, Math.round(total * share), share));

const bestOf = (request: PageRequest, names: string[]) =>
  names.slice(0, 3).map((Name, place) => {
    const Ratio = [0.216, 0.154, 0.0975][place]!;
    return { Name, Ratio, TotalMoney: salesIn(request) * Ratio };
  });

function profitOf(all: Month[]) {
  const income = sum(all.map(({ sales }) => sales));
  const cost = sum(all.map(({ expense }) => expense));
  return { income, cost, profit: income - cost, ratio: (1 - cost / income) * 100 };
}

/** This month beside the one before, or this year beside the same months of the last. */
function profit(request: PageRequest) {
  const today = new Date();
  const isYear = request.text('Type') === '2';
  const start = new Date(today.getFullYear(), isYear ? 0 : today.getMonth(), 1);
  const [now, before] = [profitOf(months(start)), profitOf(months(start, isYear ? 12 : 1))];
  return {
    CurIncome: now.income,
    CurCost: now.cost,
    CurProfit: now.profit,
    IncomeChange: now.income - before.income,
    CostChange: now.cost - before.cost,
    ProfitChange: now.profit - before.profit,
    CurProfitRatio: now.ratio,
    ProfitRatioChange: now.ratio - before.ratio,
  };
}

const STOCK_COST = 6_480_000;
/** What is to be sold in a year, in ten thousands of yuan. */
const SALES_TARGET = 4000;

/** This year's sales beside their target. */
function salesWarning() {
  const Actual = profitOf(months(new Date(new Date().getFullYear(), 0, 1))).income;
  const WarnFlag = Actual < SALES_TARGET * 10_000 ? 2 : 3;
  return { WarnFlag, TargetName: '销售目标预警', Actual, Target: SALES_TARGET, UnitName: '万元' };
}

const actions: Record<string, ((request: PageRequest) => unknown) | undefined> = {
  InitAlarmSetting: () => ({ ready: true }),
  // Minutes.
  GetRefreshIterval: () => 5,
  GetTotalSaleMoney: (request) => ({ TotalMoney: salesIn(request) }),
  GetSaleMoneyCompare: (request) =>
    split(
      salesIn(request),
      request.text('CompareType') === '2' ? trades : regions,
      (CompareName, TotalMoney) => ({
        CompareName,
        TotalMoney,
      }),
    ),
  GetSaleBestCustomer: (request) =>
    bestOf(
      request,
      request.company.customers.map(({ title }) => title),
    ),
  GetCurrentCash: () => ({ CashTotal: 8_426_300, ShouldRecevice: 5_213_750, ShouldPay: 3_087_420 }),
  GetCashTrend: (request) =>
    inPeriod(request).map(({ Month, sales, expense, balance }) => ({
      Month,
      Income: sales,
      Expense: expense,
      Balance: balance,
    })),
  GetFeeDistribute: (request) =>
    split(salesIn(request), money[request.number('Type') - 1] ?? [], (TypeItemName, TypeItemMoney) => ({
      TypeItemName,
      TypeItemMoney,
    })),
  GetProfitAnalysis: profit,
  GetAllCost: () => ({ StockAllCost: STOCK_COST, InventoryTurnover: 38.4 }),
  GetStockCostDistribute: () =>
    split(STOCK_COST, stock, (ProductSort, Cost, CostRatio) => ({ ProductSort, Cost, CostRatio })),
  GetBestSellers: ({ company }) =>
    company.products
      .slice(0, 3)
      .map(({ title }, place) => ({ ProductName: title, InventoryDays: 6.5 + place * 2.25 })),
  GetOrderRemind: () => ({ RushOrders: 12, OverDueOrders: 3 }),
  GetProductivity: (request) => inPeriod(request).map(({ Month, produced }) => ({ Month, Money: produced })),
  GetHumanEffect: (request) => {
    const TotalPeople = request.company.staff.length;
    return { TotalMoney: salesIn(request), TotalPeople, AverageMoney: salesIn(request) / TotalPeople };
  },
  GetHumanEffectBest: (request) =>
    bestOf(
      request,
      request.company.staff.map(({ name }) => name),
    ),
  GetRiskWarn: () => [
    { WarnFlag: 1, TargetName: '生产逾期预警', Actual: 3, Target: 5, UnitName: '单' },
    { WarnFlag: 3, TargetName: '库存周转率预警', Actual: 38.4, Target: 30, UnitName: '天/次' },
    salesWarning(),
    { WarnFlag: 1, TargetName: '应收账款预警', Actual: 5_213_750, Target: 600, UnitName: '万元' },
  ],
};

export const pages: Pages = {
  'SYSN/json/comm/CubrelBoardApi.ashx': (request) =>
    actions[request.query.get('actionName') ?? '']?.(request) as ServiceAnswer,
};

export const english = {
  企业经营大盘: 'Business dashboard',
  本年: 'This year',
  本月: 'This month',
  最近刷新: 'Updated',
  客: 'Customers',
  财: 'Cash',
  货: 'Goods',
  产: 'Output',
  经营预警: 'Warnings',
  销售总额: 'Sales',
  万元: '10k yuan',
  销售业绩区域对比: 'Sales compared',
  区域: 'Region',
  销售业绩贡献最大客户: 'Best customers',
  贡献: 'Share',
  现金银行总额: 'Cash and bank',
  近三月应收总额: 'To receive, 3 months',
  近三月应付总额: 'To pay, 3 months',
  现金流走势: 'Cash flow',
  支出: 'Payments',
  收入: 'Income',
  费用: 'Expenses',
  余额: 'Balance',
  利润分析: 'Profit',
  成本: 'Cost',
  利润: 'Profit',
  利润率: 'Profit rate',
  比上: 'vs last',
  库存周转率: 'Stock turnover',
  '天/次': 'days',
  存货总成本: 'Cost of stock',
  库存成本分布: 'Cost of stock by category',
  畅销品: 'Best sellers',
  '15天内紧急订单': 'Urgent, 15 days',
  逾期交付订单: 'Overdue',
  本年销售总额: 'Sales this year',
  总人数: 'People',
  平均人效: 'Sales per person',
  销售业绩贡献最大员工: 'Best employees',
  大于目标值: 'Over target',
  小于目标值: 'Under target',
  目标: 'Target',
  生产逾期预警: 'Late production',
  库存周转率预警: 'Stock turnover',
  应收账款预警: 'Receivables',
};
