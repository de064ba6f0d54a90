/** Processes and their tasks that the user adds to a report by work order, or takes out of it. */
import { cellNamed, copyCard, showCell } from '@/document/field-cards';
import { placeOf } from '@/document/detail-rows';
import { isSet } from '@/document/values';
import { longDay } from '@/shell/date-text';
import { agrees } from '@/shell/dialogs';
import { setParameter } from '@/shell/addresses';
import { t } from '@/shell/language';
import type { Cell, ColumnHeader, Field, ListView } from '@/shell/page-document';
import type { OrderReport } from './order-report';
import { isQuantity, numbered, numberIn, processCard, showProcess, showTools, TOOLS } from './process-cards';

/** A time as the server reads it here. */
function now(): string {
  const time = new Date();
  return `${longDay(time).slice(0, 8)}${time.getDate()} ${[time.getHours(), time.getMinutes(), time.getSeconds()].join(':')}`;
}

/** A row with these cells; the others are empty. */
function newRow({ headers }: ListView, cells: Record<string, Cell>): Cell[] {
  const held: Record<string, Cell> = {
    HgNum_Btn: t('编辑明细'),
    BfNum_Btn: t('编辑明细'),
    ExecDate: now(),
    TaskIndex: 0,
    ...cells,
  };
  return headers.map(({ dbname = '' }) => held[dbname] ?? '');
}

/** Fields that other rows may have locked are as their columns say. */
const unlocked = (cell: Field, { headers }: ListView): Partial<ColumnHeader> | false =>
  (isQuantity(cell) || cell.dbname === 'WFPAID') && { display: headers[cell.index!]?.display };

export function addProcess(page: Pick<OrderReport, 'lvw' | 'billList'>): void {
  const { lvw: list, billList: cards } = page;
  if (!list) return;
  const label = numbered('工序', numberIn(cards[cards.length - 1]?.[0]?.text ?? 0) + 1);
  const noTask = numbered('任务', 0);
  const row = newRow(list, {
    ctrlCol: label,
    taskCol: noTask,
    WFPAIndex: cards.length,
    ProIndex: cards.length + 1,
    Sort: cards.length,
  });
  const card = copyCard(cards[0] ?? processCard(list, row, 0), row, (cell) => emptied(cell, list));
  const [head] = card;
  if (head) head.value = head.text = label;
  for (const cell of card) {
    if (cell.dbname === 'taskCol') cell.value = cell.text = noTask;
    if (cell.dbname === 'WageShareRole') showCell(cell, false);
  }
  list.rows.push(row);
  cards.push(card);
}

/** Nothing that was chosen on the card is left, only what its column begins with. */
function emptied(cell: Field, list: ListView): Partial<Field> {
  const { defvalue, links } = list.headers[cell.index!] ?? {};
  const empty = {
    value: '',
    text: '',
    defvalue,
    links,
    ...(cell.dbname === 'WageShareRole' && { remark: '' }),
  };
  if (cell.dbname !== TOOLS) return { ...empty, ...unlocked(cell, list) };
  // The process is still to be chosen.
  const { callback: page = '' } = cell.autocomplete?.keyevent ?? {};
  const callback = setParameter(page, 'WFPAID', '@{WFPAID}');
  const autocomplete = { ...cell.autocomplete, keyevent: { callback }, barevent: { callback } };
  return { ...empty, autocomplete, remark: '', display: 'readonly' };
}

/** Adds a task below those of the process that a card heads. */
export function addTask(page: OrderReport, position: number): void {
  const { lvw: list, billList: cards } = page;
  const tapped = cards[position];
  if (!list || !tapped) return;
  const label = tapped[0]?.value;
  const tasks = cards.filter(([head]) => head?.value === label);
  const last = tasks[tasks.length - 1]!;
  // Tasks of one number would share the lines of their quantities.
  const numbers = tasks.map((card) => numberIn(cellNamed(list, page.rowOf(card), 'taskCol')));
  const number = Math.max(tasks.length, ...numbers) + 1;
  const task = numbered('任务', number);
  const row = newRow(list, {
    ctrlCol: label,
    WFPAID: cellNamed(list, page.rowOf(tapped), 'WFPAID'),
    taskCol: task,
    WFPAIndex: cards.length,
    TaskID: -number,
  });
  const card = copyCard(tapped, row, (cell) => ({
    ...unlocked(cell, list),
    ...(cell.dbname === 'taskCol' && { value: task, text: task }),
  }));
  showProcess(card, false);
  showTools(card, 0);
  list.rows.splice(list.rows.indexOf(page.rowOf(last)!) + 1, 0, row);
  cards.splice(cards.indexOf(last) + 1, 0, card);
}

/** The label of a process stands for all of its tasks; anything else for a single one. */
export async function deleteRow(page: OrderReport, { value, position = 0 }: Field & { position?: number }) {
  const card = page.billList[position];
  if (!card) return;
  if (page.billList.length === 1) return ui.toast(t('就剩一条数据了，禁止删除'));
  const isProcess = String(value).includes(t('工序')) && !String(value).includes(t('任务'));
  if (!(await agrees(t(isProcess ? '确认要删除该工序？' : '确认要删除该任务？')))) return;
  // Meanwhile an answer may have brought the rows anew.
  const place = page.billList.indexOf(card);
  if (place < 0) return;
  if (isProcess) deleteProcess(page, place, value);
  else deleteTask(page, place);
}

function deleteProcess(page: OrderReport, position: number, label: Field['value']): void {
  const list = page.lvw!;
  page.remove(page.billList.filter(([head]) => head?.value === label));
  page.deleteFromServer({ value: label });
  const column = placeOf(list.headers, 'ctrlCol');
  for (const card of page.billList.slice(position)) {
    const row = page.rowOf(card);
    const [head] = card;
    if (!row || !head) continue;
    const place = list.rows.indexOf(row);
    row[column] = head.value = head.text = numbered('工序', numberIn(row[column]) - 1);
    row[0] = place;
    row[1] = place + 1;
  }
}

function deleteTask(page: OrderReport, position: number): void {
  const [card = [], next = []] = page.billList.slice(position);
  const [[head], [nextHead]] = [card, next];
  if (isSet(head?.nshow) && nextHead?.value === head!.value) showProcess(next, true);
  page.remove([card]);
}
