/** Where the list page puts the items of its cards. */
import { evaluate, unknownName } from '@/document/expressions';
import { changePath, storedHostUrl } from '@/shell/addresses';
import { parseJson } from '@/shell/json';
import { t } from '@/shell/language';
import type { ColumnHeader } from '@/shell/page-document';
import type { CardItem } from './card';
import { type CellOf, fillAddress, type Placement, type Placing, tableInCard, textOf } from './row-cards';
import { statusTags } from './status-tags';

type ItemList = 'avatar' | 'headers' | 'fields' | 'buttons';

const into =
  (list: ItemList) =>
  ({ card, item }: Placing): void =>
    void card[list].push(item);

const named =
  (...words: string[]) =>
  ({ item: { caption = '' } }: Placing): boolean =>
    words.some((word) => caption.includes(t(word)));

const text = ({ text = '' }: CardItem) => String(text);

const asStatus = ({ card, item }: Placing) => void (card.status = statusTags(text(item)));
const asCompany = ({ card, item }: Placing) => void (card.company = item);

function asField({ card, item }: Placing): void {
  if (text(item).includes('</')) item.type = 'html';
  card.fields.push(item);
}

/** A column's attributes may hide it in some rows. The last one that can be evaluated counts. */
function isHidden({ dynattributes = [] }: ColumnHeader, cell: CellOf): boolean {
  const quoted = (name: string) => {
    const value = cell(name);
    return value === undefined ? unknownName(name) : textOf(value);
  };
  return dynattributes.reduce<unknown>((display, { v }) => evaluate(v, quoted, display), '') === 'none';
}

const approvalLink = ({ column }: Placing) => column?.title === t('审批') && column.mobileui?.linkurl;

export const listViewPlacement: Placement = [
  [named('产品图片'), into('avatar')],
  [({ column }) => column?.dbname === 'SubSysCompanyName', asCompany],
  [
    approvalLink,
    ({ card, item, column, cell }) => {
      if (!item.text) return;
      item.url = fillAddress(column!.mobileui!.linkurl!, cell);
      card.buttons.push(item);
    },
  ],
  [named('Subject', '主题', '申请人', '销售人员', '负责人'), into('headers')],
  [named('状态'), asStatus],
  [({ column, cell }) => !isHidden(column!, cell), asField],
];

const NO_PICTURE = '../assets/img/product-noimg.png';

/** The address of a picture of the server. */
export function pictureAddress(path?: string | null): string {
  if (!path) return NO_PICTURE;
  return changePath(`${storedHostUrl()}/${path}`, (address) =>
    address.replace(/\/sysa\/{1,2}sysa/i, '/sysa').replace(/\/sysa\/{1,2}sysn/i, '/sysn'),
  );
}

function asTable({ card, item }: Placing): void {
  const field = parseJson<Parameters<typeof tableInCard>[0]>(item.text);
  if (field) card.table = { ...item, data: tableInCard(field) };
}

export const tablePlacement: Placement = [
  [({ item }) => item.type === 'listview' && item.dbname === '{@cklist}', asTable],
  [
    named('产品图片'),
    ({ card, item }) => void card.avatar.push({ ...item, text: pictureAddress(text(item)) }),
  ],
  [({ item }) => item.dbname === 'SubSysCompanyName', asCompany],
  [({ item }) => item.url && item.text && !item.caption, into('buttons')],
  [({ item, card }) => !item.caption && item.text && card.headers.length < 2, into('headers')],
  [named('状态'), asStatus],
  [({ item }) => (item.type === 'link' ? item.caption && item.text : item.caption || item.text), asField],
];
