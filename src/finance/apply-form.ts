/** The forms on which expenses are applied for, used and claimed, and those of their lines. */
import { cellContent } from '@/document/cells';
import { fieldsOf } from '@/document/form-fields';
import { leadingNumber } from '@/document/numbers';
import type { Choice } from '@/editor/field-answers';
import type { TextRecord } from '@/fields/text-kinds';
import { holdTaps } from '@/frame/commands';
import { t } from '@/shell/language';
import { latest } from '@/shell/latest';
import type { Field, FieldOption, Group, PageDocument } from '@/shell/page-document';
import { maySave } from '@/shell/save-check';
import { askBudget, type Budget, control, noteOnClaim, withNotes } from './budget';
import { FormWithLines } from './form-with-lines';

const SAVE = 'save';

const ask = latest();

const isNothing = ({ value }: Field = {}) => !leadingNumber(value as string);

/** What every form has of these; a total can be entered while there are no lines. */
function showTotals(fields: Field[]): void {
  for (const field of fields) {
    if (field.id === 'allnum') field.display = 'readonly';
    if (field.id === 'allmoney') field.display = isNothing(field) ? 'editable' : 'readonly';
  }
}

export class ApplyForm extends FormWithLines {
  override formEvents = {
    applytypecallback: 'applyCallback',
    applytimecallback: 'applytimecallback',
    listcallback: 'listcallback',
  };
  /** The last answer about the budget. Its notes aren't written into the lines, which are posted. */
  budget: Budget | undefined = undefined;

  /** What an excess of the budget comes to; empty until the server has told. */
  get ControlType(): Budget['controltype'] {
    return this.budget?.controltype ?? '';
  }

  get isClaim(): boolean {
    return this.bill.uitype === 'bill.paybx.add';
  }

  override pageReady(document: PageDocument) {
    super.pageReady(document);
    showTotals(fieldsOf(this.bill.groups));
    if (this.isClaim) void this.applytimecallback();
  }

  // Choices

  /** A project knows how it is billed. */
  listcallback({ src, BillType }: Choice) {
    if (src?.id !== 'chance' || !BillType) return;
    for (const field of fieldsOf(this.bill.groups)) {
      if (field.id === 'BillType') field.value = cellContent(BillType).value as Field['value'];
    }
  }

  // Lines

  override billrefreshdoRefreshApplyList(groups: Group[]) {
    super.billrefreshdoRefreshApplyList(groups);
    const [head] = this.bill.groups ?? [];
    const total = head?.fields.find(({ id }) => id === 'allmoney');
    const sheets = head?.fields.find(({ id }) => id === 'allnum');
    if (total) total.display = isNothing(total) && isNothing(sheets) ? 'editable' : 'readonly';
  }
  override billrefreshdoRefreshExpenditureList(groups: Group[], entered: Field[]) {
    super.billrefreshdoRefreshExpenditureList(groups, entered);
    void this.applytimecallback();
  }
  override dealProductMx(field: Field = {}, group = '') {
    const { budget } = this;
    const { table } = field.source ?? {};
    if (!budget || !table || group !== t('报销明细')) return super.dealProductMx(field, group);
    return super.dealProductMx({ ...field, source: { table: withNotes(table, budget) } }, group);
  }

  // The budget

  /** Asks what is left of it: at the start, for another date, when lines have changed, and before a claim is saved. */
  async applytimecallback(change?: Pick<FieldOption, 'v'> | typeof SAVE) {
    const isSave = change === SAVE;
    const date = isSave ? undefined : change?.v;
    const question = () => askBudget(this.budgetValues(date), this.qvml.body);
    // The user has been told of a failure by then.
    const answer = isSave ? holdTaps(question) : question();
    await ask(answer, (budget) => this.showBudget(budget)).catch(console.warn);
    if (isSave && (await answer.catch(() => undefined))) await this.updatedCommit();
  }
  private showBudget(budget: Budget) {
    this.budget = budget;
    for (const { caption, fields } of this.bill.groups ?? []) {
      if (caption !== t('基本信息')) continue;
      const claimed = fields.filter((field) => field.caption === t('报销金额'));
      for (const field of claimed as TextRecord[]) field.remBudget = noteOnClaim(budget);
    }
  }
  private budgetValues(date: unknown) {
    const values = new Map(Bill.NetVerGetBillCBParams());
    // The address of the tool names the claim.
    const [, parameter = ''] = this.topbar.tools[0]?.url?.split('&') ?? [];
    values.set('paybxid', parameter.split('=')[1]);
    values.set('Cateid', values.get('cateid')).set('ret', date ?? values.get('bxdate'));
    values.set('__msgid', 'BudgetMoney').delete('cateid');
    return values;
  }

  // Saving

  protected override commitForm() {
    return this.isClaim ? this.applytimecallback(SAVE) : super.commitForm();
  }
  /** A claim over its budget is refused, approved by more, or saved when the user wants it. */
  async updatedCommit() {
    const kind = Number(this.ControlType);
    if (kind === control.refused) return ui.toast(t('超出预算，保存失败'));
    if (kind === control.approved && !(await this.agrees('确认后将进入超额预算审批'))) return undefined;
    if (kind === control.noted && !(await this.agrees('确定要保存吗？'))) return undefined;
    return this.sureSave();
  }
  private async agrees(question: string): Promise<boolean> {
    const options = { title: t('超出预算'), btns: [t('取消'), t('确定')] };
    return (await holdTaps(() => ui.confirm(t(question), options))) === 'confirm';
  }
  /** The form may have changed while the user was asked. */
  override async sureSave() {
    if (!maySave(this)) return;
    const isApproved = Number(this.ControlType) === control.approved;
    const more: [string, unknown][] = this.isClaim ? [['sptype', isApproved ? '1' : '']] : [];
    await this.postForm(more, this.saveEnds, this.commitData.cmdkey);
  }
}
