/** What was sold to customers, to choose from, and forms whose lines are picked on pages of their own. */
import type { ColumnHeader, Group } from '../../src/shell/page-document.ts';
import type { Company } from '../company/company.ts';
import type { Product } from '../company/products.ts';
import { answer, form, message } from '../framework/answers.ts';
import { type DetailColumn, detailList, OpenLines, quantityColumn, readList } from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import { readonly } from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { pageOf } from '../framework/list.ts';
import { type Page, type PageRequest, type Pages, refuse } from '../framework/page.ts';
import { records } from '../framework/records.ts';
import { isInCategory } from '../stocktaking/categories.ts';

export interface Line {
  id: number;
  product: Product;
  /** What the goods were sold with. */
  contract: string;
  quantity: number;
}

type Column = DetailColumn<Line>;

const shown = (header: ColumnHeader, cell: Column['cell']): Column => ({
  header: { uitype: 'textbox', visible: true, nshow: true, ...readonly, ...header },
  cell,
  shown: true,
});

/** The columns of both forms, and of the list of parts: its rows go into the form as they are. */
export const columns: Column[] = [
  { header: { dbname: 'id', cansave: 1 }, cell: ({ id }) => id },
  shown({ dbname: 'title', title: '产品名称' }, ({ product }) => product.title),
  shown({ dbname: 'order1', title: '产品编号' }, ({ product }) => product.code),
  shown(
    {
      dbname: 'contract',
      title: '合同编号',
      formathtml: "script:app.CLinkHtml('@contract','../../service/Contract.ashx?code=@contract',1,1)",
    },
    ({ contract }) => contract,
  ),
  { header: { dbname: 'unit' }, cell: ({ product }) => product.unit },
  { header: { dbname: 'unitname' }, cell: ({ product }) => product.unit },
  shown(quantityColumn, ({ quantity }) => quantity),
];

/** A contract holds a few products; a machine is made of others. The customer or machine says which. */
export const linesOf = ({ products }: Company, owner: number): Line[] =>
  Array.from({ length: 4 }, (_, place) => {
    const id = owner * 4 + place;
    return {
      id,
      product: products[(id * 7) % products.length]!,
      contract: `HT${String(owner).padStart(4, '0')}-${1 + (place >> 1)}`,
      quantity: 5 + place * 3,
    };
  });

const ownerOf = (id: number) => Math.floor(id / 4);

export const lineOf = (company: Company, id: number): Line =>
  linesOf(company, ownerOf(id)).find((line) => line.id === id) ?? refuse('该明细已不存在');

/** How many sold pieces have come back, by their lines. */
const broughtBack = records(() => new Map<number, number>());

/** What a customer can still send back. */
const returnable = (company: Company, customer: number): Line[] =>
  linesOf(company, customer)
    .map((line) => ({ ...line, quantity: line.quantity - (broughtBack(company).get(line.id) ?? 0) }))
    .filter(({ quantity }) => quantity > 0);

/** No more can come back than is left of what was sold. */
export function checkReturn(company: Company, { id, product, quantity }: Line, customer = ownerOf(id)): void {
  if (!(quantity > 0)) refuse(`数量必须大于0：${product.title}`);
  const sold =
    returnable(company, customer).find((line) => line.id === id) ??
    refuse(`该客户没有可退的：${product.title}`);
  if (quantity > sold.quantity) refuse(`超过可退数量：${product.title}`);
}

export function takeBack(company: Company, lines: Line[]): void {
  const back = broughtBack(company);
  for (const { id, quantity } of lines) back.set(id, (back.get(id) ?? 0) + quantity);
}

/** The lines as the form posts them, and what was picked for it. */
function linesIn(request: PageRequest, list: string): Line[] {
  const posted = readList(request.text(list)).filter(({ id }) => id);
  const lines = posted.map(({ id, num1 }) => ({
    ...lineOf(request.company, Number(id)),
    quantity: Number(num1),
  }));
  const added = request.number('addData');
  const isNew = added && !lines.some(({ id }) => id === added);
  return isNew ? [...lines, { ...lineOf(request.company, added), quantity: 1 }] : lines;
}

export interface Kind {
  title: string;
  /** The group and the field with the lines. */
  lines: string;
  list: string;
  /** Which buttons for adding there are. */
  buttons: string;
  head(company: Company): Group;
  columns?: Column[];
  /** What becomes of the lines. */
  save(request: PageRequest, lines: Line[]): void;
}

const details = ({ lines, list, buttons, columns: own = columns }: Kind, rows: Line[]): Group =>
  field.group('details', lines, [
    field.addingButtons(buttons),
    detailList(list, lines, own, new OpenLines('', rows)),
  ]);

export const pickingForm = (kind: Kind) =>
  formPage({
    open: ({ company }) => ({ title: kind.title, groups: [kind.head(company), details(kind, [])] }),
    held: (request) => linesIn(request, kind.list),
    changed: (_, lines) => ({ newbill: { groups: [details(kind, lines)] } }),
    openLine: () => refuse('数量可在明细上直接修改'),
    save(request, lines) {
      if (!lines.length) refuse('请添加明细');
      if (lines.some(({ quantity }) => !(quantity > 0))) refuse('数量必须大于0');
      kind.save(request, lines);
      return '保存成功';
    },
  });

const ownerIn = ({ query }: PageRequest, name: string) => Number(query.get(name));

/** What a customer has bought and can send back, as the older server pages list it: each row has a button that adds it. */
export const contractLines: Page = (request) => {
  if (!request.command) {
    const title = '合同明细';
    return answer(request, { model: 'report', action: 'init', report: { id: '', title, caption: title } });
  }
  const lines = returnable(request.company, ownerIn(request, 'company')).filter(({ product }) =>
    isInCategory(request, product),
  );
  const table = {
    cols: ['id', 'cpname', 'order1', 'contract', 'num1', 'opens'].map((id) => ({ id })),
    rows: lines.map(({ id, product, contract, quantity }) => [
      id,
      product.title,
      product.code,
      contract,
      `${quantity}${product.unit}`,
      '_url',
    ]),
    layout: {
      fields: [
        { text: '{@cpname}' },
        { caption: '产品编号', text: '{@order1}' },
        { caption: '合同编号', text: '{@contract}' },
        { caption: '数量', text: '{@num1}' },
        { text: '加入退货', uitype: 'add', url: 'AddToReturn.ashx?line={@id}', action: '{@opens}' },
      ],
    },
    page: pageOf(lines.length),
  };
  return answer(request, { source: { table } });
};

const products = 'sysa/mobilephone/salesManage/product/';

export const pages: Pages = {
  'sysn/view/service/Contract.ashx': (request) =>
    form(request, {
      title: '合同查看',
      groups: [
        field.group('base', '基本信息', [
          field.text('code', '合同编号', request.query.get('code') ?? '', readonly),
        ]),
      ],
    }),
  [`${products}AddToReturn.ashx`]: (request) =>
    message(request, '加入退货成功', { data: lineOf(request.company, ownerIn(request, 'line')).id }),
};

export const english = {
  加入退货: 'Add to the return',
  超过可退数量: 'No more can come back than was sold',
  该客户没有可退的: 'This customer has none to send back',
  加入退货成功: 'Added to the return successfully',
  合同明细: 'Lines of contracts',
  合同查看: 'Contract',
  数量可在明细上直接修改: 'Change the quantity on the line itself',
};
