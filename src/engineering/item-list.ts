/**
 * Forms on which a building site is judged item by item: what has passed, and what must be mended. Items are added, deleted
 * and numbered on the page alone; the server learns of them when the form is saved.
 */
import { toRaw, watch } from 'vue';
import { plainCell } from '@/document/cells';
import { type CardField, type DetailCard, placeOf } from '@/document/detail-rows';
import { showCell } from '@/document/field-cards';
import { fieldNamed, fieldsOf } from '@/document/form-fields';
import { showValue } from '@/document/line-formulas';
import { isEmpty } from '@/document/values';
import { addCards } from '@/editor/detail-cards';
import { type EditorScript, form } from '@/editor/editor-script';
import { askAboutChoice, takeBack } from '@/editor/refused-choice';
import { removeBlock } from '@/editor/row-deleting';
import { t } from '@/shell/language';
import type { Cell, Field, Group, ListView } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import { SiteInspection } from './project-forms';

/** What differs between the forms. */
interface ItemKind {
  /** What an item is called. Its number follows. */
  word: string;
  /** The column of the result: 1 for passed, 0 for not passed. */
  result: string;
  /** The field of the form that decides on the kind of check: 1 links the items to tasks of the construction. */
  type: string;
  /** New items start with what the server names for their columns. */
  startsWithDefaults?: boolean;
  /** Another kind of check, to which the user has agreed, begins anew with one item. */
  beginsAnew?: boolean;
  /** Whoever only approves the form finds it as it was sent. */
  staysForApproval?: boolean;
  /** Items that come as to be mended need a text on that; without this, only where the server says so with a number. */
  readsTexts?: boolean;
}

/** Work is accepted. */
export const acceptance: ItemKind = {
  word: '验收项',
  result: 'AcceptanceItemResult',
  type: 'AcceptanceType',
  beginsAnew: true,
};

/** The safety of the site is checked. */
export const safetyCheck: ItemKind = {
  word: '安检项',
  result: 'CheckItemResult',
  type: 'CheckType',
  startsWithDefaults: true,
  staysForApproval: true,
  readsTexts: true,
};

const MENDING = 'IsRectification';
const TEXT_ON_MENDING = 'RectificationConent';
const TASK = 'ConstructionPlanId';
const REPORT = 'ConstructionReportId';
const LOCK = 'IsCanEdit';

const is = (value: unknown, number: 0 | 1) => String(value) === String(number);

/** A choice on a card, as link fields tell of it. */
interface Picked {
  src?: Field;
  position?: number;
}

class ItemList {
  constructor(private readonly kind: ItemKind) {}

  private get isLeftAlone(): boolean {
    const { bill } = windowDocument()?.body ?? {};
    return Boolean(this.kind.staysForApproval) && bill?.ui?.title === t('审批执行');
  }

  /** A new form gets its first item. */
  start(): void {
    const { bill } = windowDocument()?.body ?? {};
    const list = form().linesIn(bill?.groups, form().details, 'shown')?.listview;
    if (!list || this.isLeftAlone) return;
    const known = (list.rows ?? []).filter(Boolean);
    list.rows = known.length ? known : [this.firstItem(list)];

    // Only the items have rules, and none of them asks the server.
    Bill.doFieldCallBack = (_event, field, position) => {
      if (typeof position === 'number') window.radioDoFieldCallBack?.(field, position);
    };
    watch(
      () => this.hasTasks,
      () => this.showTasks(form().details.cards),
    );
  }

  /** The numbers are the page's own, whatever the server sends in their place. */
  number(groups: Group[]): void {
    const rows = form().linesIn(groups, form().details, 'shown')?.listview?.rows;
    if (!rows || this.isLeftAlone) return;
    rows.filter(Boolean).forEach((row, place) => (row[0] = this.label(place + 1)));
  }

  private label(number: number): string {
    return `${t(this.kind.word)}${number}`;
  }

  private startOf({ defvalue }: Field): Cell {
    return this.kind.startsWithDefaults && !isEmpty(defvalue) ? defvalue : undefined;
  }

  private firstItem({ headers }: ListView): Cell[] {
    const cells = headers.map((column) =>
      column.dbname === this.kind.result ? '1' : (this.startOf(column) ?? ''),
    );
    cells[0] = this.label(1);
    return cells;
  }

  add(): void {
    const { details } = form();
    const { list } = details;
    if (!list || this.isLeftAlone) return;
    // An answer of the server may have left rows without cards.
    if (!details.cards.length) details.replaceAll([]);
    const cells = this.firstItem(list).map((cell, place) => this.startOf(list.headers[place]!) ?? cell);
    cells[0] = this.label(details.rows.length + 1);
    addCards(form(), details, [cells]);
  }

  remove(): void {
    const { list, card, item } = form().delateDetailsItem;
    if (list) removeBlock(form(), list, card, item as Field, this.kind.word);
  }

  /** A list that has come without items gets the first one. */
  fill(groups: Group[]): void {
    for (const { dbname, fields } of groups) {
      const list = dbname === 'details' ? fields[0]?.listview : undefined;
      if (list && !list.rows?.length) list.rows = [this.firstItem(list)];
    }
  }

  beginAnew(): void {
    const page = form();
    const { details } = page;
    if (!details.list) return;
    details.replaceAll([this.firstItem(details.list)]);
    window.dealListview?.(page, page.bill.groups ?? []);
  }

  /** New cells hold for all items. */
  update(cells: Cell[]): Cell[][] {
    const { rows } = form().details;
    for (const row of rows.filter(Boolean)) {
      cells.forEach((cell, place) => {
        if (cell !== null) row[place] = cell;
      });
    }
    return rows;
  }

  // What the cards show

  /** Only what hasn't passed can have to be mended. */
  arrange(cards: DetailCard[]): DetailCard[] {
    for (const { details } of cards) {
      const isOpen = is(fieldNamed(details, this.kind.result)?.value, 0);
      const mending = fieldNamed(details, MENDING);
      const text = fieldNamed(details, TEXT_ON_MENDING);
      if (mending) showCell(mending, isOpen);
      if (text) showCell(text, isOpen);
      if (mending && text) text.notnull = isOpen && this.isToMend(mending);
    }
    this.showTasks(cards);
    return cards;
  }

  private isToMend({ value }: CardField): boolean {
    return this.kind.readsTexts ? is(value, 1) : value === 1;
  }

  private get hasTasks(): boolean {
    const types = fieldsOf(form().bill.groups).filter(({ dbname }) => dbname === this.kind.type);
    return is(types[types.length - 1]?.value, 1);
  }

  private showTasks(cards: DetailCard[]): void {
    const { hasTasks } = this;
    for (const { details } of cards) {
      const task = fieldNamed(details, TASK);
      if (task) showCell(task, hasTasks);
    }
  }

  /** The server says which items stay as they are. */
  lock(): void {
    if (this.isLeftAlone) return;
    const { details } = form();
    const place = placeOf(details.list?.headers ?? [], LOCK);
    const places = details.places();
    for (const card of details.cards) {
      const row = details.rows[places.get(toRaw(card)) ?? -1];
      const display = is(plainCell(row?.[place]), 1) ? 'readonly' : 'editable';
      for (const field of card.details) field.display = display;
    }
  }

  // What the user chooses on a card

  takeResult({ dbname, value }: Field, position = -1): void {
    const { details = [] } = form().details.cards[position] ?? {};
    const mending = fieldNamed(details, MENDING);
    const text = fieldNamed(details, TEXT_ON_MENDING);
    if (dbname === this.kind.result) {
      const hasPassed = is(value, 1);
      for (const field of [mending, text]) if (field) showCell(field, !hasPassed);
      if (hasPassed && mending) showValue(mending, '0');
      if (hasPassed && text) {
        showValue(text, '');
        Object.assign(text, { notnull: false, hint: '' });
      }
    } else if (dbname !== MENDING) return;
    // What has failed only now may have been known as to be mended all along.
    if (mending && text) text.notnull = is(mending.value, 1);
  }

  /** A report belongs to a task. */
  takePick({ src, position = -1 }: Picked): void {
    const { details = [] } = form().details.cards[position] ?? {};
    const task = details.findIndex(({ dbname }) => dbname === TASK);
    if (src?.dbname !== TASK || task < 0) return;
    for (const field of details.slice(task)) if (field.dbname === REPORT) showValue(field, '');
  }
}

export function itemScript(kind: ItemKind): EditorScript {
  const items = new ItemList(kind);
  return {
    form: { page: SiteInspection },
    hooks: {
      loadScript: () => items.start(),
      getSelectProductCallback: (groups) => items.number(groups),
      listAddCarDetail: () => items.add(),
      sureDeleteCar: () => items.remove(),
      radioDoFieldCallBack: (field, position) => items.takeResult(field as Field, position),
      mxCallback: (picked) => items.takePick(picked as Picked),
      dealDataAgain: (cards) => items.arrange(cards),
      mxIsSupportEdit: () => items.lock(),
      updateListviewRow: (cells) => items.update(cells),
      listCallbackConfirm: askAboutChoice,
      listCallbackConfirmCancel: takeBack,
      ...(kind.beginsAnew && {
        listCallbackListview: (groups) => items.fill(groups),
        initListviewData: () => items.beginAnew(),
      }),
    },
  };
}
