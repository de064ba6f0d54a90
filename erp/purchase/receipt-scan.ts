import type { PageDocument } from '../../src/shell/page-document.ts';
import { productByCode } from '../company/products.ts';
import type { ReceivedLine } from '../company/receipts.ts';
import { call, places, run } from '../framework/answers.ts';
import { formPage } from '../framework/form.ts';
import { type PageRequest, type Pages, refuse } from '../framework/page.ts';
import { type OpenReceipt, openReceipt, owedLines } from './receipt-lines.ts';

/**
 * Codes scanned into a receipt, from the form itself or over the camera. The line that was scanned last comes with the
 * next code, with what the user has made of its quantity.
 */
const scanReceipt = formPage({
  open: () => refuse('不支持该操作'),
  held(request) {
    const opened = openReceipt(request);
    const owed = owedLines(request);
    const last = owed.find(({ id }) => id === request.number('orderDetailId'));
    if (last) opened.receive(last, request.number('Num'));
    return { opened, owed };
  },
  scan,
  save: () => {},
  others: { SaveOkButtoninfo: choose },
});

interface Held {
  opened: OpenReceipt;
  owed: ReceivedLine[];
}

/** A line as the client knows it. */
const record = ({ id, order, line: { product }, quantity }: ReceivedLine) => ({
  orderDetailId: id,
  productPhoto: `/pictures/${product.shape}.svg`,
  Cgtitle: `${order.code} ${order.title}`,
  ptitle: product.title,
  Num: quantity,
  UnitName: product.unit,
});

function scan(request: PageRequest, { opened, owed }: Held): PageDocument {
  const product = productByCode(request.company, request.text('__currcodetext'));
  const fitting = owed.filter(({ line }) => line.product === product);
  const [line] = fitting;
  if (!line) return refuse(`没有待收货的采购明细：${product.title}`);
  if (fitting.length > 1) return run(request, call('window.AddScanfItem', fitting.map(record)));
  // Scanned again, it keeps what was said of it.
  if (!opened.lines.find(line.id)) opened.receive(line);
  return show(opened, line.id, request);
}

function choose(request: PageRequest, { opened, owed }: Held): PageDocument {
  const chosen = request.json<{ orderDetailId: number; Num: string }[]>('shItem') ?? [];
  for (const { orderDetailId, Num } of chosen) {
    const line = owed.find(({ id }) => id === orderDetailId) ?? refuse('该明细已收货');
    // The form may hold another quantity, which it hasn't told yet.
    opened.receive(line, Number(Num), true);
  }
  return show(opened, chosen.at(-1)?.orderDetailId ?? 0, request);
}

function show({ lines: { lines } }: OpenReceipt, id: number, request: PageRequest): PageDocument {
  const line = lines.find((one) => one.id === id);
  const total = lines.reduce((sum, { quantity }) => sum + quantity, 0).toFixed(places.number);
  return run(request, call('window.AddScanfItem', null, line ? record(line) : null, total, lines.length));
}

export const pages: Pages = { 'SYSN/uview/buy/shouhuo/MobileGoodsScan.ashx': scanReceipt };

export const english = {
  没有待收货的采购明细: 'Nothing of this is to come',
};
