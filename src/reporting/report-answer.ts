/**
 * Takes an answer of the server into a report. Its script sets values and says what follows; its layout and its fields
 * replace those of the form.
 */
import type { BillValues } from '@/document/bill-values';
import { isChanged, withoutUndoing } from '@/document/entered-since';
import { fieldNamed, fieldsOf } from '@/document/form-fields';
import { isEmpty, isSet } from '@/document/values';
import type { Choice } from '@/editor/field-answers';
import { keepField } from '@/editor/kept-fields';
import { hasValue, optionsOf } from '@/fields/options';
import { runScript } from '@/frame/reply-steps';
import { split, tryLiteral } from '@/shell/literals';
import type { CallbackRecord, Field, FieldLayout, Group } from '@/shell/page-document';
import type { ScanReport } from './scan-report';

/** Values by the names of the fields. That of a name with "_h" behind it is posted, while the other is shown. */
export type Values = Record<string, string | undefined>;

const SETS_VALUE = /^\s*\$\('#([\w-]+)'\)\.val\('([^]*)'\)\s*$/;
const SETS_DISPLAY =
  /^\s*\$\('#([\w-]+)'\)\.attr\(\s*(?:'\w+'|"\w+")\s*,\s*(?:['"]([^'"]*)['"]|(true|false))\s*\)\s*$/;
const DECLARES = /^\s*(?:var\s+)?[\w$]+\s*=(?!=)/;
/** The form of other clients shows its button for more fields. */
const SHOWS_MORE = "$('#cg-more-btn-div').show();";

/** A text that was typed may have a quote of its own, which ends no text then. */
function statementsOf(script: string): string[] {
  try {
    return split(script, ';');
  } catch {
    return script.split(';');
  }
}

/** What a text in a script stands for; one that can't be read stands for itself. */
const readText = (written: string) => String(tryLiteral(`'${written}'`) ?? written);

/** The field that a statement of a script sets, if it does that. */
const setBy = (statement: string) => SETS_VALUE.exec(statement)?.[1]?.replace(/_h$/, '') ?? '';

/** An answer without what the user has entered since the form held these values: that stands. */
export function withoutEntries(answer: CallbackRecord, posted: BillValues): CallbackRecord {
  const now = Bill.NetVerGetBillCBParams();
  const isKept = (statement: string) => !isChanged(posted, now, setBy(statement));
  const scripttext = statementsOf(answer.scripttext ?? '')
    .filter(isKept)
    .join(';');
  return { ...withoutUndoing(answer, posted), scripttext };
}

/** Whether an answer says what one of these fields holds. */
export const setsAny = ({ scripttext = '', newbill }: CallbackRecord, names: string[]): boolean =>
  fieldsOf(newbill?.groups).some(({ dbname = '' }) => names.includes(dbname)) ||
  statementsOf(scripttext).some((statement) => names.includes(setBy(statement)));

/** Gives whether the script asks for the next process. */
export function takeReportAnswer(
  page: ScanReport,
  { scripttext = '', layouts, newbill }: CallbackRecord,
  choice?: Choice,
): boolean {
  const script = scripttext.replace(SHOWS_MORE, '');
  const values: Values = (page.arrObj = {});
  const commands: string[] = [];
  for (const statement of statementsOf(script)) {
    const [, name, value] = SETS_VALUE.exec(statement) ?? [];
    const [, shown, text, flag] = SETS_DISPLAY.exec(statement) ?? [];
    if (name) values[name] = readText(value!);
    else if (shown) setDisplay(page, shown, text ?? flag!);
    else if (!statement.includes('ui.close') && !statement.includes('gotoNextProcess'))
      commands.push(statement);
  }
  runEach(commands);
  if (script.includes('window.addBottomButton(false)')) page.isCanNext = true;
  else if (script.includes('window.addBottomButton(true)')) page.isCanNext = false;

  for (const layout of fieldsOf(layouts)) takeLayout(page, layout);
  const isRenewed = fieldsOf(layouts).some(({ dbname, updated }) => dbname === 'wpTitle' && isSet(updated));
  const process =
    isRenewed && choice?.src?.dbname !== 'wpTitle' && fieldNamed(fieldsOf(newbill?.groups), 'wpTitle');
  if (process) page.waid = orderIn(process.autocomplete) || page.waid;
  for (const field of fieldsOf(newbill?.groups))
    if (field.dbname === 'setmore2' && showsFewer(field))
      app.sendMessage(`refreshSetmore${page.refreshSetmoreTag}`, layouts);
  for (const group of newbill?.groups ?? []) takeFields(page, group);
  for (const field of fieldsOf(page.bill.groups)) setValue(field, values);
  page.arrange();
  return script.includes('window.gotoNextProcess');
}

/** A command that fails doesn't keep the others from being carried out. All know the values declared before them. */
function runEach(statements: string[]): void {
  let declared = '';
  for (const statement of statements) {
    if (DECLARES.test(statement)) declared += `${statement};`;
    else runScript(declared + statement);
  }
}

const named = (page: ScanReport, name?: string) =>
  fieldsOf(page.bill.groups).filter(({ dbname }) => dbname === name);

function setDisplay(page: ScanReport, name: string, display: string): void {
  const fields = fieldsOf(page.bill.groups).flatMap((field) =>
    field.children?.length ? field.children : field,
  );
  for (const field of fields) if (field.dbname === name) field.display = display;
}

function takeLayout(page: ScanReport, { dbname, nshow, newattributes }: FieldLayout): void {
  if (dbname === 'sumArea' && isSet(nshow)) {
    page.isShowInfo = false;
    page.isShowSaveTotal = true;
    page.detailInfo.url = '';
  }
  for (const field of named(page, dbname)) {
    for (const { n, v } of newattributes ?? [])
      Object.assign(field, n === 'value' ? { value: v, text: v } : { [n]: v });
    field.nshow = field.visible = dbname === 'btnSaveSum' && page.isShowSaveTotal ? true : nshow;
  }
}

/** Fields that came anew take the place of the form's; others join their group. */
function takeFields(page: ScanReport, { dbname: group, fields = [] }: Group): void {
  for (const field of fields) {
    const { dbname, visiblepredisplay } = field;
    if (visiblepredisplay) field.display = visiblepredisplay;
    const isKnown = named(page, dbname).length > 0;
    if (isKnown) showText(field);
    for (const own of page.bill.groups ?? []) {
      const place = own.fields.findIndex((one) => one.dbname === dbname);
      if (place >= 0) own.fields[place] = keepField(own.fields[place], field);
      else if (!isKnown && own.dbname === group) own.fields.push(field);
    }
  }
}

/** The work order that the picker of processes is opened with. */
function orderIn(autocomplete: Field['autocomplete']): string {
  const { keyevent } = (autocomplete ?? {}) as { keyevent?: { callback?: string } };
  return keyevent?.callback?.split('waid=')[1] ?? '';
}

/** The form shows its usual fields again. */
const showsFewer = ({ formathtml = '' }: Field) =>
  new DOMParser()
    .parseFromString(formathtml, 'text/html')
    .querySelector('[ismore]')
    ?.getAttribute('ismore') === '0';

function showText(field: Field): void {
  const { children = [], uitype, value, defvalue } = field;
  const options = optionsOf(field);
  const chosen = options.filter((option) => hasValue(option, value) || hasValue(option, defvalue)).pop();
  if (children.length) field.text = children[children.length - 1]!.defvalue ?? '';
  if (chosen) field.text = chosen.n;
  else if (!options.length && uitype === 'textbox') field.text = value;
}

function setValue(field: Field, values: Values): void {
  const { dbname = '', children, uitype } = field;
  const value = values[dbname];
  if (!children?.length && value !== undefined) {
    if (dbname !== 'CateName') field.value = value;
    const options = optionsOf(field);
    if (uitype !== 'selectbox') field.text = value;
    else if (options.length) {
      const option = options.find(({ v }) => String(v) === value);
      field.text = (option ?? options[0]!).n;
      if (!option) field.value = options[0]!.v;
    }
  }
  for (const child of children ?? []) {
    const given = values[child.dbname ?? ''];
    if (given) child.text = child.value = given;
    takePosted(child, values);
  }
  takePosted(field, values);
}

/** What is posted of a field that shows something else. */
function takePosted(field: Field, values: Values): void {
  const posted = values[`${field.dbname}_h`];
  if (posted !== undefined) field.value = posted;
}

/** Without a process there is nothing to report: the page says again what to scan. */
export function arrangeReport(page: ScanReport): void {
  const process = fieldNamed(fieldsOf(page.bill.groups), 'wpTitle');
  if (process && isEmpty(process.value)) page.showHint();
  if (!page.isShowSaveTotal)
    for (const field of named(page, 'btnSaveSum')) field.nshow = field.visible = false;
  for (const field of fieldsOf(page.bill.groups))
    if (field.nshow !== undefined && field.nshow !== null) field.visible = field.nshow;
  for (const group of page.bill.groups ?? []) {
    const more = group.fields.filter(({ dbname }) => dbname === 'setmore2');
    if (more.length) group.fields = [...group.fields.filter((field) => !more.includes(field)), ...more];
  }
}
