import type { Field } from '../../src/shell/page-document.ts';
import { field, money, number } from '../framework/fields.ts';
import type { Saved } from './saved.ts';

export const numbers = (saved: Saved): Field[] => [
  ...saved.twice(number, 'numberbox', '数量', '12.50'),
  ...saved.twice((...at) => field('intbox', ...at, { max: 500 }), 'intbox', '整数', '24'),
  ...saved.twice((...at) => field('changenum', ...at, { unit: '箱' }), 'changenum', '步进数量', '3.00'),
  ...saved.twice(money, 'moneybox', '金额', '1680.00'),
  ...saved.twice((...at) => field('ratebitbox', ...at, { unit: '%' }), 'ratebitbox', '百分比', '13.00'),
  field('none', 'none', '只读单元格', '合计 1692.50'),
];

export const english = {
  整数: 'Whole number',
  步进数量: 'Quantity in steps',
  百分比: 'Rate',
  只读单元格: 'Cell',
};
