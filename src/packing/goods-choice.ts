/**
 * The page on which goods, or packages, are chosen for the package that is being packed. A choice outlives searches:
 * what they leave out stays chosen.
 */
import { toRaw } from 'vue';
import { cardCell, type ListCard, rowRecord } from '@/cards/card';
import type { CardRule, Step } from '@/cards/card-rules';
import { picture } from '@/cards/card-steps';
import { ownPageStatus } from '@/cards/status-tags';
import { closeWith } from '@/frame/picker-answer';
import { ListPage } from '@/list/list-page';
import { formatted } from '@/list/report-cards';
import { plainQuery } from '@/list/report-query';
import { chineseWords, type OrderFields, type SortSettings, sortingOf } from '@/list/sort-options';
import type { Cell, ListView } from '@/shell/page-document';
import { currentWindow } from '@/shell/surface';
import { inbound, outbound } from './station-kinds';

/** The whole report comes at once. */
const ALL = 5000;

const name: Step = ({ card, item }) => {
  card.headers = [item];
  return true;
};

/** The quantity and its unit stand together, whichever comes first. */
const quantity =
  (isUnit = false): Step =>
  ({ card, item }) => {
    const [known = {}] = card.fields;
    const { caption, text } = item;
    card.fields = [{ ...known, ...(isUnit ? { unit: String(text) } : { caption, text }) }];
    return true;
  };

const rules: CardRule[] = [
  [{}, formatted((places) => Number(places) > 0)],
  [{ caption: '头像' }, picture],
  [{ caption: ['产品名称', '包装码'] }, name],
  [{ caption: '数量' }, quantity()],
  [{ caption: '单位' }, quantity(true)],
];

const idOf = (card: ListCard) => cardCell(card, 'ID') ?? cardCell(card, 'Id');

/** A row as the packing station takes it. */
const rowObject = ({ headers }: ListView, row: readonly Cell[]) =>
  rowRecord(
    headers.map(({ dbname }) => ({ dbname: dbname === 'ID' ? 'Id' : dbname })),
    row,
  );

export class GoodsChoice extends ListPage {
  queryProfile = plainQuery;
  cardRules = { listview: rules, source: [] };
  showListCheck = true;
  takesCodes = false;
  refreshesForAll = true;
  testStatus = ownPageStatus;
  /** Several rows may be chosen: goods of several kinds may share the package. */
  kuinPackMix = true;
  /** The rows that are chosen, by their identifiers, in the order in which they were. */
  selectDataDict = new Map<unknown, readonly Cell[]>();

  get selectDataId(): unknown[] {
    return [...this.selectDataDict.keys()];
  }
  get tabs(): ListPage['tabs'] {
    return [];
  }
  get hasmore(): boolean {
    return false;
  }

  pageReady(document: ListPage['qvml']): void {
    const [, mixes = '1'] = /[?&]kuinPackMix=([^&]*)/.exec(currentWindow()?.url ?? '') ?? [];
    this.kuinPackMix = mixes === '1';
    const list = document.body.report?.listview;
    if (list) list.page = { ...list.page, pagesize: ALL };
    super.pageReady(document);
  }

  /** No order is marked before the user chooses one. */
  dealSortData(data: SortSettings | OrderFields, kind: 'sorts' | 'orderfields') {
    const settings = kind === 'sorts' ? { ...data, value: '' } : data;
    const { sorts, sortVal } = sortingOf(settings, kind, { ...chineseWords, isSame: () => false });
    this.sortData.sortVal = sortVal;
    return sorts;
  }

  getList(): void {
    super.getList();
    const list = toRaw(this.list);
    for (const card of list) card.checked = this.selectDataDict.has(idOf(card));
    this.selectNum = list.filter(({ checked }) => checked).length;
  }

  private tick(card: ListCard, isTicked: boolean): void {
    if (Boolean(card.checked) !== isTicked) this.selectNum += isTicked ? 1 : -1;
    card.checked = isTicked;
    if (isTicked) this.selectDataDict.set(idOf(card), toRaw(card.sourceData.row) as Cell[]);
    else this.selectDataDict.delete(idOf(card));
  }

  liClick(card: ListCard): void {
    this.checkClick(card);
  }

  checkClick(card: ListCard): void {
    const isTicked = !card.checked;
    if (!this.kuinPackMix) {
      for (const other of this.list) if (other.checked) this.tick(other, false);
      this.selectDataDict.clear();
    }
    this.tick(card, isTicked);
  }

  /** Chooses all rows of the list, or none of them. */
  selectAllData(): void {
    if (!this.isListShown) return;
    const isWanted = this.selectNum !== this.list.length;
    for (const card of this.list) this.tick(card, isWanted);
  }

  /** Hands the chosen rows to the packing station. */
  shenhe(): void {
    const shown = new Map<unknown, (readonly Cell[])[]>();
    for (const card of toRaw(this.list)) {
      const id = idOf(card);
      shown.set(id, [...(shown.get(id) ?? []), toRaw(card.sourceData.row) as Cell[]]);
    }
    const rows = [...this.selectDataDict].flatMap(([id, row]) => shown.get(id) ?? [row]);
    const { chosen } = this.qvml.url?.includes(inbound.folder) ? inbound : outbound;
    const answer = rows.map((row) => rowObject(this.listview, row));
    closeWith(
      () => app.sendMessage(chosen, answer),
      () => ui.close(),
    );
  }
}
