/** The cards of lists whose private script doesn't say how they look: items find their places by what they hold. */
import type { CardRule, Placing, Step } from '@/cards/card-rules';
import {
  button,
  company,
  filledLine,
  line,
  linkButton,
  photo,
  picture,
  status,
  title,
} from '@/cards/card-steps';
import { tableInCard, textOf } from '@/cards/row-cards';
import { evaluate, rules, unknownName } from '@/document/expressions';
import { fixedDecimals } from '@/document/numbers';
import { fillTemplate } from '@/document/templates';
import { isEmpty } from '@/document/values';
import { parseJson } from '@/shell/json';
import { t } from '@/shell/language';

/** A number with the places of its column, if it counts them, and in front of it the text of another one. */
export const formatted =
  (counts: (places: unknown) => boolean = (places) => !isEmpty(places)): Step =>
  ({ item, value, column = {}, cell }) => {
    const places = parseJson<{ numbit?: number | string }>(column.typejson)?.numbit;
    const text = textOf(value);
    const isNumber = text && !Number.isNaN(Number(text));
    if (counts(places)) item.isNumber = true;
    const front = column.fronttext ? textOf(cell(column.fronttext.replace('@', ''))) : '';
    item.text = front + (isNumber && counts(places) ? fixedDecimals(Number(text), Number(places)) : text);
  };

/** A column's attributes may hide it in some rows. The last one that can be evaluated counts. */
function isHidden({ column, cell }: Placing): boolean {
  const quoted = (name: string) => {
    const value = cell(name);
    return value === undefined ? unknownName(name) : textOf(value);
  };
  const attributes = column?.dynattributes ?? [];
  return attributes.reduce<unknown>((display, { v }) => evaluate(v, quoted, display, rules), '') === 'none';
}

/** `counts` says which decimal places of a column count. */
export const listViewRules = (counts?: (places: unknown) => boolean): CardRule[] => [
  [{}, formatted(counts)],
  [{ caption: '产品图片' }, photo],
  [{ column: 'SubSysCompanyName' }, company],
  [{ when: ({ column }) => column?.title === t('审批') && column.mobileui?.linkurl }, linkButton],
  [{ caption: ['Subject', '主题', '申请人', '销售人员', '负责人'] }, title],
  [{ caption: '状态' }, status],
  [{}, isHidden, line],
];

const nestedTable: Step = ({ card, item }) => {
  const field = parseJson<Parameters<typeof tableInCard>[0]>(item.text);
  if (field) card.table = { ...item, data: tableInCard(field) };
  else if (item.text) console.log(`解析列表里的listview报错,要解析的值:${item.text}`);
  return true;
};

const tableRules: CardRule[] = [
  [{ column: 'cklist', when: ({ item }) => item.type === 'listview' }, nestedTable],
  [{ caption: '产品图片' }, picture],
  [{ when: ({ field }) => field?.text === 'SubSysCompanyName' }, company],
  [{ when: ({ item }) => item.url && item.text && !item.caption }, button],
  [{ when: ({ item, card }) => !item.caption && item.text && card.headers.length < 2 }, title],
  [{ caption: '状态' }, status],
  [{}, filledLine],
];

/** In tables of the older interface, numbers are written plainly, and an empty one is a 0. */
const plainNumbers: Step = ({ card, item, field, cell }) => {
  const { cols } = card.sourceData;
  const isNumber = (name: string) => cols.some(({ id, dbtype }) => id === name && dbtype === 'number');
  item.text = fillTemplate(field?.text ?? '', (name) => {
    const value = cell(name) ?? '';
    return isNumber(name) && !Number.isNaN(Number(value)) ? Number(value) : value;
  });
};

export const plainTables: CardRule[] = [[{}, plainNumbers], ...tableRules];

/** The rules for both forms in which servers send rows. */
export interface ReportRules {
  listview: readonly CardRule[];
  source: readonly CardRule[];
}

export const reportRules: ReportRules = { listview: listViewRules(), source: tableRules };
