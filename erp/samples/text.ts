import type { Field } from '../../src/shell/page-document.ts';
import { lines, mobile, text as textbox } from '../framework/fields.ts';
import type { Saved } from './saved.ts';

export const text = (saved: Saved): Field[] => [
  ...saved.twice(textbox, 'textbox', '单行文本', '三月备货 A-17'),
  ...saved.twice(mobile, 'mobile', '手机', '13900002001'),
  ...saved.twice(lines, 'textarea', '多行文本', '外箱贴好标签。\n送到二号门，提前一小时来电。'),
];
