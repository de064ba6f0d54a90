import type { ColumnHeader } from '../../src/shell/page-document.ts';
import type { Company } from '../company/company.ts';
import { lineTotal, type OrderLine, unitPrice } from '../company/orders.ts';
import { invoiceTypes } from '../company/prices.ts';
import { places } from '../framework/answers.ts';
import { type DetailColumn, encoded, readList } from '../framework/details.ts';
import { readonly, tells } from '../framework/fields.ts';
import { refuse } from '../framework/page.ts';

const invoiceTable = JSON.stringify(invoiceTypes.map(({ id, rate }) => ({ TypeId: id, TaxRate: rate })));

/** The client itself works out price and amount while the user types into this column. */
export const computes = (dbname: string) => tells(`client:HandleFieldFormul("${dbname}",${places.money})`);

type Column = DetailColumn<OrderLine>;

const carried = (dbname: string, cell: Column['cell'], cansave: 0 | 1 = 0): Column => ({
  header: { dbname, cansave },
  cell,
});

const info = (dbname: string, title: string, cell: Column['cell'], more: ColumnHeader = {}): Column => ({
  header: { dbname, title, uitype: 'text', ...readonly, visible: true, nshow: true, ...more },
  cell,
  shown: true,
});

const input = (dbname: string, title: string, cell: Column['cell'], more: ColumnHeader): Column =>
  info(dbname, title, cell, { display: 'editable', cansave: 1, ...more });

/** The columns of an order's lines, under the names that the client's price formulas know. */
export const lineColumns: Column[] = [
  carried('id', ({ id }) => id, 1),
  carried('ProductID', ({ product }) => product.id, 1),
  info('productPhoto', '产品图片', ({ product }) => `/pictures/${product.shape}.svg`),
  info('title', '产品名称', ({ product }) => product.title),
  info('order1', '产品编号', ({ product }) => product.code),
  info('type1', '产品型号', ({ product }) => product.model),
  carried('unit', ({ product }) => product.unit),
  carried('unitname', ({ product }) => product.unit),
  input('num1', '数量', ({ quantity }) => quantity, {
    uitype: 'numberbox',
    dbtype: 'number',
    numbit: places.number,
    min: 0,
    ...computes('num1'),
  }),
  input('priceAfterDiscountTax', '含税单价', unitPrice, {
    uitype: 'moneybox',
    dbtype: 'money',
    numbit: places.money,
    ...computes('priceAfterDiscountTax'),
  }),
  info('taxRate', '税率(%)', ({ taxRate }) => taxRate, {
    uitype: 'numberbox',
    numbit: places.money,
    cansave: 1,
  }),
  info('money1', '含税金额', lineTotal, { uitype: 'moneybox', numbit: places.money, cansave: 1 }),
  input('StoreID', '收货仓库', ({ warehouse }) => encoded(warehouse), {
    uitype: 'linkbox',
    url: '../../../../sysn/view/store/warehouse/WarehouseTree.ashx',
    ...tells('StoreChange'),
  }),
  info('keeper', '库管人员', ({ warehouse }) => warehouse?.keeper ?? ''),
  info('remark', '备注', ({ remark }) => remark, {
    dynattributes: [{ n: 'visible', v: "code:@remark==''?false:true" }],
  }),
  carried('InvoiceType', ({ invoiceType }) => invoiceType, 1),
  carried('invoiceTypeJson', () => invoiceTable),
  carried('IsTax', ({ product: { scheme } }) => (scheme ? (scheme.taxIncluded ? 1 : 2) : 0)),
  carried('FixedPrice', ({ product }) => product.scheme?.fixed ?? 0),
  carried('StairPriceJson', ({ product: { scheme } }) =>
    scheme?.steps.length
      ? JSON.stringify(
          scheme.steps.map(({ from, to, price }) => ({ StartF: from, EndF: to, TempPrice: price })),
        )
      : '',
  ),
  carried('PriceInvoiceType', ({ product }) => product.scheme?.invoiceType ?? 0),
  carried('PriceStrategy', ({ product }) => product.price),
  carried('IsTaxStrategy', () => 0),
  carried('InvoiceTypeStrategy', () => 1),
];

/** Requests for goods name some columns of orders their own way. */
const requestNames: Record<string, string | undefined> = {
  num1: 'Num1',
  priceAfterDiscountTax: 'Price1',
  money1: 'Money1',
};

export const requestColumns = lineColumns.map((column): Column => {
  const dbname = requestNames[column.header.dbname ?? ''];
  return dbname ? { ...column, header: { ...column.header, dbname, ...computes(dbname) } } : column;
});

export const inOrdersWords = (text: string) =>
  Object.entries(requestNames).reduce((renamed, [own, name]) => renamed.replace(name!, own), text);

const isEmpty = (dbname: string) => ({ n: 'display', v: `code:@${dbname}==''?'none':''` });

/** What is read of a line. */
export const readColumns: Column[] = [
  ...lineColumns.filter(({ header: { dbname = '' } }) =>
    ['productPhoto', 'title', 'order1', 'type1', 'unit', 'taxRate'].includes(dbname),
  ),
  info('num1', '数量', ({ quantity }) => quantity, { uitype: 'numberbox', unit: '@unit' }),
  info('arrived', '已收货', ({ arrived }) => arrived, { uitype: 'numberbox', unit: '@unit' }),
  carried('NeedQC', ({ product }) => (product.category === '紧固件' ? '0' : '1')),
  info('NumQCBF', '质检报废', ({ arrived }) => String(Math.floor(arrived / 100)), {
    formathtml: "script:'@NeedQC'=='0'?'---':'@NumQCBF'",
  }),
  info('price', '含税单价', unitPrice, { uitype: 'moneybox' }),
  info('money1', '含税金额', lineTotal, { uitype: 'moneybox' }),
  info('store', '收货仓库', ({ warehouse }) => warehouse?.title ?? ''),
  info('remark', '备注', ({ remark }) => remark, { dynattributes: [isEmpty('remark')] }),
];

/** The lines as the form shows them; what it doesn't show stays as it is known here. */
export function readLines(text: string, known: OrderLine[], { products, warehouses }: Company): OrderLine[] {
  const before = new Map(known.map((line) => [line.id, line]));
  return readList(text).map((cells) => {
    const id = Number(cells.id);
    const product = products.find((one) => one.id === Number(cells.ProductID));
    if (!product) return refuse(`产品已不存在：${cells.ProductID}`);
    const line = before.get(id);
    const quantity = Number(cells.num1);
    const price = Number(cells.priceAfterDiscountTax);
    const agreed = line && unitPrice({ ...line, quantity }) === price;
    return {
      arrived: 0,
      arrival: '',
      remark: '',
      ...line,
      id,
      product,
      quantity,
      ...(agreed
        ? { price: line.price, discount: line.discount, concession: line.concession }
        : { price, discount: 1, concession: 0 }),
      invoiceType: Number(cells.InvoiceType),
      taxRate: Number(cells.taxRate),
      warehouse: warehouses.find((one) => one.id === Number(cells.StoreID)),
    };
  });
}

export const english = {
  质检报废: 'Scrapped by QC',
  含税金额: 'Amount with tax',
};
