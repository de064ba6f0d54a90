/** A row of a report by work order, which is a process or one of its tasks, as a card: what it offers, hides and locks. */
import {
  type CardCell,
  cellNamed,
  type FieldCard,
  fieldCard,
  titlesInCell,
  plainValue,
  showCell,
} from '@/document/field-cards';
import { evaluate, unknownName } from '@/document/expressions';
import { fieldNamed } from '@/document/form-fields';
import { fillTemplate } from '@/document/templates';
import { nameTools } from '@/production/report-tools';
import { t } from '@/shell/language';
import type { Cell, Field, ListView } from '@/shell/page-document';

/** What is said of a quantity when it can be split into lines; their button is active where the row has them. */
interface QuantityCell extends CardCell {
  clickable?: boolean;
}

const lineButtons: Record<string, string | undefined> = { HgNum: 'HgNum_Btn', BfNum: 'BfNum_Btn' };
export const isQuantity = ({ dbname = '' }: Field) => Boolean(lineButtons[dbname]);

/** The mark of a quantity with lines; other fields have no unit. */
export const unitOf = (cell: Field, place: number) => (isQuantity(cell) ? t('明细编辑') + place : '');

/** The label of a process or a task. */
export const numbered = (word: '工序' | '任务', number: number) => t(word) + number;
export const numberIn = (label: unknown) => Number(/\d+/.exec(String(label))?.[0] ?? 0);

/** The cards of all rows. Behind that, the rows hold plain values. */
export function processCards(list: ListView): FieldCard[] {
  // Private scripts find the field of a column by its place on the cards.
  list.showmaps?.forEach((column, showindex) => Object.assign(list.headers[column] ?? {}, { showindex }));
  const cards = list.rows.map((row, place) => processCard(list, row, place));
  const processes = new Set<unknown>();
  cards.forEach((card, place) => {
    const [head] = card;
    if (processes.has(head?.value)) showProcess(card, false);
    processes.add(head?.value);
    lock(list, list.rows[place]!, card);
  });
  return cards;
}

export function processCard(list: ListView, row: Cell[], place: number): FieldCard {
  const card: QuantityCell[] = fieldCard(list, row);
  let isShared = false;
  for (const cell of card) {
    const titles = titlesInCell(row[cell.index!]);
    if (titles.length > 1) cell.text = titles.join(',');
    if (cell.dbname === 'WageShareRole') showCell(cell, isShared);
    isShared ||= titles.length > 1;
    cell.unit = unitOf(cell, place);
    const button = fieldNamed(card, lineButtons[cell.dbname ?? '']);
    if (isQuantity(cell)) cell.clickable = Boolean(button && String(row[button.index!]).includes('onclick='));
  }
  row.forEach((cell, column) => (row[column] = plainValue(cell)));
  for (const cell of card) takeRemark(cell, list, row);
  const tools = fieldNamed(card, TOOLS);
  if (tools) prepareTools(tools, list, row);
  return card;
}

/** Shows of which process a row is, and lets the user choose another; its further tasks stand below that. */
export function showProcess(card: FieldCard, isShown: boolean): void {
  for (const cell of card.slice(0, 2)) showCell(cell, isShown);
}

/** A task that was given out keeps its process, and quantities that have lines follow from these. */
export function lock(list: ListView, row: Cell[], card: FieldCard): void {
  const hasLines = Number(cellNamed(list, row, 'IsMxShow')) === 1;
  const isGivenOut = Number(cellNamed(list, row, 'TaskID')) > 1;
  for (const cell of card) {
    if (isQuantity(cell) ? hasLines : cell.dbname === 'WFPAID' && isGivenOut) cell.display = 'disedit';
  }
}

/** Some columns show what another one holds. */
function takeRemark(cell: CardCell, list: ListView, row: Cell[]): void {
  const [, name] = /^@(.+)$/.exec(cell.remark ?? '') ?? [];
  const held = name && cellNamed(list, row, name);
  if (name && held !== undefined) cell.remark = String(held ?? '');
}

export const TOOLS = 'BtnAppointTools';

/** The button for the tools of a row: its page learns what the row holds, which also says whether it can be opened. */
function prepareTools(button: CardCell, list: ListView, row: Cell[]): void {
  const held = (name: string) => cellNamed(list, row, name);
  const fill = (event?: { callback?: string }) =>
    event && {
      ...event,
      callback: fillTemplate(event.callback ?? '', held, { placeholders: ['@{name}'], url: true }),
    };
  const { autocomplete, dynattributes = [] } = button;
  if (autocomplete) {
    const { keyevent, barevent } = autocomplete;
    button.autocomplete = { ...autocomplete, keyevent: fill(keyevent), barevent: fill(barevent) };
  }
  const text = (name: string) => {
    const value = held(name);
    return value === undefined ? unknownName(name) : String(value ?? '');
  };
  for (const { n, v } of dynattributes) {
    const value = evaluate(v, text, undefined);
    if (value !== undefined) Object.assign(button, { [n]: value });
  }
}

/** So many tools are assigned to the row; the text says which. */
export function showTools(card: FieldCard, count: number, tools = ''): void {
  for (const button of card) {
    if (button.dbname !== TOOLS) continue;
    nameTools(button, tools);
    button.remark = t(count > 0 ? '已指定' : '未指定');
  }
}

/** The button made anew, for a row that has changed. */
export function toolsFor(list: ListView, row: Cell[], known: CardCell): CardCell {
  const { index, nshow } = known;
  const button = showCell({ ...list.headers[index!], index, unit: '' }, nshow);
  takeRemark(button, list, row);
  prepareTools(button, list, row);
  return button;
}
