/** The form on which an employee applies for leave, overtime and the like. The kind decides which fields it shows. */
import type { BillValues } from '@/document/bill-values';
import { eventName, fieldCallback } from '@/document/field-callback';
import { fieldNamed, fieldsOf, linkTitles } from '@/document/form-fields';
import { tellServer } from '@/document/questions';
import { isEmpty } from '@/document/values';
import type { Choice } from '@/editor/field-answers';
import { keepField } from '@/editor/kept-fields';
import { SmallForm } from '@/editor/small-form';
import { kindsOf } from '@/fields/field-kinds';
import { chosenOption, hasValue, optionsOf } from '@/fields/options';
import type { ApproverChoice } from '@/frame/approver-layer';
import { addApprovers, approversOf, saveButtonOf, showApprovers } from '@/frame/approvers';
import { mayPost, type ReplyStep, runCommand } from '@/frame/commands';
import { plainEnvelope } from '@/frame/plain-envelope';
import { nothingCame, runScript, runsScript, tells } from '@/frame/reply-steps';
import type { Tool } from '@/frame/tools';
import { t } from '@/shell/language';
import type { Field, PageDocument } from '@/shell/page-document';
import { expectClose } from '@/shell/refresh';
import { readsAsSuccess } from '@/shell/requests';
import { problemIn } from './application-checks';

/** The tool that was tapped, or the button of the sheet with the approvers. */
interface FormTool extends Tool {
  uitype?: string;
  n?: string;
}

const kinds = kindsOf({
  'input-text': ['text', 'textbox', 'source', 'webbox', 'editor', 'nullspace'],
  'input-text-number': ['numberbox', 'intbox'],
  'money-box': ['moneybox'],
  'select-box': ['selectbox', 'select'],
  'select-multi-box': ['checkbox', 'checkboxs', 'selectcheckbox'],
  'date-box': ['date', 'datetime', 'datebox'],
  'html-field': ['htmlfield'],
  'link-box': ['linkbox'],
  'input-textarea': ['textarea'],
  'radio-group': ['radioboxs', 'radio'],
  'bill-field-editor': ['editorbox'],
});

/** A default is there from the beginning, as if it had been entered. */
function takeDefault(field: Field): void {
  const { uitype, defvalue } = field;
  const hasDefault = typeof defvalue === 'string' && defvalue !== '';
  if (uitype === 'linkbox') field.text = linkTitles(field);
  if (hasDefault) field.value = defvalue;
  if (uitype === 'selectbox' && hasDefault) field.text = chosenOption(field)?.n ?? '';
  if (uitype === 'textbox') field.text = field.value;
}

/** A field that the server has made anew. */
function prepared(field: Field): Field {
  if (isEmpty(field.value)) field.value = field.defvalue;
  if (isEmpty(field.text)) field.text = field.value;
  if (field.dbname === 'ApplyType') field.text = chosenOption(field)?.n ?? field.text;
  return field;
}

/** The first statement of a script. */
const firstOf = (script: string) => /^(?:"(?:[^"\\]|\\.)*"|'(?:[^'\\]|\\.)*'|[^;"'])*/s.exec(script)?.[0];

const saysSaved = (script: string) =>
  script.toLowerCase().includes(t('成功').toLowerCase()) && readsAsSuccess(script);

export class ApplicationForm extends SmallForm {
  override reflect = kinds;
  override kindOf = ({ uitype, type = '' }: Field): string => uitype || type;
  override formEvents = {
    applytypecallback: 'applyCallback',
    applyusercallback: 'applyCallback',
    applytimecallback: 'applyCallback',
    inputtextchange: 'applyCallback',
  };
  /** What the fields held when the server had filled them in, by their names. */
  private readonly filled = new Map<string | undefined, unknown>();

  private get fields(): Field[] {
    return this.bill.groups?.[0]?.fields ?? [];
  }

  override pageReady(document: PageDocument): void {
    super.pageReady(document);
    this.topbar.privateBtnEvent = true;
    this.initDataExchange();
    this.askForKind();
  }

  initDataExchange(): void {
    for (const field of fieldsOf(this.bill.groups)) takeDefault(field);
    this.noteFilled(this.fields);
  }
  private noteFilled(fields: Field[]): void {
    for (const { dbname, value } of fields) this.filled.set(dbname, value);
  }

  /** The address names the application, or its kind: the server says what belongs to that. */
  private askForKind(): void {
    const field = fieldNamed(this.fields, 'ApplyType');
    const callback = field && fieldCallback(field);
    if (!callback || !/OnlyID|ord/.test(this.qvml.url ?? '')) return;
    const kind = optionsOf(field).find((option) => hasValue(option, field.value || field.defvalue));
    if (!kind) return;
    field.text = kind.n;
    void this.applyCallback({ ...kind, dbname: field.dbname, callback });
  }

  // Changes

  /** What a field holds, or else what stands for it. What the user has emptied stays empty. */
  private held({ dbname, value, defvalue, text }: Field, orText = false): unknown {
    const isEntered = String(value ?? '') !== String(this.filled.get(dbname) ?? '');
    return isEntered ? value : value || defvalue || (orText && text) || '';
  }

  private valuesAtChange(event: string): BillValues {
    const values: BillValues = new Map([
      ['__billid', undefined],
      ['__billbackevent', event],
      ['__billuiinfo', JSON.stringify(this.bill.ui)],
    ]);
    for (const field of this.fields) {
      const { dbname = '', value, defvalue, text } = field;
      if (dbname === 'Title') values.set(dbname, text || '');
      else if (dbname === 'Whenlong') values.set(dbname, defvalue || '');
      else if (dbname === 'UnitID' || dbname === 'Unit') values.set(dbname, '');
      else if (dbname === 'IsLoop') values.set(dbname, value);
      else if (dbname !== 'UnitInfo') values.set(dbname, this.held(field, true));
    }
    return values.set('__uilayout', this.layout);
  }
  private get layout(): unknown {
    return Bill.NetVerGetBillCBParams().get('__uilayout');
  }

  /** A change that concerns other fields: the server makes them anew. */
  override applyCallback(change: Choice): Promise<void> | void {
    if (!change.callback) return undefined;
    const event = eventName(change as Field) ?? '';
    const element = {
      TagName: 'INPUT',
      ID: change.dbname,
      Name: '',
      InnerText: '',
      Value: change.v,
      Ico: '',
    };
    return tellServer(
      {
        event,
        url: this.qvml.url,
        values: () => this.valuesAtChange(event),
        complete: (posted) => posted.set('__RealDomJSON', JSON.stringify(element)),
        envelope: (values) => plainEnvelope(values, 'Bill', 'init', 'SYSBillFieldCallBack', event),
        options: { unguarded: true },
      },
      (answer) => typeof answer === 'object' && this.updateBillDatasToApplyType(answer),
    );
  }

  updateBillDatasToApplyType({ body }: PageDocument): void {
    const { layouts = [], newbill } = body?.callback ?? {};
    const [group] = this.bill.groups ?? [];
    const made = newbill?.groups?.[0]?.fields ?? [];
    if (!group || !made.length) return;
    this.noteFilled(made.map(prepared));
    group.fields = group.fields.map((field) => {
      const renewed = fieldNamed(made, field.dbname);
      if (renewed) return keepField(field, renewed);
      const shown = fieldNamed(layouts[0]?.fields, field.dbname);
      // The record stays, and with it an input that is being typed into.
      return shown ? Object.assign(field, { visible: shown.nshow }) : field;
    });
  }

  // Saving

  override async topBarClick(tool?: FormTool): Promise<void> {
    if (!tool || !(await mayPost())) return;
    const problem = problemIn(this.fields);
    if (problem) this.showTips(problem);
    else await this.commitApply(this.getCommitParams(tool));
  }
  showTips(text: string): void {
    ui.toast(text);
  }

  getCommitParams({ uitype, dbname, title, n, ico }: FormTool): BillValues {
    const values: BillValues = new Map();
    for (const field of this.fields) {
      const { dbname = '', value, defvalue } = field;
      if (dbname === 'Whenlong') values.set(dbname, defvalue || '');
      else values.set(dbname, dbname === 'IsLoop' ? value : this.held(field));
    }
    const TagName = uitype?.toUpperCase();
    const element = { TagName, ID: dbname, Name: '', InnerText: title || '', Value: n, Ico: ico };
    return values.set('__uilayout', this.layout).set('__RealDomJSON', JSON.stringify(element));
  }

  commitApply(values: BillValues): Promise<void> {
    const envelope = plainEnvelope(values, 'bill', 'init', 'SysBillSave');
    return runCommand({ url: this.qvml.url ?? '', envelope, button: {} }, saveSteps);
  }

  // Approvers

  override confirmSp(choice: ApproverChoice): void {
    this.showSpLayer = false;
    const button = saveButtonOf(choice);
    if (button) void this.doSaveCallback(button, choice);
  }
  async doSaveCallback(button: FormTool, choice: ApproverChoice): Promise<void> {
    if (await mayPost()) await this.commitApply(addApprovers(this.getCommitParams(button), choice));
  }
}

const closesWhenSaved: ReplyStep = ({ script }) => {
  if (!saysSaved(script)) return undefined;
  runScript(firstOf(script));
  app.sendMessage('onRefreshMessage');
  expectClose();
  ui.close();
  return 'ends';
};

const asksForApprovers: ReplyStep = ({ layers: [layer] }) => {
  if (!layer) return undefined;
  showApprovers(approversOf(layer));
  return 'ends';
};

const saveSteps: ReplyStep[] = [nothingCame, closesWhenSaved, runsScript, asksForApprovers, tells];
