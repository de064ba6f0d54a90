/** Packages that come in, and those that go out. */
import { type Package, type PackedLine, packingBills } from '../company/packages.ts';
import { form } from '../framework/answers.ts';
import { info, listToRead } from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import { addButton, type Column, listPage } from '../framework/list.ts';
import { type Page, type PageRequest, type Pages, refuse } from '../framework/page.ts';
import type { Entry } from '../home/home.ts';

/**
 * Shows the company's packages in two lists, one for each direction, and a single package in
 * detail. Both lists come from one builder and differ in the columns between the unit and the id.
 * No package stores whether it has left: that is read from its bill, which is looked up anew among
 * the bills to pack. What a package holds is either its own product lines or other packages that
 * name it as their parent, and the detail page shows whichever it finds.
 */
const billOf = ({ isOut, bill }: Package, { company }: PageRequest) =>
  packingBills(company, isOut).find(({ id }) => id === bill);

/**
 * A package that the station made out of other packages has no lines of its own, so it counts 0
 * and not the sum of what is inside.
 */
const quantityOf = ({ lines }: Package) => lines.reduce((sum, { quantity }) => sum + quantity, 0);

type PackageColumn = Column<Package>;
const code: PackageColumn = { dbname: 'PackCode', caption: '包装码', value: ({ code }) => code };
const unit: PackageColumn = { dbname: 'PackUnit', caption: '包装单位', value: ({ unit }) => unit };
const quantity: PackageColumn = { dbname: 'Num1', caption: '产品数量', value: quantityOf };
/**
 * Without a caption; the link of the list takes the id from here.
 */
const ord: PackageColumn = { dbname: 'ord', value: ({ id }) => id };

/** The client knows the columns by their places. */
const list = (title: string, isOut: boolean, columns: PackageColumn[]) =>
  listPage<Package>({
    title,
    // The station adds new packages at the end, so the reversed list starts with the newest. The
    // company's own array keeps its order.
    rows: ({ company }) => company.packages.filter((one) => one.isOut === isOut).toReversed(),
    search: ({ code }) => [code],
    columns: [code, unit, ...columns, ord],
    link: 'PackContent.ashx?ord={@ord}',
    tools: [addButton('PackWork_Mobile.ashx')],
  });

const inbound = list('入库包装', false, [
  {
    dbname: 'BillTitle',
    caption: '入库单',
    // The bill may no longer be among those to pack; the cell is then empty.
    value: (one, request) => billOf(one, request)?.code ?? '',
    button: '../../../../view/store/kuin/MobileKuin.ashx?ord={@bill}',
  },
  quantity,
  { dbname: 'bill', value: ({ bill }) => bill },
  {
    dbname: 'Status',
    caption: '状态',
    value: ({ parent }) => (parent ? '已绑定父级' : '未绑定父级'),
  },
]);

/** Packages leave with the goods of their bill. */
const outbound = list('出库包装', true, [
  { dbname: 'BillTitle', caption: '出库单', value: (one, request) => billOf(one, request)?.code ?? '' },
  {
    dbname: 'Status',
    caption: '状态',
    // A bill that can't be found any more means that the goods are gone, so the status needs no
    // field of its own.
    value: (one, request) => (billOf(one, request) ? '待出库' : '已出库'),
  },
  quantity,
  {
    dbname: 'buttons',
    caption: '操作',
    // The cell holds its buttons as JSON text. Once the bill is gone the text is empty, and there
    // is nothing left to press.
    value(one, request) {
      const url = `../../../../view/store/kuout/KuoutExec.ashx?ord=${one.bill}`;
      return billOf(one, request) ? JSON.stringify([{ text: '出库', url }]) : '';
    },
  },
]);

/** A package, to read. */
const details: Page = (request) => {
  // Packages of both directions are searched, so the captions below go by the package's own isOut
  // and not by the path of the request.
  const one = request.named(request.company.packages) ?? refuse('该包装不存在');
  // Children know their parent, but a parent has no list of them. The comparison is by identity:
  // parent has to be the very object in the company's packages, and a copy with the same id would
  // find nothing inside.
  const inside = request.company.packages.filter(({ parent }) => parent === one);
  return form(request, {
    title: '包装详情',
    uistate: 'details',
    value: one.id,
    groups: [
      field.group('base', '打包信息', [
        field.text('PackCode', '包装码', one.code),
        field.text('PackUnit', '包装单位', one.unit),
        field.text('BillTitle', one.isOut ? '出库单' : '入库单', billOf(one, request)?.code ?? ''),
        field.text('parent', '父级包装', one.parent?.code ?? ''),
      ]),
      field.group('lines', '包装明细', [
        inside.length
          ? listToRead<Package>('packages', [info('PackCode', '包装码', ({ code }) => code)], inside)
          : listToRead<PackedLine>(
              'goods',
              [
                info('title', '产品名称', ({ product }) => product.title),
                info('order1', '产品编号', ({ product }) => product.code),
                info('num1', '数量', ({ quantity, product }) => `${quantity.toFixed(2)}${product.unit}`),
                info('xlh', '序列号', ({ serials }) => serials),
              ],
              one.lines,
            ),
      ]),
    ],
  });
};

const folder = (way: string) => `sysn/uview/stock/Pages/${way}PackManage/`;

/**
 * Both folders serve the same detail page, because the link of the lists is relative and stays in
 * the folder of its list.
 */
export const pages: Pages = {
  [`${folder('In')}PackList.ashx`]: inbound,
  [`${folder('Out')}PackList.ashx`]: outbound,
  [`${folder('In')}PackContent.ashx`]: details,
  [`${folder('Out')}PackContent.ashx`]: details,
};

export const entries: Entry[] = [
  {
    title: '入库包装',
    ico: 'packing',
    url: 'sysn/uview/stock/Pages/InPackManage/PackList.ashx',
    // Packages inside other packages are counted too, just as the list shows them.
    count: ({ packages }) => packages.filter(({ isOut }) => !isOut).length,
    unit: '件',
  },
  {
    title: '出库包装',
    ico: 'product',
    url: 'sysn/uview/stock/Pages/OutPackManage/PackList.ashx',
    count: ({ packages }) => packages.filter(({ isOut }) => isOut).length,
    unit: '件',
  },
];

export const english = {
  已出库: 'Left the warehouse',
  包装详情: 'Package details',
  父级包装: 'Inside',
  已绑定父级: 'In another package',
  未绑定父级: 'Not in another package',
};
