/**
 * The page on which the result of an inspection is entered: how much was looked at, and how much of it passed and
 * failed. What either is made up of is entered on a page of its own.
 */
import { fieldNamed, fieldsOf } from '@/document/form-fields';
import { readNumber } from '@/document/numbers';
import { isEmpty, isSet } from '@/document/values';
import { takeDefault } from '@/editor/field-defaults';
import type { FieldEvents } from '@/editor/field-events';
import type { FootButton } from '@/editor/save-buttons';
import { SmallForm } from '@/editor/small-form';
import type { ApproverChoice } from '@/frame/approver-layer';
import { runScript } from '@/frame/reply-steps';
import { problemOf } from '@/fields/entry-problem';
import { answerName } from '@/fields/picker';
import { openPartPage } from '@/fields/serial-numbers';
import { parseJson } from '@/shell/json';
import { t } from '@/shell/language';
import type { BillRecord, Field, FieldSource, PageDocument } from '@/shell/page-document';
import { maySave } from '@/shell/save-check';
import { resultKinds } from './field-kinds';
import { followsScript, type InspectionSave, saveByButton, saveInspection } from './inspection-save';
import { followInput, numbersFollow } from './inspection-sums';
import { plainValues, showTitles } from './plain-form';
import type { SplitEntry, SplitRequest } from './result-split';

/** The page on which a line is checked with others gives its name. */
type ResultBill = BillRecord & { cbName?: string };

/** An option as the server lists it in a field of the form. */
interface ListedOption {
  Sort1?: string;
  Ord?: string | number;
}

const optionsIn = ({ value, defvalue }: Field = {}): FieldSource => {
  const listed = (isEmpty(defvalue) ? undefined : parseJson<ListedOption[]>(value)) ?? [];
  return { options: listed.map(({ Sort1 = '', Ord = '' }) => ({ n: Sort1, v: Ord })) };
};

const events = {
  inputtextchange: 'inputTextChange',
  editdetail: 'editDetail',
} satisfies FieldEvents<ResultForm>;

export class ResultForm extends SmallForm {
  override reflect = resultKinds;
  override formEvents = events;

  override created() {
    super.created();
    Bill.NetVerGetBillCBParams = () => plainValues(this.bill);
    // No change of this form concerns the server before it is saved.
    Bill.doFieldCallBack = () => {};
    numbersFollow(() => fieldsOf(this.bill.groups));
  }
  override pageReady(document: PageDocument) {
    super.pageReady(document);
    showTitles(this.bill.groups);
    this.topbar.privateBtnEvent = true;
    fieldsOf(this.bill.groups).forEach(takeDefault);
  }
  override topBarClick() {
    return this.save();
  }
  /** A page that waits for the result hears a window message of this name. */
  private get opener(): string {
    return (this.bill as ResultBill).cbName ?? '';
  }
  override get footButtons(): FootButton[] {
    const [back, save] = this.opener ? ['取消', '确定'] : ['上一步', '保存'];
    return [
      { text: t(back!), run: () => this.returnLastPage(), isSecondary: true },
      { text: t(save!), run: () => void this.save() },
    ];
  }

  inputTextChange(field: Field) {
    followInput(field);
  }

  // What passed and failed is made up of

  editDetail({ dbname, title }: Field) {
    const fields = fieldsOf(this.bill.groups);
    const valueOf = (name: string) => fieldNamed(fields, name)?.value ?? '';
    const isFailure = dbname === 'FailNum';
    const result = isFailure ? 'FailJson' : 'OkJson';
    const cbName = answerName(String(valueOf('ProductID')));
    const JSONData: SplitRequest = {
      type: isFailure ? 0 : 1,
      num: isFailure || dbname === 'OkNum' ? readNumber(valueOf(dbname!)) || 0 : 0,
      productid: valueOf('ProductID'),
      unit: valueOf('Unit'),
      unitname: String(valueOf('UnitName')),
      numbit: this.qvml.header.numberbit,
      failopinion: optionsIn(fieldNamed(fields, 'FailOpinionJson')),
      spresult: optionsIn(fieldNamed(fields, 'SpMxResultJson')),
      qcrank: optionsIn(fieldNamed(fields, 'QCRankJson')),
      okorfailjson: String(valueOf(result)),
      title,
      cbName,
    };
    app.addMessageEvent<SplitEntry[]>(cbName, (entries) => {
      const stored = entries.map((entry) => ({ ...entry, Xlh: JSON.stringify(entry.Xlh) }));
      for (const field of fieldsOf(this.bill.groups)) {
        if (field.dbname === result) field.value = JSON.stringify(stored);
      }
    });
    openPartPage('view/quality-bill-result-edit', this.qvml, { JSONData });
  }

  // Saving

  private get saving(): InspectionSave {
    return {
      values: () => (maySave(this) ? Bill.NetVerGetBillCBParams() : undefined),
      follow: followsScript((script) => {
        if (this.opener) app.sendMessage(this.opener, 'refresh');
        app.sendMessage('onRefreshMessage');
        runScript(script);
      }),
    };
  }
  save() {
    return saveInspection({ ...this.saving, model: 'Bill' });
  }
  override confirmSp(choice: ApproverChoice) {
    return saveByButton(this.saving, choice);
  }
  commitBillVeriffields(): boolean {
    if (this.qvml.body.model !== 'bill') return true;
    const fields = this.bill.groups?.[0]?.fields ?? [];
    const required = fields.filter(({ notnull }) => isSet(notnull));
    const problem = required.map((field) => problemOf(field, fields)).find(Boolean);
    if (problem) ui.toast(problem);
    return !problem;
  }
}
