/** What a reader wants to know first of a bill: what was decided, about how much, and by whom. */
import { isEmpty } from '@/document/values';
import { isApprovalGroup, type RecordedStep } from '@/frame/approval-steps';
import { t } from '@/shell/language';
import type { Field } from '@/shell/page-document';
import type { DetailPage } from './detail-page';
import { isShown, lineForm } from './line-forms';

export interface Decision {
  amount?: Field;
  state?: Field;
  /** The last step of the approval that someone has taken. */
  step?: RecordedStep;
}

const isAmount = ({ uitype = '', dbtype = '' }: Field) =>
  ['moneybox', 'fmoneybox'].includes(uitype) || dbtype === 'money';

const isState = ({ caption, title }: Field) =>
  ['状态', '审批状态'].some((name) => (caption || title) === t(name));

/** Reads it from the lines of the first group, and from the approval records wherever they stand. */
export function decisionOf(page: DetailPage, fields: readonly Field[]): Decision {
  const filled = fields.filter(
    (field) =>
      isShown(field) && !(isEmpty(field.text) && isEmpty(field.value)) && lineForm(field, page) === 'text',
  );
  const amount = filled.find(isAmount);
  const state = filled.find(isState);
  const steps = (page.bill.groups ?? [])
    .filter(isApprovalGroup)
    .flatMap((group) => page.dealRecodeList(group));
  const step = steps.filter(({ type, handleTime }) => handleTime && Number(type) < 3).pop();
  return amount || step ? { amount, state, step } : {};
}
