/** The rows of lists on the plan of a week, month or year, as cards. */
import { toRaw } from 'vue';
import { blankCard, type CardItem, type ListCard, type RowTable } from '@/cards/card';
import type { CardHost } from '@/cards/card-host';
import type { CardRule, Placing, Step } from '@/cards/card-rules';
import { cellInAnyCase, filledLine, line, ownLink, photo, title, withZero } from '@/cards/card-steps';
import { rowCards } from '@/cards/row-cards';
import { isDialled } from '@/detail/links';
import { type ReplyCard, replyCards } from '@/detail/replies';
import { rowAddress } from '@/detail/row-lines';
import { commented } from '@/detail/shown-cards';
import { t } from '@/shell/language';
import type { Field, ListView } from '@/shell/page-document';
import { planText } from './plan-text';

interface PlanCard extends ListCard {
  /** The quantity. */
  nums?: CardItem;
}

interface CardPage extends CardHost {
  pageType: string;
}

/** What the status of a row is about, by the list that it stands in. */
const statusOf: Record<string, string | undefined> = {
  '@money': '回款状态',
  '@send': '发货状态',
  '@service': '处理结果',
  '@pay': '费用状态',
};
const isStatus = ({ field }: Placing) => ['{@status}', '{@complete1}'].includes(field?.text ?? '');

const quantity: Step = ({ card, item }) => {
  (card as PlanCard).nums = item;
  return true;
};

function tableRules(list = '', group = ''): CardRule[] {
  const word = list === '@money' && group === t('收款记录') ? '收款状态' : statusOf[list];
  const caption: Step = ({ item }) => {
    if (item.caption) return;
    if (word) item.caption = t(word);
    else if (list === '@invoice') item.text = '';
  };
  return [
    [{ when: isStatus }, caption],
    [{ caption: '头像' }, photo],
    [{ when: ({ item, card }) => !item.caption && item.text && card.headers.length < 2 }, title],
    [{ caption: '数量' }, quantity],
    [{}, filledLine],
  ];
}

const listRules: CardRule[] = [[{}, withZero, ownLink, line]];

function listCards(page: CardPage, list: ListView | undefined): PlanCard[] {
  // The requests of the page name it from now on. That draws nothing anew.
  if (list) toRaw(page).listview = toRaw(list);
  if (!list?.rows) return [];
  const cards = rowCards(list, list.rows, listRules, page);
  const link = list.headers[0]?.mobileui?.linkurl ?? '';
  for (const card of cards) card.sourceData.url = rowAddress(link, cellInAnyCase(card));
  return cards;
}

/** Products, payments and whatever else a list holds; the caption is that of its group. */
export function planCards(page: CardPage, field?: Field, caption?: string): PlanCard[] {
  if (page.pageType === 'listview') return listCards(page, field?.listview);
  const table = field?.source?.table as RowTable | undefined;
  return table?.rows ? rowCards(table, table.rows, tableRules(field?.id, caption), page) : [];
}

const isQuantity = ({ caption = '' }: CardItem) => caption.includes(t('数量'));

/** What was talked about. Quantities are kept apart. */
export const planReplies = (page: CardPage, field?: Field): ReplyCard[] =>
  replyCards(page, field).map((card) => ({
    ...card,
    fields: card.fields.filter((item) => !isQuantity(item)),
    nums: card.fields.filter(isQuantity).pop() ?? card.nums,
  }));

// How they are drawn

const nowhere = blankCard({ cols: [], row: [] }).sourceData;

const plainItem = ({ caption, text }: CardItem): CardItem => ({ caption, text, isWritten: true });

export const shownDetail = ({ headers, fields, nums }: PlanCard): ListCard => ({
  ...blankCard(nowhere),
  headers,
  fields: [...fields.map(plainItem), ...(nums ? [{ text: nums.text, isNumber: true }] : [])],
});

/** The time comes first; what the server says beside it stands out. */
export function shownReply(page: { dealHtmlValueFromServer(text: string): string }, reply: ReplyCard) {
  const [time = {}, mark] = reply.headers;
  const fields = reply.fields.map((item): CardItem => {
    const { caption, url, type } = item;
    const text = String(item.text || item.value || '');
    if (url) return { caption, url, text };
    if (type !== 'html') return plainItem({ caption, text: planText(item as Field) });
    return { caption, text: page.dealHtmlValueFromServer(text), anyPictures: true };
  });
  return {
    ...commented({ ...reply, headers: [time], fields }),
    rightStatus: mark?.text ? [{ text: String(mark.text), className: 'list-status-failed' }] : [],
    sourceData: nowhere,
  };
}

/** A row that opens. Where it has a title, that is who has written it. */
export const shownRow = ({ headers, fields, sourceData }: PlanCard): ListCard => ({
  ...blankCard(sourceData),
  levelText: headers.length ? t('评定人') : undefined,
  headers,
  fields: fields.map(({ caption, text, value, type, url }) => {
    if (isDialled(type)) return { caption, text, dbname: 'phone' };
    if (url) return { caption, text: text || value, url };
    return { caption, text: planText({ text, value } as Field), anyPictures: true };
  }),
});
