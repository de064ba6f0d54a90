/**
 * Deletes rows of the detail list: one, a parent row with its parts, a numbered block, all of them, or those that
 * are ticked. The page's dialog asks before; it also asks the questions of the server, so the user's answer may
 * be for one of these.
 */
import { type DetailList, ownerOf } from '@/document/detail-list';
import { type DetailCard, findDetailLists } from '@/document/detail-rows';
import { completeChange } from '@/document/form-changes';
import { rowsToDelete, rowToDelete } from '@/document/row-requests';
import { type ReplyStep, runCommand } from '@/frame/commands';
import type { Dialog } from '@/frame/message-dialog';
import { runScript } from '@/frame/reply-steps';
import { cancelQuestion, giveConsent, questionDialog } from '@/frame/second-confirmation';
import { agrees } from '@/shell/dialogs';
import { t } from '@/shell/language';
import type { Field, ToolButton } from '@/shell/page-document';
import type { Consent } from '@/shell/questions';
import { currentWindow } from '@/shell/surface';
import { familyOf } from './card';
import type { EditorPage } from './editor-page';
import type { Choice } from './field-answers';
import { scanTask } from './scan-posts';
import { noteDeleted } from './server-lines';

/** What is deleted when the user agrees. */
export interface PendingDelete {
  item: DetailCard | Field | ToolButton | Record<string, never>;
  index: number;
  /** 0 one row, 1 all rows, 2 a parent row with its parts, 3 a numbered block. */
  type: 0 | 1 | 2 | 3;
  /** The card that was meant: the list may change until the user agrees, and until the server answers. */
  card?: DetailCard;
  /** The list that it belongs to. */
  list?: DetailList;
}

declare global {
  interface FormHooks {
    /** Deletes a numbered block. */
    deleteMx?(cell: Field): void;
    /** Takes over whatever the user agrees to in the page's dialog. */
    bxBack?(): void;
    /** Deletes a row, or given the block that is to go, that. */
    sureDeleteCar?(block?: PendingDelete): void;
    /** Called when a row was deleted. */
    deleteMxUpdate?(): void;

    // Ticked rows. A script may ask first, and delete them on the server.

    editDeleteSelectData?(): void;
    /** The dialog asks whether they are deleted. */
    isEditDeleteDetail?: boolean;
    sureDeletSelect?(): void;

    // The question that a choice in a field has led to. Scripts ask it in the page's dialog.

    listCallbackConfirm?(choice: unknown, answer: string): void;
    listCallbackConfirmCancel?(choice: unknown): void;
    listCallbackConfirmData?: Consent | null;
  }
}

// The page asks

function ask(page: EditorPage, pending: PendingDelete): void {
  page.delateDetailsItem = pending;
  dialogOf(page)?.creatDialog(questionDialog(t('您确定要删除此行数据吗？')));
}

/**
 * Where the page asks. While a script takes over what its dialog leads to, all but the script's own question has a box of
 * its own.
 */
export const dialogOf = (page: EditorPage): Dialog | undefined =>
  window.bxBack ? { creatDialog: ({ title = '' }) => void askApart(page, title) } : page.$refs.dialog;

async function askApart(page: EditorPage, question: string): Promise<void> {
  if (await agrees(question)) await goOn(page);
  else page.cancelDelete();
}

export function askToDelete(page: EditorPage, list: DetailList, card: DetailCard, position: number): void {
  if (window.mxdelete) window.mxdelete(card, position);
  else ask(page, { item: card, index: position, type: card.isParentNode ? 2 : 0, card, list });
}

export function askToDeleteRow(page: EditorPage, list: DetailList, position: number): void {
  const card = list.cards[position];
  if (card) ask(page, { item: card, index: position, type: 0, card, list });
}

export function askToDeleteBlock(
  page: EditorPage,
  list: DetailList,
  cell: Field & { deleteindex?: number },
): void {
  if (window.deleteMx) return window.deleteMx(cell);
  if (list.cards.length === 1 && !page.isManyMX && !page.mayBeEmpty) {
    void ui.confirm(t('就剩一条数据，不能删除'));
    return undefined;
  }
  const index = cell.deleteindex ?? 0;
  return ask(page, { item: cell, index, type: 3, card: list.cards[index], list });
}

// The user answers

/** A choice that the user has agreed to may still wait for the server: then the dialog has asked something else. */
const isAnswered = (sign?: string) => Boolean(sign) && window.listCallbackConfirmData?.id === sign;

export const sureDelete = (page: EditorPage): Promise<void> | void =>
  window.bxBack ? window.bxBack() : goOn(page);

function goOn(page: EditorPage): Promise<void> | void {
  const button = giveConsent();
  if (button) return window.btmToolsBtnEvent(button);
  const { originData: choice, sysbreakscriptitem_: sign } = window;
  if (window.listCallbackConfirm && choice && sign && !isAnswered(sign)) {
    window.listCallbackConfirmData = { id: sign, value: '1' };
    return page.listCallback(choice as Choice);
  }
  if (window.isEditDeleteDetail && window.sureDeletSelect) {
    window.isEditDeleteDetail = false;
    return window.sureDeletSelect();
  }
  return deletePending(page, page.delateDetailsItem);
}

export function cancelDelete(): void {
  const { bottomToolsConfirm, originData: choice, sysbreakscriptitem_: sign } = window;
  window.isEditDeleteDetail = false;
  if (!bottomToolsConfirm && isAnswered(sign)) return undefined;
  if (bottomToolsConfirm || !choice || !sign || !window.listCallbackConfirmCancel) return cancelQuestion();
  window.listCallbackConfirmData = { id: sign, value: '0' };
  return window.listCallbackConfirmCancel(choice);
}

// The rows leave

function deletePending(page: EditorPage, pending: PendingDelete): Promise<void> | void {
  const { type } = pending;
  if (type === 0 && window.sureDeleteCar) return window.sureDeleteCar();
  if (type === 3 && window.sureDeleteCar) return window.sureDeleteCar(pending);
  const deletion = start(page, pending);
  window.dealMobilePayBackSureBatchAdd?.();
  return deletion;
}

function start(page: EditorPage, pending: PendingDelete): Promise<void> | void {
  const { type, item, card, list = page.details } = pending;
  switch (type) {
    case 0:
      return deleteInTurn(card?.rowKey, () => deleteRow(page, list, card));
    case 1:
      return deleteInTurn('all', () => clearRows(page, item as ToolButton));
    case 2:
      return removeCards(page, list, familyOf(list, card));
    case 3:
      return removeBlock(page, list, card, item as Field);
  }
}

function removeCards(page: EditorPage, list: DetailList, cards: DetailCard[]): void {
  list.remove(cards);
  page.hideDetailInfoBox();
  page.sumvUpdate();
}

/** Removes a numbered block; the later ones count down. */
export function removeBlock(
  page: EditorPage,
  list: DetailList,
  meant: DetailCard | undefined,
  { dbname = '' }: Field,
  label?: string,
): void {
  const card = list.current(meant);
  if (!card) return;
  const place = list.place(card);
  removeCards(page, list, [card]);
  list.renumber(dbname, place, label);
}

/** Deletes the ticked rows. Scripts may ask first. */
export function deleteChosen(page: EditorPage): void {
  if (window.editDeleteSelectData) window.editDeleteSelectData();
  else page.editDeleteDetail();
}

export function deleteSelection(page: EditorPage, list: DetailList): void {
  const cards = list.rawCards();
  removeCards(
    page,
    list,
    list.ticks.flatMap((position) => cards[position] ?? []),
  );
  page.syncRowsChecked();
}

// The server deletes them

/**
 * Deletions wait for one another and for scans, so each finds the list as it is then: no row is deleted twice, and none
 * that has been scanned since. The form isn't saved before. Where rows have stayed, or the server has asked, the user looks
 * at them before he saves; nothing is deleted that he hasn't asked for again.
 */
export async function deleteInTurn(row: string | undefined, deletes: () => Promise<boolean>): Promise<void> {
  await completeChange(`deletion ${row}`, async () => {
    const isDone = await scanTask(deletes).catch(console.warn);
    return isDone ? undefined : 'asked back';
  });
}

/** Nobody has heard what the server did: a form that can looks what it has of the lines. */
const looksAgain: ReplyStep = ({ isLost }) => {
  const editCbName = window.newApp?.editCbName;
  if (isLost && editCbName) app.sendMessage(editCbName);
};

/** The answer may be that someone else has changed the bill; then nothing was deleted. */
const mayDelete: ReplyStep = ({ document: { body }, script }) => {
  if (!body?.callback) return 'ends';
  if (!script.includes('app.uiConfirm')) return undefined;
  runScript(script);
  return 'ends';
};

/** Gives whether rows were removed as the answer says, and the server has asked nothing before. */
async function post(
  values: Parameters<Window['getParams']>[0],
  remove: (script: string) => boolean,
  ...command: [key?: string, text?: string]
): Promise<boolean> {
  const envelope = window.getParams(values, 'bill', 'init', ...command);
  let isDone = false;
  const removes: ReplyStep = ({ script, command }) => {
    isDone = remove(script) && !command.unasked;
  };
  const url = window.getvirurl(currentWindow()?.url);
  await runCommand({ url, envelope, button: {}, changesForm: true }, [looksAgain, mayDelete, removes]);
  return isDone;
}

async function deleteRow(
  page: EditorPage,
  list: DetailList,
  meant: DetailCard | undefined,
): Promise<boolean> {
  const card = list.current(meant);
  if (!card) return true;
  return post(page.getDeleteParams(list.place(card), list), (script) => {
    const left = list.current(card);
    if (left) removeCards(page, list, [left]);
    noteDeleted(list, (row) => row === card.rowKey);
    if (!script) return true;
    app.sendMessage('SysRefreshAddToContract');
    runScript(script);
    window.deleteMxUpdate?.();
    return true;
  });
}

function clearRows(page: EditorPage, { dbname }: ToolButton): Promise<boolean> {
  const clear = (script: string) => {
    if (!script) return false;
    for (const { listview } of findDetailLists(page.bill.groups, 'deleted')) {
      listview!.rows = [];
      const list = ownerOf(page, listview!);
      list?.show([]);
      if (list) noteDeleted(list);
    }
    window.dealListview?.(page, page.bill.groups ?? []);
    runScript(script);
    return true;
  };
  return post(Bill.NetVerGetBillCBParams(), clear, 'SysBillCallBack', dbname);
}

/** What the server is told of one row. */
export const deletedRow = ({ field, rows }: DetailList, place: number) => rowToDelete(field, rows[place]);

/** What the server is told of all ticked rows. */
export function deletedRows(details: DetailList): Record<string, unknown> {
  const { field, rows } = details;
  const places = details.places();
  const ticked = details.rawCards().filter(({ isChecked }) => isChecked);
  return rowsToDelete(
    field,
    ticked.map((card) => rows[places.get(card) ?? -1]),
  );
}
