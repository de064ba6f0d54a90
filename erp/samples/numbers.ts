import type { Field } from '../../src/shell/page-document.ts';
import { money, number } from '../framework/fields.ts';
import type { Saved } from './saved.ts';

export const numbers = (saved: Saved): Field[] => [
  ...saved.twice(number, 'numberbox', '数量', '12.50'),
  ...saved.twice(money, 'moneybox', '金额', '1680.00'),
];
