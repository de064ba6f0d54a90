/** How the wages of a process are shared among those who did it, and what can be done about it. */
import { t } from '@/shell/language';
import type { Field } from '@/shell/page-document';

const rules = [
  ['平分', ''],
  ['按能力系数', '调整'],
  ['按工作时长', '设置'],
  ['手动填写比例', '设置'],
  ['每个人按总价', ''],
];

/** What the field of the rule holds, given its number; 0 for none. */
export function wageShare(rule: unknown): Pick<Field, 'value' | 'text' | 'remark'> {
  const [text, remark] = (rules[Number(rule) - 1] ?? ['', '']).map((word) => t(word));
  return { value: rule as Field['value'], text, remark };
}
