/** What was requisitioned, returned and booked as waste: the lists, and a bill to read. */
import { fromRoot } from '../framework/answers.ts';
import { carried, info, listToRead, numeric } from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { addButton, listPage } from '../framework/list.ts';
import { type Page, type PageRequest, type Pages, refuse } from '../framework/page.ts';
import type { Entry } from '../home/home.ts';
import { type BillKind, type MaterialBill, materialRecords } from './materials.ts';

type BillLine = MaterialBill['lines'][number];

const columns = [
  info<BillLine>('productPhoto', '产品图片', ({ material }) => `/pictures/${material.shape}.svg`),
  info<BillLine>('title', '产品名称', ({ material }) => material.title),
  info<BillLine>('order1', '产品编号', ({ material }) => material.code),
  info<BillLine>('order', '派工单', ({ order }) => order.code),
  carried<BillLine>('unit', ({ material }) => material.unit),
  info<BillLine>('num1', '数量', ({ quantity }) => quantity, { ...numeric, unit: '@unit' }),
];

const kindOf = ({ query }: PageRequest) => (query.get('kind') as BillKind | null) ?? 'requisition';

const billPage = formPage({
  open(request) {
    const bill =
      request.named(materialRecords(request.company).bills[kindOf(request)]) ?? refuse('该单据不存在');
    const { title, code, date, state, lines } = bill;
    return {
      title: '物料单据详情',
      uistate: 'details',
      groups: [
        field.group('base', '基本信息', [
          field.text('title', '主题', title),
          field.text('code', '单据编号', code),
          field.text('date1', '日期', date),
          field.text('state', '状态', state),
        ]),
        field.group('lines', '物料明细', [listToRead('lines', columns, lines)]),
      ],
    };
  },
});

const billList = (title: string, kind: BillKind, form: string): Page =>
  listPage<MaterialBill>({
    title,
    rows: ({ company }) => materialRecords(company).bills[kind],
    search: ({ title, code }) => [title, code],
    columns: [
      { dbname: 'title', caption: '主题', value: ({ title }) => title },
      { dbname: 'code', caption: '单据编号', value: ({ code }) => code },
      { dbname: 'state', caption: '状态', value: ({ state }) => state },
      { dbname: 'date1', caption: '日期', value: ({ date }) => date },
      {
        dbname: 'num1',
        caption: '数量',
        value: ({ lines }) => lines.reduce((sum, { quantity }) => sum + quantity, 0),
      },
      { dbname: 'ord', value: ({ id }) => id },
    ],
    link: fromRoot(`${bill}?kind=${kind}&ord={@ord}`),
    tools: [addButton(form)],
  });

const bill = 'sysn/view/produceV2/Material/MaterialBill.ashx';
const requisitions = 'sysn/view/produceV2/Material/MobileOrdersList.ashx';
const folder = 'sysn/uview/produce/Pages/Material/';

export const pages: Pages = {
  [bill]: billPage,
  [requisitions]: billList('生产领料', 'requisition', 'MobileOrdersAdd.ashx'),
  [`${folder}MobileReturnMaterialList.ashx`]: billList('生产退料', 'return', 'MobileReturnMaterialAdd.ashx'),
  [`${folder}MobileWasteList.ashx`]: billList('生产废料', 'waste', 'MobileWasteAdd.ashx'),
};

export const entries: Entry[] = [
  {
    title: '生产领料',
    ico: 'shipping',
    url: requisitions,
    count: (company) => materialRecords(company).bills.requisition.length,
    unit: '单',
  },
  { title: '生产退料', ico: 'receiving', url: `${folder}MobileReturnMaterialList.ashx` },
  { title: '生产废料', ico: 'warning', url: `${folder}MobileWasteList.ashx` },
];

export const english = {
  生产领料: 'Requisitions of material',
  生产退料: 'Returned material',
  生产废料: 'Wasted material',
  单据编号: 'Number',
  物料单据详情: 'Material',
  物料明细: 'Material lines',
};
