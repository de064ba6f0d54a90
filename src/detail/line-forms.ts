/** How the detail page draws the value of a field. */
import { isSet } from '@/document/values';
import { t } from '@/shell/language';
import type { Field } from '@/shell/page-document';
import type { DetailPage } from './detail-page';
import { isAddress, isDialled, isPhone } from './links';

export type LineForm =
  | 'state'
  | 'dial'
  | 'phone'
  | 'link'
  | 'address'
  | 'markup'
  | 'files'
  | 'attachments'
  | 'more'
  | 'logistics'
  | 'signature'
  | 'picture'
  | 'progress'
  | 'numbers'
  | 'text';

export interface ShownLine extends Field {
  /** Where a delivery has been. */
  nodegroups?: { nodes?: { remark?: string; data?: string }[] }[];
  /** The picture of a signature. */
  srcUrl?: string;
}

type Forms = [LineForm, (field: Field, page: DetailPage) => unknown][];

/** The first that applies counts. */
const forms: Forms = [
  ['state', ({ dbname }, page) => dbname === 'title' && page.baseGroupTitleStatus.isCombinationRow],
  ['phone', isPhone],
  ['link', ({ links, url, uitype }) => links?.length || (url && uitype !== 'billurllinkbox')],
  ['address', isAddress],
  ['markup', ({ type, uitype }) => type === 'webbox' || uitype === 'editorbox'],
  ['files', ({ uitype }) => uitype === 'uploadbox' || uitype === 'picturebox'],
  ['more', ({ dbname }) => dbname === 'setmore'],
  ['logistics', ({ uitype }) => uitype === 'logisticallist'],
  ['signature', ({ type }) => type === 'image'],
  ['picture', ({ dbname, value }) => dbname === 'productPhoto' && value],
  ['progress', ({ dbname = '' }) => ['Progress', 'kuinProgress'].includes(dbname)],
  ['numbers', ({ dbname, value }) => dbname === 'SeriNums' && String(value).includes(',')],
];

/** What the lines of a product have before the others. */
const productForms: Forms = [
  ['dial', ({ dbtype }) => isDialled(dbtype)],
  ['attachments', ({ uitype, dbname }) => uitype === 'uploadbox' && dbname === 'FileID'],
  ...forms,
];

export const lineForm = (field: Field, page: DetailPage, isProduct = false): LineForm =>
  (isProduct ? productForms : forms).find(([, applies]) => applies(field, page))?.[0] ?? 'text';

export const isShown = ({ type, uitype = '', nshow, visible }: Field) =>
  type !== 'hidden' && !['hiddenbox', 'nullspace'].includes(uitype) && (isSet(nshow) || isSet(visible));

/** The field shows as a link when it has an address. */
export const leadsOn = ({ links, url }: Field) => Boolean(links?.length ? links[0]!.url : url);

const notices = ['单据已被删除', '您无权进行查看'];

/** The server says why there is nothing to see: that stands alone. */
export const isNotice = (text: string) => notices.some((notice) => text.includes(t(notice)));

/** The first of several serial numbers. */
export function firstNumber({ value }: Field): string | undefined {
  const [first, ...others] = String(value ?? '').split(',');
  return others.length ? first : undefined;
}

/** How much of a bar is filled: no more than the whole. */
export const barWidth = (value: unknown) => (Number(String(value).replace('%', '')) >= 100 ? '100%' : value);
