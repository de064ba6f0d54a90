/** The form on which an employee applies for leave, overtime and the like. The kind decides which fields it shows. */
import type { BillValues } from '@/document/bill-values';
import { bringTheSame } from '@/document/entered-since';
import { fieldCallback } from '@/document/field-callback';
import { fieldNamed, fieldsOf, linkTitles } from '@/document/form-fields';
import { tellServer } from '@/document/questions';
import { isEmpty } from '@/document/values';
import type { Choice } from '@/editor/field-answers';
import { keepField } from '@/editor/kept-fields';
import { SmallForm } from '@/editor/small-form';
import { kindsOf, namedKind } from '@/fields/field-kinds';
import { chosenOption, hasValue, optionsOf } from '@/fields/options';
import { focusedField } from '@/fields/present-fields';
import type { ApproverChoice } from '@/frame/approver-layer';
import { approversOf, showApprovers } from '@/frame/approvers';
import { mayPost, type ReplyStep, runCommand } from '@/frame/commands';
import { plainEnvelope, plainRequest } from '@/frame/plain-envelope';
import { nothingCame, runScript, runsScript, tells } from '@/frame/reply-steps';
import type { Tool } from '@/frame/tools';
import { t } from '@/shell/language';
import type { Field, FieldOption, PageDocument } from '@/shell/page-document';
import { expectClose } from '@/shell/refresh';
import { readsAsSuccess } from '@/shell/requests';
import { isRefused } from '@/shell/save-check';
import { problemIn } from './application-checks';

/** The tool that was tapped, or the button of the sheet with the approvers. */
interface FormTool extends Tool {
  uitype?: string;
  n?: string;
}

/** What is posted to save. Private scripts may add to it. */
type SaveRequest = ReturnType<ApplicationForm['getCommitParams']>;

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

/** The components that are typed into. */
const typedInto = ['input-text', 'input-text-number', 'money-box', 'input-textarea', 'bill-field-editor'];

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
  override kindOf = namedKind;
  override formEvents = {
    applytypecallback: 'applyCallback',
    applyusercallback: 'applyCallback',
    applytimecallback: 'applyCallback',
    inputtextchange: 'takeTyped',
  };
  /** What the fields held when the server had filled them in, by their names. */
  private readonly filled = new Map<string | undefined, unknown>();
  /** The names of those that something was typed into since. */
  private readonly typed = new Set<string | undefined>();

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
    for (const { dbname, value } of fields) {
      this.filled.set(dbname, value);
      this.typed.delete(dbname);
    }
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

  /** Fields tell of a change also when they are left, and nothing was typed. */
  takeTyped(field: Field): Promise<void> | void {
    const { dbname, value } = field;
    if (isEmpty(value)) this.typed.delete(dbname);
    else if (focusedField()?.datas.dbname === dbname) this.typed.add(dbname);
    return this.applyCallback(field as Choice);
  }

  /** A number starts with a 0, which neither the server nor the user has entered. */
  private readonly isUnentered = ({ dbname, value, defvalue, defaultVal }: Field): boolean =>
    !Number(value) &&
    !this.typed.has(dbname) &&
    [this.filled.get(dbname), defvalue, defaultVal].every(isEmpty);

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
    const callback = fieldCallback(change as Field);
    if (!callback) return undefined;
    const event = callback.procname ?? '';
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
        // What was typed stands unless the server makes something else of it.
        stands: (field, answers) => this.isTypedInto(field) && bringTheSame(answers, field),
      },
      (answer) => typeof answer === 'object' && this.updateBillDatasToApplyType(answer),
    );
  }

  private isTypedInto(field: Field): boolean {
    return typedInto.includes(this.reflect[this.kindOf(field)] ?? '');
  }

  updateBillDatasToApplyType({ body }: PageDocument): void {
    const { layouts = [], newbill } = body?.callback ?? {};
    const [group] = this.bill.groups ?? [];
    const made = (newbill?.groups?.[0]?.fields ?? []).map(prepared);
    if (!group || !made.length) return;
    this.noteFilled(made.filter((field) => !this.isGivenBack(field)));
    group.fields = group.fields.map((field) => {
      const renewed = fieldNamed(made, field.dbname);
      if (renewed) return keepField(field, renewed);
      const shown = fieldNamed(layouts[0]?.fields, field.dbname);
      // The record stays, and with it an input that is being typed into.
      return shown ? Object.assign(field, { visible: shown.nshow }) : field;
    });
  }

  /** The server was told of a 0 that nobody has entered, and has only repeated it. */
  private isGivenBack({ dbname, value }: Field): boolean {
    const own = fieldNamed(this.fields, dbname);
    return own !== undefined && own.value === value && this.isUnentered(own);
  }

  // Saving

  override async topBarClick(tool?: FormTool): Promise<void> {
    if (!tool || !(await mayPost()) || isRefused()) return;
    const problem = problemIn(this.fields, this.isUnentered);
    if (problem) this.showTips(problem);
    else await this.commitApply(this.getCommitParams(tool));
  }
  showTips(text: string): void {
    ui.toast(text);
  }

  getCommitParams({ uitype, dbname, title, n, ico }: FormTool) {
    const datas = this.fields.map((field): { id: string; val: unknown } => {
      const { dbname: id = '', value, defvalue } = field;
      if (id === 'Whenlong') return { id, val: defvalue || '' };
      return { id, val: id === 'IsLoop' ? value : this.held(field) };
    });
    const TagName = uitype?.toUpperCase();
    const element = { TagName, ID: dbname, Name: '', InnerText: title || '', Value: n, Ico: ico };
    datas.push({ id: '__uilayout', val: this.layout }, { id: '__RealDomJSON', val: JSON.stringify(element) });
    return plainRequest(datas, 'bill', 'init', 'SysBillSave');
  }

  commitApply(request: SaveRequest): Promise<void> {
    const envelope = JSON.stringify(request);
    return runCommand({ url: this.qvml.url ?? '', envelope, button: {} }, saveSteps);
  }

  // Approvers

  override confirmSp({ selectData, datas }: ApproverChoice): void {
    this.showSpLayer = false;
    const button = fieldNamed(datas.commandbuttons, 'bill.dosave');
    const joined = (name: 'n' | 'v') => selectData.map((approver) => approver[name]).join(',');
    if (button) void this.doSaveCallback(button, { v: joined('v'), n: joined('n'), dbname: datas.dbname });
  }
  /** Saves with the fields of the sheet, among them the chosen approvers. */
  async doSaveCallback(button: FormTool, { dbname: chosen, v }: FieldOption): Promise<void> {
    if (!(await mayPost())) return;
    const request = this.getCommitParams(button);
    for (const { dbname = '', value } of this.newApproversDatas) {
      request.datas.push({ id: dbname, val: dbname === chosen ? v : value });
    }
    await this.commitApply(request);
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
