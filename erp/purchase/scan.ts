import { createLine, lineTotal, type OrderLine } from '../company/orders.ts';
import { round } from '../company/prices.ts';
import { productByCode } from '../company/products.ts';
import { callWith, type Form, run } from '../framework/answers.ts';
import { type DetailColumn, detailList, OpenLines, readList } from '../framework/details.ts';
import { group, hidden } from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { type PageRequest, type Pages, refuse } from '../framework/page.ts';
import { checkEditable, heldOrder, type OpenOrder, withQuantity } from './open-order.ts';

/** The list that the scan overlay keeps of what was scanned. */
const columns: DetailColumn<OrderLine>[] = [
  { header: { dbname: 'id', cansave: 1 }, cell: ({ id }) => id },
  {
    header: { dbname: 'productPhoto', title: '产品图片' },
    cell: ({ product }) => `/pictures/${product.shape}.svg`,
    shown: true,
  },
  { header: { dbname: 'title', title: '产品名称' }, cell: ({ product }) => product.title, shown: true },
  { header: { dbname: 'num1', title: '数量', cansave: 1 }, cell: ({ quantity }) => quantity, shown: true },
  { header: { dbname: 'unitname', title: '单位' }, cell: ({ product }) => product.unit, shown: true },
];

/** The order that is scanned into, and the lines that were scanned; with what the user made of their quantities. */
function scannedOrder(request: PageRequest) {
  const opened = heldOrder(request);
  checkEditable(opened.order);
  const scanned = readList(request.text('scanlist')).map(({ id }) => Number(id));
  takeQuantities(opened, request);
  return { opened, scanned };
}

/** Codes scanned into an order: the overlay's page, each code, and the quantities when the user has finished. */
const scanPage = formPage({
  open: (request) => overlay(scannedOrder(request).opened.lines.sign),
  held: scannedOrder,
  scan,
  save: () => {},
});

const overlay = (sign: string): Form => ({
  title: '扫描产品',
  tools: [],
  groups: [
    group('base', '扫描明细', [
      hidden('formsign', sign),
      detailList('scanlist', '扫描明细', columns, new OpenLines<OrderLine>(sign, [])),
    ]),
  ],
  script: `var ScanfItem=${JSON.stringify({ num1: '0.00', money1: '0.00', listcount: 0 })}`,
});

/** What the user made of the quantities over the camera; none of a product takes its line away. */
function takeQuantities({ lines }: OpenOrder, request: PageRequest): void {
  for (const { id, num1 } of readList(request.text('scanlist'))) {
    const line = lines.find(Number(id));
    const quantity = Number(num1);
    if (!line || line.quantity === quantity) continue;
    if (!(quantity >= 0)) refuse(`数量不正确：${line.product.title}`);
    if (quantity) lines.put(withQuantity(line, quantity));
    else lines.remove(line.id);
  }
}

function scan(request: PageRequest, { opened: { lines }, scanned }: ReturnType<typeof scannedOrder>) {
  const { company } = request;
  const product = productByCode(company, request.text('__currcodetext'));
  const known = lines.lines.find((line) => line.product === product);
  const line = known ? withQuantity(known, known.quantity + 1) : createLine(company.nextId(), product, 1);
  lines.put(line);

  const all = lines.lines.filter(({ id }) => id === line.id || scanned.includes(id));
  const sum = (value: (line: OrderLine) => number) =>
    round(all.reduce((sum, one) => sum + value(one), 0)).toFixed(2);
  return run(
    request,
    callWith(
      'window.AddScanfItem',
      { num1: sum(({ quantity }) => quantity), money1: sum(lineTotal), listcount: all.length },
      {
        id: line.id,
        productPhoto: `/pictures/${product.shape}.svg`,
        title: product.title,
        num1: String(line.quantity),
        unitname: product.unit,
      },
    ),
  );
}

export const pages: Pages = {
  'sysn/view/store/caigou/CaiGouBillScan.ashx': scanPage,
  'SYSN/uview/buy/preorder/MobilePreOrderScan.ashx': scanPage,
};
