import type { Field } from '../../src/shell/page-document.ts';
import { choices as optionsOf, date, dates, select } from '../framework/fields.ts';
import type { Saved } from './saved.ts';

const options = optionsOf(['生产采购', '备货采购', '项目采购', '办公采购']);

export const choices = (saved: Saved): Field[] => [
  ...saved.twice((...place) => select(...place, options), 'selectbox', '单选', '2'),
  ...saved.twice(date, 'datebox', '日期', '2024-06-07'),
  ...saved.twice(dates, 'rangefield', '日期范围', '2024-06-07,2024-06-21'),
];
