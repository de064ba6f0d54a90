/** What can go into the package that is being packed: goods of its bill, or packages that are packed already. */
import { loosePackages, type Package, type PackedLine, unpacked } from '../company/packages.ts';
import { callback } from '../framework/answers.ts';
import { type Column, listPage } from '../framework/list.ts';
import type { Page, PageRequest, Pages } from '../framework/page.ts';

const isOut = ({ path }: PageRequest) => path.includes('OutPackManage');
const bill = ({ query }: PageRequest) => Number(query.get('pid'));

/** Those that the station doesn't have yet. */
function free<Row extends { id: number }>(rows: Row[], { query }: PageRequest): Row[] {
  const taken = (query.get('ChooseIds') ?? '').split(',').map(Number);
  return rows.filter(({ id }) => !taken.includes(id));
}

const id: Column<{ id: number }> = { dbname: 'ID', value: ({ id }) => id };

const goods = listPage<PackedLine>({
  title: '待打包明细',
  rows: (request) => free(unpacked(request.company, isOut(request), bill(request)), request),
  search: ({ product: { title, code, barcode } }) => [title, code, barcode],
  columns: [
    id,
    { dbname: 'Title', caption: '产品名称', value: ({ product }) => product.title },
    { dbname: 'order1', value: ({ product }) => product.code },
    { dbname: 'Num1', caption: '待打包数量', value: ({ quantity }) => quantity, places: 2 },
    { dbname: 'unitname', caption: '单位', value: ({ product }) => product.unit },
  ],
  sort: ['Num1'],
});

const packages = listPage<Package>({
  title: '已有包装',
  rows: (request) => free(loosePackages(request.company, isOut(request), bill(request)), request),
  search: ({ code }) => [code],
  columns: [
    id,
    { dbname: 'Title', caption: '包装码', value: ({ code }) => code },
    { dbname: 'PackCode', value: ({ code }) => code },
    {
      dbname: 'Num1',
      caption: '产品数量',
      value: ({ lines }) => lines.reduce((sum, { quantity }) => sum + quantity, 0),
    },
  ],
});

const choose: Page = (request) => {
  // The station tells its lines before it opens the list; they come with the list's own request, too.
  if (request.command === 'SYSBillFieldCallBack') return callback(request, {});
  return (request.query.get('IsProductPack') === '1' ? goods : packages)(request);
};

export const pages: Pages = {
  'sysn/uview/stock/Pages/InPackManage/ChooseProduct.ashx': choose,
  'sysn/uview/stock/Pages/OutPackManage/ChooseProduct.ashx': choose,
};

export const english = {
  待打包数量: 'Quantity to pack',
};
