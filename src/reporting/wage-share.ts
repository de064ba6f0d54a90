/** What a report of work says of the rule by which wages are shared, and how it hears of another rule. */
import { Answers } from '@/editor/answers';
import { t } from '@/shell/language';
import type { Field } from '@/shell/page-document';

/** What the page answers on which the rule is changed. */
let answers: Answers | undefined;

export function hearOfShares(take: (rule: unknown) => void): void {
  answers = new Answers('wageShare');
  answers.take('updatewagesharerolecallback', take);
}

/** That page opens for this form. */
export const expectShare = (): void => answers?.expect();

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
