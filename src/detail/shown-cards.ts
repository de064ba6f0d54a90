/** How the cards of a bill are drawn: each kind of group has its own way with some lines. */
import { blankCard, type CardItem, type CardSupply, type ListCard } from '@/cards/card';
import { escaped } from '@/fields/file-markup';
import { pageMarkup, replyMarkup } from '@/fields/server-markup';
import { t } from '@/shell/language';
import type { Field } from '@/shell/page-document';
import type { DetailPage } from './detail-page';
import { fileRecords, isPictureName } from './files';
import type { GroupKind } from './group-kinds';
import { isPhoneWord, type LinkRecord } from './links';
import type { PhaseCard } from './phases';
import { type ProductCard, rowsIn } from './product-cards';
import type { ReplyCard } from './replies';

const isFiles = (type: string) => /FileName|^filename$|^File(?:ID|Id)$|^Attachment$/.test(type);
const isLong = (type: string) => ['UDI', 'UDIBM', 'udi'].includes(type);

export const pictureItem = ({ hosturl }: DetailPage, path: unknown): CardItem => ({
  text: path ? `${hosturl}${String(path)}` : '',
});

function shownItem(item: CardItem, kind: GroupKind): CardItem {
  const { type = '', dbname = type } = item;
  const text = String(item.text ?? '');
  const shown: CardItem = { ...item, dbname, type: undefined };
  const isDetail = kind === 'products' || kind === 'list';
  // A fax has a number to dial, too.
  if (isDetail && (isPhoneWord(type) || isPhoneWord(dbname))) shown.dbname = 'phone';
  if (isFiles(type)) return { ...shown, files: fileRecords(text) };
  if (type === 'Drawing') {
    const files = fileRecords(text);
    const [first] = files;
    if (!first || !isPictureName(first.filename)) return { ...shown, files };
    return { ...shown, text: pageMarkup(`<img src="${escaped(first.fileUrl)}">`) };
  }
  if (isLong(type)) return { ...shown, singleLine: true, isLong: true };
  shown.anyPictures = true;
  if (type === 'netintro' && (kind === 'traces' || kind === 'replies'))
    return { ...shown, text: replyMarkup(text) };
  // Pictures and files in such a text open, and no page.
  const opensFiles = type === 'html' && isDetail;
  return { ...shown, text: pageMarkup(text), url: opensFiles ? undefined : item.url };
}

const moreButton = (url: string): CardItem & LinkRecord => ({ text: t('查看明细'), url, isMore: true });

function shownCard(page: DetailPage, card: ProductCard, kind: GroupKind, place: number): ListCard {
  const { avatar, headers, headersFields = [], nums, showWatchDetailUrl, buttons } = card;
  const fields = card.fields.map((item) => shownItem(item, kind));
  const ways = headersFields.map(({ text }) => text).filter(Boolean);
  if (ways.length) fields.unshift({ text: ways.join(' → ') });
  if (nums) fields.push({ ...nums, type: undefined, isNumber: true });
  const isNamed = headers.length > 0 || !avatar.length;
  const number = kind === 'list' && page.topbar.topbarTitle.includes(t('领料明细'));
  return {
    ...card,
    avatar: avatar.slice(0, 1).map(({ text }) => pictureItem(page, text)),
    // The first line of a card with a picture is the name of what it shows.
    headers: [
      ...(number ? [{ text: `${t('明细')}${place + 1}` }] : []),
      ...(isNamed ? headers : fields.splice(0, 1)),
    ],
    fields,
    buttons: [...buttons, ...(showWatchDetailUrl ? [moreButton(showWatchDetailUrl)] : [])],
  };
}

/** The cards of a list, made as far as they are looked at. */
export const shownCards = (
  page: DetailPage,
  kind: GroupKind,
  field?: Field,
  caption?: string,
): CardSupply => ({
  length: rowsIn(page, field).length,
  slice(start, end) {
    const made: ProductCard[] = page.dealProductMx(field, caption, [start, end]);
    // A script may have made all of them.
    const cards = made.length > end - start ? made.slice(start, end) : made;
    return cards.map((card, place) => shownCard(page, card, kind, start + place));
  },
});

/** A reply begins with its time; below it stands what colleagues say of it. */
export const commented = (reply: ReplyCard): ListCard => ({
  ...reply,
  avatar: [],
  headers: reply.headers.map((item, place) =>
    place ? item : { ...item, text: `${t('洽谈时间')} ${item.text ?? ''}` },
  ),
  childs: (reply.replys ?? []).map(({ name, date, intro }) => ({
    ...blankCard({ cols: [], row: [] }),
    headers: [{ text: name }, { text: `${t('添加的点评')} ${date}` }],
    fields: [{ text: replyMarkup(intro), anyPictures: true }],
  })),
});

export const shownReplies = (page: DetailPage, field?: Field): ListCard[] =>
  page.dealReplyMx(field).map((reply) => ({
    ...commented(reply),
    fields: reply.fields.map((item) => shownItem(item, 'replies')),
    sourceData: { cols: [], row: [] },
  }));

/** A phase of a project; those below it stand on its card. */
function shownPhase({ header, content, statusButtons, cardClickEvent, childLevel }: PhaseCard): ListCard {
  const { title: caption, text: status } = statusButtons.statusObj;
  const lines = content.map(({ title, type, ...line }) => ({ ...line, caption: title, uitype: type }));
  return {
    ...blankCard({ cols: [], row: [], ...cardClickEvent }),
    levelText: header.level,
    headers: [
      { text: header.title, url: header.url, isFromText: true },
      ...(header.subText ? [{ text: header.subText }] : []),
    ],
    fields: [...lines, ...(status ? [{ caption, text: status }] : [])],
    buttons: statusButtons.buttons,
    childs: childLevel.map(shownPhase),
  };
}

export const shownPhases = (page: DetailPage, field?: Field): ListCard[] =>
  page.dealPhase(field).map(shownPhase);
