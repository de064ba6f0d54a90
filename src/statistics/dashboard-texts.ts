/** The figures of the operations dashboard as texts: amounts in units of ten thousand, shares, rankings and warnings. */
import { fixedDecimals } from '@/document/numbers';
import { isEmpty } from '@/document/values';
import { phrase, t } from '@/shell/language';
import type { Figure } from './figures';
import { format } from './number-text';

export const TEN_THOUSAND = 1e4;

/** An amount in units of ten thousand. One that is missing says so. */
export const formatNum = (value: Figure): string => format(fixedDecimals(Number(value) / TEN_THOUSAND, 2));

/** A number with two decimals. */
export const twoDecimals = (value: Figure): string => (isEmpty(value) ? '' : fixedDecimals(Number(value), 2));

export interface RankEntry {
  name: string;
  /** What is said of it, from left to right. */
  notes: string[];
}

export interface Seller {
  Name?: string | null;
  Ratio?: Figure;
  TotalMoney?: Figure;
}

/** Customers or employees, by what they have brought in. */
export const renderRank = (list: Seller[]): RankEntry[] =>
  list.map(({ Name, Ratio, TotalMoney }) => ({
    name: Name ?? '',
    notes: [
      `${t('贡献')}: ${isEmpty(Ratio) ? '' : twoDecimals(Number(Ratio) * 100)}%`,
      `${formatNum(TotalMoney)} ${t('万元')}`,
    ],
  }));

/** Products, by how soon they are sold. */
export const renderRank2 = (list: { ProductName?: string | null; InventoryDays?: Figure }[]): RankEntry[] =>
  list.map(({ ProductName, InventoryDays }) => ({
    name: ProductName ?? '',
    notes: [phrase(twoDecimals(InventoryDays), t('天/次'))],
  }));

export type Profit = Partial<
  Record<
    | 'CurIncome'
    | 'IncomeChange'
    | 'CurCost'
    | 'CostChange'
    | 'CurProfit'
    | 'ProfitChange'
    | 'CurProfitRatio'
    | 'ProfitRatioChange',
    Figure
  >
>;

export interface ProfitItem {
  title: string;
  value: string;
  /** What the change is measured against. */
  since: string;
  change: string;
  hasFallen: boolean;
  unit: string;
  /** What stands between a value and its unit where both are read out. */
  gap: string;
}

type Sized = (value: number) => number;

/** Only the minus of a value tells a loss from a profit; changes stand beside an arrow. */
const profitItems: [word: string, value: keyof Profit, size: Sized, change: keyof Profit][] = [
  ['收入', 'CurIncome', Math.abs, 'IncomeChange'],
  ['成本', 'CurCost', Math.abs, 'CostChange'],
  ['利润', 'CurProfit', Number, 'ProfitChange'],
  ['利润率', 'CurProfitRatio', Number, 'ProfitRatioChange'],
];

/** Without the zeros at its end. */
const rateText = (value: Figure) => (isEmpty(value) ? '' : String(Number(twoDecimals(value))));

export const profitAnalysis = (profit: Profit, isYear: boolean): ProfitItem[] =>
  profitItems.map(([word, value, size, change]) => {
    const isRate = word === '利润率';
    const text = (figure: Figure, sized: Sized) =>
      (isRate ? rateText : formatNum)(figure === undefined ? undefined : sized(Number(figure)));
    return {
      title: phrase(t(isYear ? '本年' : '本月'), t(word)),
      value: text(profit[value], size),
      since: phrase(t('比上'), t(isYear ? '年' : '月')),
      change: text(profit[change], Math.abs),
      hasFallen: Number(profit[change]) < 0,
      unit: isRate ? '%' : t('万元'),
      gap: isRate ? '' : ' ',
    };
  });

export interface Warning {
  WarnFlag: number | string;
  TargetName?: string | null;
  Actual?: Figure;
  Target?: Figure;
  UnitName?: string | null;
}

export interface WarningTile {
  look: 'normal' | 'yellow' | 'blue';
  figure: string;
  name: string;
}

const looks: Record<string, WarningTile['look'] | undefined> = { 1: 'normal', 2: 'yellow' };

function warningFigure({ TargetName, Actual, UnitName }: Warning): string {
  if (TargetName === '生产逾期预警') return String(Actual ?? '');
  return TargetName === '库存周转率预警' ? phrase(twoDecimals(Actual), t(UnitName ?? '')) : formatNum(Actual);
}

export const warningTile = (warning: Warning): WarningTile => ({
  look: looks[warning.WarnFlag] ?? 'blue',
  figure: warningFigure(warning),
  name:
    warning.TargetName === '销售目标预警'
      ? `${t('目标')}:${phrase(warning.Target ?? '', t(warning.UnitName ?? ''))}`
      : t(warning.TargetName ?? ''),
});
