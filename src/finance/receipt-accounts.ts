/**
 * The first step of confirming a customer's payment: which part of it came into which account, and which bills and
 * advances are offset. Accounts are added and deleted on the page alone.
 */
import { toRaw } from 'vue';
import { plainCell } from '@/document/cells';
import type { CardField, DetailCard, DetailLine } from '@/document/detail-rows';
import { evaluate, rules, unknownName, type Value } from '@/document/expressions';
import { showCell } from '@/document/field-cards';
import { completeChanges, isIncomplete } from '@/document/form-changes';
import { fieldNamed, fieldsOf } from '@/document/form-fields';
import { showValue } from '@/document/line-formulas';
import { amountPlaces, leadingNumber } from '@/document/numbers';
import { fillTemplate } from '@/document/templates';
import { isEmpty } from '@/document/values';
import { Answers } from '@/editor/answers';
import { createBuilder } from '@/editor/detail-cards';
import { type EditorScript, form } from '@/editor/editor-script';
import { removeBlock } from '@/editor/row-deleting';
import type { MultiControl } from '@/fields/tick-control';
import { presentFields } from '@/fields/present-fields';
import { onTap } from '@/frame/commands';
import { clone } from '@/shell/clone';
import { t } from '@/shell/language';
import type { Cell, Field, Group } from '@/shell/page-document';
import { currentWindow } from '@/shell/surface';
import { amountLeft, isMore } from './amounts';
import {
  dropHiddenCharge,
  guardBack,
  rowCommands,
  showOnCard,
  tellOfChoice,
  tellOfField,
} from './receipt-answers';

declare global {
  interface FormHooks {
    /** Whether the last account that the server's attributes were read for has a charge. New ones follow it. */
    serverMoneyVisibleOrigin?: boolean;
  }
}

const ACCOUNT = '账户';
const AMOUNT = 'DirectMoney';
const CHARGE = 'ServerMoney';
/** What a new account has of the first one: the currency, and whether there can be a charge. */
const shared = ['Bz', 'IsOpenCharge'];

const fields = () => fieldsOf(form().bill.groups);

/** The amounts of the form that follow from the accounts. */
const totals = () => ({
  due: fieldNamed(fields(), 'Money1')?.value,
  received: fieldNamed(fields(), 'ShouldMoney'),
  left: fieldNamed(fields(), 'SurplusMoney'),
  next: fieldNamed(fields(), 'NextDate'),
});

// Accounts come and go

/** The rest is known once the server has heard of the amounts that were entered. */
async function addNext(): Promise<void> {
  if (!isIncomplete() || (await onTap(completeChanges))) addAccount();
}

function addAccount(): void {
  const page = form();
  const { details } = page;
  const { list } = details;
  if (!list || !page.linesIn(page.bill.groups, details, 'shown')) return details.show([]);
  const [first = []] = details.rows;
  const row = list.headers.map(({ dbname = '' }, place): Cell => {
    if (dbname === 'Account') return `${t(ACCOUNT)}${details.rows.length + 1}`;
    return shared.includes(dbname) ? (first[place] ?? '') : '';
  });
  const place = details.rows.length;
  const [key] = details.append([row]);
  const [card] = createBuilder(page, list).build([details.rows[place]!], place);
  if (!card) return undefined;
  // Labels may repeat when others have left; the key of a row doesn't.
  card.timeStamp = key!;
  for (const field of card.details) {
    if (field.dbname === CHARGE) showCell(field, window.serverMoneyVisibleOrigin);
    else if (field.dbname === AMOUNT) showValue(field, takeRest());
  }
  details.show([...toRaw(details.cards), card]);
  return page.sumvUpdate();
}

/** A new account gets what is still to be paid: then the whole amount is received. */
function takeRest(): Cell {
  const { due, received, left, next } = totals();
  const places = left || !received ? 2 : amountPlaces(received);
  const rest = left ? left.value : amountLeft(due, received?.value, places);
  if (left) showValue(showCell(left, false), 0);
  if (next) showCell(next, false);
  // More may have come in than was due.
  if (received && !isMore(received.value, due)) showValue(received, due);
  return isMore(0, rest) ? amountLeft(0, 0, places) : leadingNumber(rest as string);
}

function deleteAccount(): void {
  const page = form();
  const { list = page.details, card, item } = page.delateDetailsItem;
  const amount = fieldNamed(list.current(card)?.details, AMOUNT);
  removeBlock(page, list, card, item as Field, ACCOUNT);
  if (!list.rows.length) setTimeout(untickAccounts, 100);
  else if (amount) giveBack(amount);
}

/** Without an account, nothing is received directly. */
function untickAccounts(): void {
  const [kinds] = presentFields('PaybackType') as MultiControl[];
  const direct = kinds?.list.find(({ n, checked }) => checked && n === t('直接收款'));
  if (direct) kinds!.toggle(direct);
}

/** What was to come into an account is to be paid later. */
function giveBack(amount: Field): void {
  const { due, received, left, next } = totals();
  const places = amountPlaces(amount);
  const sum = amountLeft(received?.value, amount.value, places);
  const isOpen = isMore(due, sum);
  if (received) showValue(received, sum);
  if (left) showValue(showCell(left, isOpen), isOpen ? amountLeft(due, sum, places) : 0);
  if (next) showCell(next, isOpen);
}

// What the server says

/** Shows the accounts, or does without them, as the kinds of payment say. */
function showAccounts(shown: unknown): void {
  if (String(window.selectIndex) !== '1') return;
  const { details } = form();
  const { row, originObj: card } = window;
  details.replaceAll([]);
  if (String(shown) === '0' || !row?.length) return;
  details.append([row]);
  details.show([clone(card as DetailCard)]);
  // The row has gone on changing since the card was remembered.
  details.writeCards();
  arrangeCards();
}

/** The attributes of a column, in which names stand for the cells of the row. Inside quotes they are a part of that text. */
function readAttributes(field: CardField, line: DetailLine): void {
  const cell = (name: string) => plainCell(line.get(name));
  const inText = (name: string) => {
    const value = cell(name);
    return value === undefined ? undefined : String(value ?? '').replace(/[\\'"]/g, '\\$&');
  };
  const operand = (name: string): Value => {
    const value = cell(name);
    if (/^(?:true|false)$/.test(String(value))) return String(value) === 'true';
    return isEmpty(value) || Number.isNaN(Number(value)) ? unknownName(name) : Number(value);
  };
  for (const { n, v } of field.dynattributes ?? []) {
    const text = v.replace(/(["'])(?:\\.|(?!\1).)*\1/g, (quoted) =>
      fillTemplate(quoted, inText, { placeholders: ['@name'] }),
    );
    const value = evaluate(text, operand, undefined, rules);
    if (value !== undefined) Object.assign(field, { [n]: value });
    if (n === 'visible') window.serverMoneyVisibleOrigin = Boolean(field.visible);
  }
}

function arrangeCards(): void {
  const { details } = form();
  for (const card of details.cards) {
    const line = details.line(card);
    if (!line) continue;
    for (const field of card.details) {
      readAttributes(field, line);
      dropHiddenCharge(field);
    }
  }
}

function showHint(name: string, text: string): void {
  for (const field of fields().filter(({ dbname }) => dbname === name)) field.hint = text;
}

// What the lists of bills, advances and payables answer

function takeValues(values: Record<string, unknown>): void {
  const named = fields().filter(({ dbname = '' }) => Object.prototype.hasOwnProperty.call(values, dbname));
  for (const field of named) {
    const value = values[field.dbname!];
    field.value = field.text = (
      typeof value === 'object' && value ? JSON.stringify(value) : value
    ) as Field['value'];
  }
  named.forEach(tellOfField);
}

/** Of the listeners to a message, the last one counts: an account may stand in the place of one that has left. */
function replaceListeners(): void {
  const { addMessageEvent } = app;
  app.addMessageEvent = (message, take) => {
    const { __evmsgfunStruct: known, names } = app.MessagePoll;
    const name = message?.toLowerCase();
    if (names.delete(name)) {
      const place = known.findIndex(({ msgid }) => msgid.toLowerCase() === name);
      known.splice(place, 1);
    }
    addMessageEvent(message, take);
  };
}

export function firstStep(): EditorScript {
  const lists = new Answers('receipt');
  // Whatever they answer while this form lies over another one is for this one.
  lists.expect();
  lists.take('updateHuipiaoDetailValue', takeValues);
  app.addMessageEvent<{ dbname: string; value: unknown }>('updateDetailValue', ({ dbname, value }) =>
    takeValues({ [dbname]: value }),
  );
  // The next step was left, and the payment with it.
  app.addMessageEvent('closeCurrentUrl', () => currentWindow()?.close());
  replaceListeners();

  return {
    hooks: {
      changeIndex: 0,
      originObj: {},
      row: [],
      selectIndex: 1,
      serverMoneyVisibleOrigin: true,
      updateProduct(groups?: Group[]) {
        const page = form();
        if (fieldsOf(groups).some(({ dbname, value }) => dbname === 'IsShowEdit' && String(value) === '1'))
          page.cfmBtnText = t('编辑计划收款明细');
        page.topbar.needConfirm = true;
      },
      backConfirm: guardBack(),
      listAddCountDetail: () => void addNext(),
      sureDeleteCar: deleteAccount,
      changeCallback: tellOfChoice,
      changeSelectBox: tellOfField,
      dealMobilePayBackSureBatchAdd: arrangeCards,
    },
    commands: {
      ...rowCommands(),
      ShowDirectMoneyGroup: showAccounts,
      ShowFiledError: showHint,
      updateBankVisible(column: string, shown: unknown) {
        if (form().detailList.length === 1) window.changeIndex = 0;
        showOnCard(column, shown);
      },
    },
  };
}
