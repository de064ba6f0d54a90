/** What the server calls on a report by work order, and what other pages have to tell it. */
import type { RowSet } from '@/document/default-hooks';
import { placeOf } from '@/document/detail-rows';
import {
  type CardCell,
  cellChanges,
  cellNamed,
  copyCard,
  type FieldCard,
  plainValue,
  showCell,
} from '@/document/field-cards';
import { completeChange } from '@/document/form-changes';
import { fieldNamed } from '@/document/form-fields';
import { isEmpty, isSet } from '@/document/values';
import type { EditorScript } from '@/editor/editor-script';
import { chosenOption } from '@/fields/options';
import { runAndStay } from '@/frame/reply-steps';
import { type ToolChoice, toolsHook } from '@/production/report-tools';
import { t } from '@/shell/language';
import { isTerminal } from '@/shell/native';
import type { Cell, Field } from '@/shell/page-document';
import { receiveScans } from '@/shell/scanner';
import { replaceOrder } from './order-questions';
import type { OrderReport } from './order-report';
import { unitOf } from './process-cards';
import { hearOfShares, wageShare } from './wage-share';

declare global {
  interface FormHooks {
    /** Shows the rule for sharing wages where there are several workers. */
    CheckWageCanbeShareForLvw?(): void;
  }
}

/** The label of the process that a row belongs to; the rule by which its workers share the wage. */
const LABEL = 'ctrlCol';
const SHARE = 'WageShareRole';

const page = () => window.newApp as unknown as OrderReport;

// What the server says of the rows, which it names by their places

function updateCell(_list: unknown, place: number, column: string, given: Cell): void {
  const { lvw: list, billList } = page();
  const { row, card } = page().answeredRow(Number(place));
  const index = placeOf(list?.headers ?? [], column);
  if (!row || index < 0 || column === LABEL) return;
  const cell = card?.find((one) => one.index === index);
  if (cell && page().isNewer(cell)) return;
  const changes = cellChanges(cell ?? {}, given);
  // Markup stays in the row as it came.
  row[index] = changes.script ?? changes.value;
  if (!card || !cell) return;
  Object.assign(cell, changes, { unit: unitOf(cell, Number(place)) });
  if (column === 'WageShareRole' && chosenOption(cell)) showCell(cell, true);
  const before = billList[billList.indexOf(card) - 1];
  if (column === 'WFPAID' && before) joinProcess(card, before, cell);
}

/** A row with the process of the one before it is a further task of that. */
function joinProcess(card: FieldCard, before: FieldCard, cell: CardCell): void {
  const same = before.find(({ index }) => index === cell.index);
  if (!same || !isSet(cell.value) || String(same.value) !== String(cell.value)) return;
  const [head] = card;
  for (const hidden of [head!, cell]) showCell(hidden, false);
  const label = cellNamed(page().lvw!, page().rowOf(before), LABEL);
  page().setCell(card, LABEL, label as Field['value']);
}

/** However many rows come, one card shows them. */
function addRows(name: unknown, set: RowSet | null): void {
  const { lvw: list, billList: cards, listField } = page();
  const rows = ((set?.rows ?? []) as Cell[][]).filter(Boolean);
  const [first] = rows;
  if (!list || listField?.dbname !== name || !first) return;
  const added = rows.map((row) => row.map(plainValue));
  list.rows.push(...added);
  const last = cards[cards.length - 1];
  if (last) cards.push(copyCard(last, added[0]!, (cell) => cellChanges(cell, first[cell.index!])));
}

/** The server refuses the process that was chosen for a row. */
function restoreProcess(place: number): void {
  const { row, card } = page().answeredRow(Number(place));
  const cell = fieldNamed(card, 'WFPAID');
  if (!cell) return;
  const { val = '', text = '' } = isEmpty(row?.[cell.index!]) ? {} : page().oldWfpaid;
  Object.assign(cell, { value: val, text });
}

/** Until the user has answered, the processes on the page are those of another order than the one that was chosen. */
async function askToReplace(order: unknown, _title: string, before?: Field['value'], title?: string) {
  const report = page();
  const isScan = !report.isAnswered;
  await completeChange('replace', async () => {
    const answer = await ui.confirm(t('已添加的派工单还没有汇报，是否替换?'), {
      title: t('温馨提示'),
      btns: [t('取消'), t('替换')],
    });
    if (answer === 'confirm') return replaceOrder(report, order, isScan);
    if (!isEmpty(before)) report.returnToOrder(before, title);
    return 'asked back';
  });
}

// What other pages say of the row for which they were opened

const openedCard = (): FieldCard => page().billList[page().jumpindex] ?? [];

function takeShare(rule: unknown): void {
  const card = openedCard();
  if (!fieldNamed(card, SHARE)) return;
  page().setCell(card, SHARE, rule as Field['value']);
  for (const cell of card) if (cell.dbname === SHARE) Object.assign(cell, wageShare(rule));
}

function takeTools({ oldData = {}, encodeData = '', UsedNum }: ToolChoice): void {
  page().setTools(openedCard(), JSON.stringify(oldData), Number(UsedNum), encodeData);
}

/** "0" while the tools weren't handed out, "2" for a task without tools. */
function toolsState(position = 0): string {
  const { lvw: list, billList } = page();
  const state = list && cellNamed(list, page().rowOf(billList[position]), 'IsHasUseTools');
  return ['0', '2'].find((one) => one === String(state)) ?? '1';
}

function showShares(): void {
  for (const card of page().billList) {
    const share = fieldNamed(card, SHARE);
    if (share) showCell(share, String(fieldNamed(card, 'Cateid')?.value).includes(','));
  }
}

const nothing = () => {};

export function orderScript(): EditorScript {
  hearOfShares(takeShare);
  app.addMessageEvent('closeMsg', () => ui.close());
  return {
    hooks: {
      loadScript() {
        receiveScans((code) => app.sendMessage('scanBody', code));
        if (isTerminal()) app.addMessageEvent<string>('scanResult', runAndStay);
      },
      CheckWageCanbeShareForLvw: showShares,
      ...toolsHook(toolsState, takeTools),
    },
    commands: {
      'ListView.SVR_UpdateCellsValue': updateCell,
      'Bill.ListViewAddRows': addRows,
      AddConfirm2: askToReplace,
      recoveryWFPAID: restoreProcess,
      // Scripts for other clients call these, too.
      RefreshListviewByJSON_WA: nothing,
      beauty_list: nothing,
      CheckWageCanbeShare: nothing,
    },
  };
}
