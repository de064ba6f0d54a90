/** Products scanned into a quotation or an offer that someone has open. */
import { round } from '../company/prices.ts';
import { productByCode } from '../company/products.ts';
import { callWith, places, run } from '../framework/answers.ts';
import { carried, type DetailColumn, detailList, info, OpenLines, quantityColumn, readList } from '../framework/details.ts'; // prettier-ignore
import { group, hidden } from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { type PageRequest, type Pages, refuse } from '../framework/page.ts';
import { addPieces, type ContractLine, finalPrice, priced, sumOf } from './contract-lines.ts';
import { type Lines, linesOf } from './quotation-form.ts';

/**
 * Lets a user scan product codes into a quotation form that is already open. The page works on
 * that form's own lines, found through its sign, and keeps no copy of its own. Each request first
 * applies the quantities edited over the camera; a scan then adds one piece and sends the row and
 * the new totals to the client.
 */
const columns: DetailColumn<ContractLine>[] = [
  carried('id', ({ id }) => id),
  info('title', '产品名称', ({ product }) => product.title),
  info('num1', '数量', ({ quantity }) => quantity, quantityColumn),
];

/**
 * The lines of the form, which terminals scan from, with what the user made of the quantities over the camera. None of a
 * product takes its line away.
 */
function openedBy(request: PageRequest): Lines {
  const opened = linesOf(request);
  for (const { id, num1 } of readList(request.text('scanlist'))) {
    const line = opened.find(Number(id));
    const quantity = Number(num1);
    // Rows whose line has since been removed are passed over, so an old list on the screen can't
    // bring a line back.
    if (!line || line.quantity === quantity) continue;
    // Text that is not a number gets this far, because NaN differs from every quantity, and is
    // refused here.
    if (!(quantity >= 0)) refuse(`数量不正确：${line.product.title}`);
    if (quantity) opened.put(priced(line, quantity));
    else opened.remove(line.id);
  }
  return opened;
}

/**
 * listcount is the number of lines and num1 the sum of their quantities: lines of 2 and 3 give 2
 * and 5.
 */
const totals = ({ lines }: Lines) => ({
  num1: round(lines.reduce((sum, { quantity }) => sum + quantity, 0)).toFixed(places.number),
  money1: sumOf(lines).toFixed(places.money),
  listcount: lines.length,
});

const scanPage = formPage<Lines>({
  open(request) {
    const opened = openedBy(request);
    // The table opens empty under the same sign, while the totals in the script cover all the
    // lines that the form already holds.
    const { sign } = opened;
    return {
      title: '扫描产品',
      tools: [],
      groups: [
        group('base', '扫描明细', [
          hidden('formsign', sign),
          detailList('scanlist', '扫描明细', columns, new OpenLines<ContractLine>(sign, [])),
        ]),
      ],
      script: `var ScanfItem=${JSON.stringify(totals(opened))}`,
    };
  },
  held: openedBy,
  scan(request, opened) {
    const product = productByCode(request.company, request.text('__currcodetext'));
    // Comes before totals, so that the answer counts the scanned piece.
    const line = addPieces(request, opened, product, 1);
    const { shape, title, unit } = product;
    const row = {
      id: line.id,
      productPhoto: `/pictures/${shape}.svg`,
      title,
      num1: line.quantity,
      unitname: unit,
      priceAfterTax: finalPrice(line),
    };
    return run(request, callWith('window.AddScanfItem', totals(opened), row));
  },
  // Scans and edited quantities go straight into the open lines, so nothing is left to store.
  save: () => {},
});

export const pages: Pages = { 'sysn/view/sales/price/PriceMobileBillScan.ashx': scanPage };
