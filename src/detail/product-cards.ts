/**
 * The rows of a bill's lists as cards: products, payments, deliveries and the like. The list comes in a list view, or in
 * the source table of the older server interface.
 */
import { toRaw } from 'vue';
import type { CardItem, ListCard, RowTable } from '@/cards/card';
import type { CardHost } from '@/cards/card-host';
import type { CardRule, Placing, Step } from '@/cards/card-rules';
import { cellInAnyCase, filledLine, hidden, into, textIn, title } from '@/cards/card-steps';
import { rowCards } from '@/cards/row-cards';
import { isSet } from '@/document/values';
import { toMarkup } from '@/shell/formatted-text';
import { t } from '@/shell/language';
import type { Caption, ColumnHeader, Field, ListView } from '@/shell/page-document';
import { fieldText } from './field-text';
import { detailHooks } from './hooks';
import {
  asMarkup,
  captionInRow,
  displayOf,
  format,
  links,
  ownLink,
  placesOf,
  read,
  rowAddress,
  tag,
} from './row-lines';

export interface ProductCard extends ListCard {
  /** The quantity. */
  nums?: CardItem;
  /** The warehouses from which and to which goods go. */
  headersFields?: CardItem[];
  /** More about the row. */
  showWatchDetailUrl?: string;
}

interface Column extends ColumnHeader {
  feildType?: string;
}

/** The page that shows them. */
export interface BillPage extends CardHost {
  pageType: string;
}

/** From one place to another, without that. */
export type RowRange = readonly [start: number, end: number];

const tableOf = (field?: Field) => field?.source?.table as RowTable | undefined;

export const rowsIn = ({ pageType }: BillPage, field?: Field): readonly unknown[] =>
  (pageType === 'source' ? tableOf(field)?.rows : field?.listview?.rows) ?? [];

/** Lists as the private script writes them, by those that the server has sent. */
const written = new WeakMap<ListView, ListView>();

function writtenList(page: BillPage, sent: ListView): ListView {
  const known = written.get(sent);
  if (known) return known;
  const list = toRaw(detailHooks().Formathtml?.(sent) ?? sent);
  written.set(sent, list);
  // Requests of the page name its last list, wherever the user has scrolled to. That draws nothing anew.
  if (list.rows) toRaw(page).listview = list;
  return list;
}

export function productCards(
  page: BillPage,
  field?: Field,
  caption = '',
  rows: RowRange = [0, Infinity],
): ProductCard[] {
  if (page.pageType === 'source') return tableCards(page, field, caption, rows);
  const list = field?.listview && writtenList(page, toRaw(field.listview));
  if (!list?.rows) return [];
  return listCards(page, { ...list, rows: list.rows.slice(...rows) });
}

const pictures = ['productPhoto', '产品图片'];
const isPicture = ({ caption = '' }: CardItem) =>
  pictures.some((word) => caption === word || caption === t(word));
const isOn = (page: CardHost, ...titles: string[]) =>
  titles.some((word) => page.topbar?.topbarTitle === t(word));

// List views

/** What tells a product comes first: its picture, name, number and model. */
const first = ['productphoto', 'title', 'order1', 'type1'];

function withPictureFirst({ headers, vheaders }: ListView): Caption[] {
  const shown = vheaders?.[0] ?? [];
  const nameOf = ({ colindex }: Caption) => (headers[colindex]?.dbname ?? '').toLowerCase();
  if (!headers.some(({ dbname = '' }) => dbname.toLowerCase() === 'productphoto')) return shown;
  const isFirst = (column: Caption) => first.includes(nameOf(column));
  const moved = shown.filter(isFirst);
  moved.sort((one, other) => (one.vindex ?? 0) - (other.vindex ?? 0));
  const picture = t('产品图片');
  if (moved[0]?.text !== picture) moved.unshift({ text: picture, colindex: 0, vindex: 0 });
  return [...moved, ...shown.filter((column) => !isFirst(column))];
}

/** The link of a card: that of the first column, or of the second, or of the title. */
function cardLink(headers: ColumnHeader[]) {
  const columns = [
    ...headers.slice(0, 2),
    ...headers.filter(({ dbname }) => dbname?.toLowerCase() === 'title'),
  ];
  return columns.map(({ mobileui }) => mobileui).find((link) => link?.linkurl);
}

function listCards(page: CardHost, list: ListView): ProductCard[] {
  const { linkurl = '', linkpower = '' } = cardLink(list.headers) ?? {};
  const shown = { ...list, vheaders: [withPictureFirst(list)] };
  const cards: ProductCard[] = rowCards(shown, list.rows, listRules(list, linkurl), page);
  for (const card of cards) {
    const cell = cellInAnyCase(card);
    const power = linkpower === '' ? undefined : cell(String(linkpower));
    Object.assign(card.sourceData, { url: rowAddress(linkurl, cell), hasPower: power ?? true });
  }
  return cards;
}

const columnOf = ({ column = {} }: Placing) => column as Column;

function listRules({ headers }: ListView, link: string): CardRule[] {
  /** Rows that have still to be checked. */
  const unchecked = new Set<ListCard>();

  const addTags: Step = ({ page, item, cell, card }) => {
    if (isOn(page, '预购详情') && Number(cell('m2_bomrelationlistid')) > 0) {
      item.text = toMarkup(textIn(item)) + tag(t('替'), 'ing');
    }
    const status = cell('checkstatus');
    if (!isOn(page, '生产派工详情', '工序计划详情') || typeof status !== 'string' || !status) return;
    const isChecked = status === t('已核验');
    unchecked[isChecked ? 'delete' : 'add'](card);
    item.text = toMarkup(textIn(item)) + tag(status, isChecked ? 'success' : 'ing');
  };
  return [
    [{}, read, format(placesOf(headers)), links, captionInRow, asMarkup, ownLink(link)],
    [{ when: ({ item }) => item.caption === t('产品名称') }, addTags],
    [{ when: isHeading }, title],
    [{ column: ['BillTitle', 'BillTypeName'] }, title],
    [{ when: ({ item }) => isPicture(item) }, into('avatar')],
    // A row may have nothing to do there.
    [{ when: (placing) => columnOf(placing).feildType === 'button' && !textIn(placing.item) }, hidden],
    [{ when: (placing) => columnOf(placing).feildType === 'button' }, into('buttons')],
    // What such a column describes never makes a button.
    [{ when: (placing) => columnOf(placing).uitype === 'button' }, hidden],
    [{ when: (placing) => displayOf(placing).result === 'none' }, hidden],
    [{ when: ({ item }) => item.caption === t('查看明细') }, moreAboutRow],
    // One that leads somewhere is a line like others.
    [{ when: ({ item }) => ['Ck1Name', 'Ck2Name'].includes(item.type ?? '') }, warehouse],
    [
      { when: ({ card }) => unchecked.has(card) },
      (placing) =>
        [t('核验人员'), t('核验时间')].includes(placing.item.caption ?? '') || into('fields')(placing),
    ],
    [{}, addUnit],
    [{ when: ({ page }) => isOn(page, '报销明细') }, expenseLine],
    [{ when: (placing) => displayOf(placing).result === 'hidden' }, hidden],
    [{ column: 'CompanyName', when: ({ cell }) => cell('CompanyShowName') !== undefined }, company],
    [{}, into('fields')],
  ];
}

function isHeading({ card, item, column, name }: Placing): boolean {
  const isBare = isSet(column?.mobileui?.hidetitle) || !item.caption;
  return isBare && !card.headers.length && Boolean(item.text) && !isPicture(item) && name !== 'BillTypeName';
}

const moreAboutRow: Step = ({ card, item }) => {
  if (item.text) (card as ProductCard).showWatchDetailUrl = item.url;
  return true;
};

const warehouse: Step = ({ card, item }) => ((card as ProductCard).headersFields ??= []).push(item) > 0;

const addUnit: Step = (placing) => {
  const { item } = placing;
  const { kind, result } = displayOf(placing);
  const hasUnit = kind === 'unit' || ['Num1', 'Money1'].includes(item.type ?? '');
  if (hasUnit && result !== 'readonly') item.text = `${textIn(item)}${result ?? ''}`;
};

const expenseLine: Step = (placing) => {
  const { item, column } = placing;
  if (!column?.mobileui?.linkurl) return displayOf(placing).result === 'hidden' || into('fields')(placing);
  if (!item.url) return true;
  if (item.type !== 'html') item.url = undefined;
  return into('fields')(placing);
};

const companies: Record<string, string | undefined> = { 1: '关联客户', 2: '关联供应商' };

const company: Step = (placing) => {
  const caption = companies[String(placing.cell('CompanyShowName'))];
  if (!caption) return true;
  placing.item.caption = t(caption);
  return into('fields')(placing);
};

// Source tables

/** What the status of a row is about, by the list that it stands in. */
const statusOf: Record<string, string | undefined> = {
  '@money': '回款状态',
  '@invoice': '开票状态',
  '@send': '发货状态',
  '@service': '处理结果',
  '@pay': '费用状态',
  '@serviceRepair': '维修状态',
};
const statuses = ['{@status}', '{@complete1}', '{@wxStatus}'];

/** Captions that the server leaves out: the group, the template of the text, and what it is. */
const captions: [group: string, template: string, caption: string][] = [
  ['产品明细', '{@order1}', '产品编号'],
  ['售后维修', '{@num} {@proUnit}', '维修数量'],
  ['关联合同', '{@name}', '销售人员'],
  ['出库进展', '{@kgName}', '库管'],
  ['发货记录', '{@catename}', '发货人'],
];

function tableCards(page: CardHost, field: Field | undefined, group: string, rows: RowRange): ProductCard[] {
  const table = tableOf(field);
  if (!table?.rows) return [];
  const cards: ProductCard[] = rowCards(table, table.rows.slice(...rows), tableRules(field?.id, group), page);
  const power = (table.cols ?? []).findIndex(({ id }) => id === 'url');
  for (const { sourceData } of cards) sourceData.hasPower = power < 0 || sourceData.row[power];
  return cards;
}

function tableRules(id = '', group: string): CardRule[] {
  const caption: Step = ({ item, field }) => {
    if (item.caption) return;
    const template = field?.text ?? '';
    const status = id === '@money' && group === t('收款记录') ? '收款状态' : statusOf[id];
    const [, , word] = captions.find(([name, text]) => t(name) === group && text === template) ?? [];
    const found = statuses.includes(template) ? status : word;
    if (found) item.caption = t(found);
  };
  return [
    [{}, ({ item, field }) => void (item.text &&= fieldText(field as Field, item.text)), caption],
    [{ column: ['sp_date', 'baoxiu'], when: ({ cell, name }) => cell(name) === undefined }, hidden],
    [{ caption: '头像' }, into('avatar')],
    [{ column: 'productPhoto' }, into('avatar')],
    [{ when: ({ item, card }) => !item.caption && !card.headers.length && item.text }, title],
    [{ caption: '数量', when: ({ item }) => item.caption !== t('维修数量') }, quantity],
    [{}, filledLine],
  ];
}

/** The first quantity is kept apart. */
export const quantity: Step = ({ card, item }) => {
  const product = card as ProductCard;
  if (product.nums) return false;
  product.nums = item;
  return true;
};
