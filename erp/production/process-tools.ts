/** The tools that are needed for a process, and how many of each: its report says so on a page of its own. */
import type { Group } from '../../src/shell/page-document.ts';
import type { Company } from '../company/company.ts';
import type { Process } from '../company/work-orders.ts';
import type { Product } from '../company/products.ts';
import { unitsOf } from '../company/units.ts';
import { call, places, run, saveButton } from '../framework/answers.ts';
import {
  carried,
  type DetailColumn,
  detailList,
  info,
  input,
  listToRead,
  numeric,
  OpenLines,
  readList,
} from '../framework/details.ts';
import { formPage } from '../framework/form.ts';
import * as field from '../framework/fields.ts';
import { type Pages, refuse } from '../framework/page.ts';

interface Tool {
  product: Product;
  needed: number;
  unit: number;
}

const path = 'sysn/view/produce/Pages/ProcedureProgres/ProcessReportToolsAppoint.ashx';

/**
 * The button that assigns tools; the client adds those that are assigned already. They are on a list to choose from, or
 * on a form of their own.
 */
export const toolsButton = (process: string | number, page: 'list' | 'form' = 'list') => {
  const type = page === 'list' ? 2 : 1;
  const callback = `../../../../${path}?FromType=${type}&process=${process}&ToolsJsonResult=`;
  return { autocomplete: { keyevent: { callback }, barevent: { callback } } };
};

/** What a report has of it. */
export const toolFields = ({ id }: Process, page?: 'list' | 'form'): Group['fields'] => {
  return [
    field.hidden('IsHasUseTools', 1),
    field.hidden('ToolsJsonResult', ''),
    field.field('htmlfield', 'ToolsHtml', '用具', '', {
      children: [
        field.link('BtnAppointTools', '指定用具', undefined, '', toolsButton(id, page) as object),
        field.text('ToolsStatus', '用具状态', '未指定', field.readonly),
      ],
    }),
  ];
};

/** Each name is a unit, whatever product is counted in it. */
const unitNames = ({ products }: Company) => [
  ...new Set(products.flatMap((product) => unitsOf(product).map(({ title }) => title))),
];

/** What was assigned before, as the client encodes it in the address; else what such a process usually needs. */
function toolsOf(company: Company, process: number, assigned: string): Tool[] {
  const tools = company.products.filter(({ category }) => category === '工具');
  const names = unitNames(company);
  if (!assigned) {
    return [process, process + 1].map((place) => {
      const product = tools[place % tools.length]!;
      return { product, needed: 1, unit: names.indexOf(product.unit) + 1 };
    });
  }
  const rows = JSON.parse(unescape(atob(assigned))) as Record<string, string>[];
  return rows.flatMap(({ ProductID, NeedNum, Unit }) => {
    const product = company.products.find(({ id }) => id === Number(ProductID));
    return product ? { product, needed: Number(NeedNum), unit: Number(Unit) } : [];
  });
}

const columnsFor = (company: Company): DetailColumn<Tool>[] => [
  carried('ProductID', ({ product }) => product.id),
  { header: { dbname: 'ProTitle', title: '用具名称' }, cell: ({ product }) => product.title, shown: true },
  { header: { dbname: 'ProOrder', title: '用具编号' }, cell: ({ product }) => product.code, shown: true },
  { header: { dbname: 'ProType', title: '用具型号' }, cell: ({ product }) => product.model, shown: true },
  {
    header: {
      dbname: 'NeedNum',
      title: '定额数量',
      ...numeric,
      index: 4,
      min: 0,
      cansave: 1,
      dynattributes: [{ n: 'max', v: '@TotalNum' }],
    },
    cell: ({ needed }) => needed.toFixed(places.number),
    shown: true,
  },
  {
    header: {
      dbname: 'Unit',
      title: '单位',
      cansave: 1,
      source: { options: field.choices(unitNames(company)) },
    },
    cell: ({ unit }) => unit,
    shown: true,
  },
  carried('TotalNum', ({ product }) => company.stock.of(product)),
  carried('UsedNum', () => 0),
];

/** The form has a field for each cell. */
const formColumns = (company: Company): DetailColumn<Tool & { id: number }>[] => [
  carried('ProductID', ({ product }) => product.id),
  info('ProTitle', '用具名称', ({ product }) => product.title),
  info('ProOrder', '用具编号', ({ product }) => product.code),
  input('NeedNum', '定额数量', ({ needed }) => needed.toFixed(places.number), { ...numeric, notnull: 1 }),
  input('Unit', '单位', ({ unit }) => unit, {
    uitype: 'selectbox',
    source: { options: field.choices(unitNames(company)) },
  }),
  carried('TotalNum', ({ product }) => company.stock.of(product)),
  carried('UsedNum', () => 0),
];

const products = 'sysa/mobilephone/salesManage/product/billlist.asp?for=ProcessReportToolsAppoint';

const assignment = formPage({
  open({ company, query }) {
    const tools = toolsOf(company, Number(query.get('process')), query.get('ToolsJsonResult') ?? '');
    if (query.get('FromType') !== '2') {
      const lines = new OpenLines(
        '',
        tools.map((tool) => ({ ...tool, id: tool.product.id })),
      );
      const list = detailList('tools', '用具', formColumns(company), lines);
      return { title: '指定用具', cmdbuttons: [], groups: [field.group('tools', '用具', [list])] };
    }
    return {
      title: '指定用具',
      cmdbuttons: [
        { dbname: 'add', title: '添加用具', cmdkey: '_url', url: `../../../../../${products}` },
        saveButton('确认'),
      ],
      groups: [field.group('tools', '用具', [listToRead('tools', columnsFor(company), tools)])],
    };
  },
  save(request) {
    for (const { ProductID, NeedNum } of readList(request.text('tools'))) {
      const product = request.company.products.find(({ id }) => id === Number(ProductID));
      if (!(Number(NeedNum) > 0)) refuse(`请填写定额数量：${product?.title}`);
    }
    return run(request, call('ui.close'));
  },
});

export const pages: Pages = { [path]: assignment };

export const english = {
  用具: 'Tools',
  添加用具: 'Add a tool',
  用具状态: 'State of the tools',
  用具名称: 'Tool name',
  用具编号: 'Tool number',
  用具型号: 'Tool model',
  请填写定额数量: 'Please enter how many are needed',
};
