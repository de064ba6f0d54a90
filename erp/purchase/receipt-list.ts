/** The goods that have been received. */
import type { Receipt, ReceivedLine } from '../company/receipts.ts';
import { form, places } from '../framework/answers.ts';
import { type DetailColumn, listToRead } from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import { addButton, listPage } from '../framework/list.ts';
import { type Page, type Pages, refuse } from '../framework/page.ts';
import type { Entry } from '../home/home.ts';

const receiptList = listPage<Receipt>({
  title: '收货管理',
  rows: ({ company }) => company.receipts,
  search: ({ title, code, supplier }) => [title, code, supplier.title],
  columns: [
    { dbname: 'title', caption: '收货主题', value: ({ title }) => title },
    { dbname: 'gysname', caption: '关联供应商', value: ({ supplier }) => supplier.title },
    { dbname: 'code', caption: '收货编号', value: ({ code }) => code },
    { dbname: 'date1', caption: '收货日期', value: ({ date }) => date },
    { dbname: 'cateid', caption: '收货人', value: ({ receiver }) => receiver.name },
    { dbname: 'sjstatusname', caption: '收货状态', value: () => '已收货' },
    { dbname: 'ord', value: ({ id }) => id },
  ],
  link: 'MobileGoodsContent.ashx?ord={@ord}',
  sort: ['date1', 'code'],
  tools: [addButton('MobileGoodsAdd.ashx')],
});

const column = (dbname: string, title: string, cell: DetailColumn<ReceivedLine>['cell']) => ({
  header: { dbname, title },
  cell,
  shown: true,
});

/** A receipt, to read. */
const receiptDetails: Page = (request) => {
  const receipt = request.named(request.company.receipts) ?? refuse('该收货单不存在');
  const { id, title, code, supplier, date, receiver, remark, lines } = receipt;
  return form(request, {
    title: '收货详情',
    uistate: 'details',
    value: id,
    groups: [
      field.group('base', '基本信息', [
        field.text('Title', '收货主题', title),
        field.text('code', '收货编号', code),
        field.text('gys', '关联供应商', supplier.title),
        field.text('date1', '收货日期', date),
        field.text('cateid', '收货人', receiver.name),
        field.text('intro', '备注', remark),
      ]),
      field.group('details', '收货明细', [
        listToRead(
          'shouhuolist',
          [
            column('title', '产品名称', ({ line }) => line.product.title),
            column('order1', '产品编号', ({ line }) => line.product.code),
            column(
              'num1',
              '数量',
              ({ quantity, line }) => `${quantity.toFixed(places.number)}${line.product.unit}`,
            ),
            column('StoreID', '收货仓库', ({ warehouse }) => warehouse?.title ?? ''),
          ],
          lines,
        ),
      ]),
    ],
  });
};

export const pages: Pages = {
  'SYSN/uview/buy/shouhuo/MobileGoodsList.ashx': receiptList,
  'SYSN/uview/buy/shouhuo/MobileGoodsContent.ashx': receiptDetails,
};

export const entries: Entry[] = [
  {
    title: '收货管理',
    ico: 'task',
    url: 'SYSN/uview/buy/shouhuo/MobileGoodsList.ashx',
    count: ({ receipts }) => receipts.length,
    unit: '单',
  },
];

export const english = {
  收货详情: 'Goods received',
  收货状态: 'Status',
};
