import type { PageDocument } from '../../src/shell/page-document.ts';
import { openLines, type ReceivedLine } from '../company/receipts.ts';
import {
  carried,
  type DetailColumn,
  encoded,
  formSign,
  info,
  input,
  OpenLines,
  quantityColumn,
  readList,
} from '../framework/details.ts';
import { type PageRequest, refuse } from '../framework/page.ts';

/** The lines of a receipt, under the names that the client's scans know. */
export const columns: DetailColumn<ReceivedLine>[] = [
  carried('id', ({ id }) => id),
  carried('orderDetailId', ({ id }) => id),
  info('productPhoto', '产品图片', ({ line }) => `/pictures/${line.product.shape}.svg`),
  info('title', '产品名称', ({ line }) => line.product.title),
  info('order1', '产品编号', ({ line }) => line.product.code),
  info('Cgtitle', '采购单', ({ order }) => order.code),
  info('open', '待收数量', ({ line }) => line.quantity - line.arrived),
  { header: { dbname: 'unit' }, cell: ({ line }) => line.product.unit },
  { header: { dbname: 'unitname' }, cell: ({ line }) => line.product.unit },
  input('num1', '数量', ({ quantity }) => quantity, quantityColumn),
  input('StoreID', '收货仓库', ({ warehouse }) => encoded(warehouse), {
    uitype: 'linkbox',
    url: '../../../../sysn/view/store/warehouse/WarehouseTree.ashx',
  }),
];

/** A receipt that someone has open. */
export class OpenReceipt {
  constructor(readonly lines: OpenLines<ReceivedLine>) {}

  /** Puts the lines in as the form holds them. */
  take(request: PageRequest): void {
    if (!request.has('shouhuolist')) return;
    const { warehouses } = request.company;
    const lines = readList(request.text('shouhuolist')).flatMap((cells) => {
      const known = this.lines.find(Number(cells.id));
      const warehouse = warehouses.find(({ id }) => id === Number(cells.StoreID));
      return known ? { ...known, quantity: Number(cells.num1), warehouse } : [];
    });
    this.lines.take(lines, request);
  }

  /** Receives a line, or as much of it as somebody says. */
  receive(line: ReceivedLine, quantity = line.quantity, isChosen = false): void {
    if (!(quantity > 0)) refuse(`数量不正确：${line.line.product.title}`);
    const known = this.lines.find(line.id);
    if (isChosen || known?.quantity !== quantity) this.lines.put({ ...(known ?? line), quantity });
  }
}

/** Lines that are chosen over the camera come without a sign: they belong to what was scanned into last. */
export function openReceipt(request: PageRequest): OpenReceipt {
  const { forms } = request.session;
  const sign = formSign(request);
  const last = () => [...forms.values()].findLast((one) => one instanceof OpenReceipt);
  const opened = sign ? forms.get(sign) : last();
  if (!(opened instanceof OpenReceipt)) return refuse('页面已过期，请关闭后重新打开');
  forms.delete(opened.lines.sign);
  forms.set(opened.lines.sign, opened);
  return opened;
}

/** What the supplier of a request still owes. */
export function owedLines(request: PageRequest): ReceivedLine[] {
  const { orders, suppliers } = request.company;
  return openLines(orders, request.named(suppliers, 'GYS') ?? refuse('请选择关联供应商'));
}

/** A list of the form that an open receipt belongs to. */
export function ofReceipt(document: PageDocument, { lines }: OpenReceipt): PageDocument {
  const list = document.body.report?.listview;
  if (list) list.extinfos = { form: lines.sign };
  return document;
}
