/** Lists of products with their price and their stock. */
import type { DocumentBody } from '../../src/shell/page-document.ts';
import { contractLines } from './after-sales.ts';
import type { Company } from '../company/company.ts';
import { priceFor, round } from '../company/prices.ts';
import type { Product } from '../company/products.ts';
import { type Unit, unitOf, unitsOf } from '../company/units.ts';
import { answer, message, places } from '../framework/answers.ts';
import { type Page, type PageRequest, type Pages, refuse } from '../framework/page.ts';
import { tablePage } from '../framework/table.ts';
import type { Entry } from '../home/home.ts';
import { isInCategory } from '../stocktaking/categories.ts';

/**
 * Serves the product list in its two roles, for browsing and for choosing products into a
 * document. When another page chooses, each product taken goes through addToQuotation, which adds
 * one to the count and one unit's price to the total of a basket in the session. The list's tools
 * later read that basket back under the same name. The answer carries a single number for product
 * and unit, which taken turns back into both when the document asks for its new line. A separate
 * service gives the stock of several products at once, measured in the units asked for.
 */
const priceIn = (product: Product, { size }: Unit) => round(priceFor(product, size).price * size);

// The list

/** What a document has taken from the list so far; the page that chooses for it has a name of its own. */
interface Basket {
  /**
   * Counts takings, not different products: the same product taken twice makes 2.
   */
  count: number;
  /**
   * The sum of one unit's price for each taking, so a box adds the price of the whole box.
   */
  total: number;
}

/**
 * An empty result means that no page is choosing; the cells and the tools test it for truth.
 */
const chooserOf = ({ query }: PageRequest) => query.get('selectProCb') ?? '';

/**
 * Baskets lie in session.forms beside the open forms, under the chooser's name. The zero basket
 * returned for a new name is not stored here; addToQuotation stores the first one.
 */
const basketOf = ({ session }: PageRequest, name: string) =>
  (session.forms.get(name) as Basket | undefined) ?? { count: 0, total: 0 };

/** The client counts the tools for a report itself. */
const choosesTools = ({ query }: PageRequest) => query.get('for') === 'ProcessReportToolsAppoint';

const folder = 'sysa/mobilephone/salesManage/product/';

/** The words for the documents that products are chosen for. */
const targets: Record<string, string | undefined> = {
  MobilePreOrderAdd: '预购',
  caigoubill: '采购',
  kumovebill: '调拨',
  ManuPlanPrebill: '预计划',
  contractbill: '合同',
  chancebill: '项目',
};
/**
 * A missing or unlisted type falls back to the word for a quotation, both on the button and in the
 * message after adding.
 */
const targetOf = (fromtype: string | null) => targets[fromtype ?? ''] ?? '报价';

/**
 * Packs one value per unit into a JSON object keyed by unit id, so that a single cell serves all
 * units. Units 1 and 2 priced 5 and 48 give an object with the keys "1" and "2".
 */
const byUnit = (product: Product, value: (unit: Unit) => string | number) =>
  JSON.stringify(Object.fromEntries(unitsOf(product).map((unit) => [unit.id, value(unit)])));

const products = tablePage<Product>({
  id: 'sysamobilephonesalesManageproductbilllist_list',
  title: '产品列表',
  rows: (request) => request.company.products.filter((product) => isInCategory(request, product)),
  search: ({ title, code, model, barcode, category }) => [title, code, model, barcode, category],
  cells: (product, request) => ({
    ord: product.id,
    photo: `pictures/${product.shape}.svg`,
    cpname: product.title,
    order1: product.code,
    type1: product.model,
    unitjb: 1,
    unit: 1,
    units: byUnit(product, ({ title }) => title),
    unitPrices: byUnit(product, (unit) => priceIn(product, unit).toFixed(places.money)),
    add: chooserOf(request) ? `加入${targetOf(request.query.get('fromtype'))}` : '',
    opens: '_url',
    list: chooserOf(request),
    target: request.query.get('fromtype') ?? '',
  }),
  fields: [
    { caption: '产品图片', text: '{@photo}' },
    { text: '{@cpname}' },
    { caption: '产品编号', text: '{@order1}' },
    { caption: '产品型号', text: '{@type1}' },
    { caption: '产品价格', text: '{@unitPrices}' },
    { caption: '库存', text: '{@units}' },
    {
      text: '{@add}',
      uitype: 'add',
      url: 'AddToQuotation.asp?ord={@ord}&list={@list}&fromtype={@target}&unit={@unit}',
      action: '{@opens}',
    },
  ],
  tools(request) {
    const name = chooserOf(request);
    // The mere presence of fromtype counts, even without a value. Only a list opened with neither
    // sign of a choosing document, and not for a report's tools, gets the link to a new quotation.
    const isForForm = name || request.query.has('fromtype');
    if (!isForForm && !choosesTools(request))
      return [
        {
          ico: 'contractlist',
          caption: '报价添加',
          url: '../../../../sysn/view/sales/price/Price.ashx',
        },
      ];
    const { count, total } = basketOf(request, name);
    // Count and price travel in one text, split by a bar. For tools the part after the bar stays
    // empty, since no price is shown there.
    const price = choosesTools(request) ? '' : total.toFixed(places.money);
    return [
      { ico: 'contractbill', caption: '选好了' },
      { ico: 'contractbill', caption: '数量', url: `${count}|${price}` },
    ];
  },
});

/**
 * An id that is missing or not a number matches nothing and ends in the refusal, so callers may
 * use the result without a check.
 */
const productIn = ({ products }: Company, id: number): Product =>
  products.find((one) => one.id === id) ?? refuse('该产品已不存在');

/** The list tells the document which product was taken, in which unit. */
const addToQuotation: Page = (request) => {
  const { company, query, session } = request;
  const product = productIn(company, Number(query.get('ord')));
  const unit = unitOf(product, Number(query.get('unit')));
  const name = query.get('list') ?? '';
  const { count, total } = basketOf(request, name);
  // A new object replaces the old basket, with one more taking and the price of one unit added: 2
  // and 30, then a unit at 12, become 3 and 42.
  session.forms.set(name, { count: count + 1, total: total + priceIn(product, unit) });
  return message(request, `加入${targetOf(query.get('fromtype'))}成功`, { data: lineKey(product, unit) });
};

/** The stock of products, each in a unit: "3:1,7:2". */
const stockService: Page = (request) => {
  const { company, query } = request;
  // Dropping empty pieces makes a missing parameter an empty list; otherwise it would be looked up
  // as product 0 and refused.
  const asked = (query.get('inventoryUnits') ?? '').split(',').filter(Boolean);
  const entries = asked.map((pair) => {
    // "3:1" becomes product 3 in unit 1, while a pair without a colon leaves the unit at 0.
    const [idInventory = 0, idUnit = 0] = pair.split(':').map(Number);
    const product = productIn(company, idInventory);
    const { size } = unitOf(product, idUnit);
    // Stock is divided by the unit's size: 25 pieces in boxes of 10 are 2.5 boxes before rounding.
    return { idInventory, idUnit, unitQuantity: round(company.stock.of(product) / size) };
  });
  return answer(request, { json: JSON.stringify(entries) } as DocumentBody);
};

/** A product in one of its units is named by both. */
const lineKey = (product: Product, unit: Unit) => product.id * 10 + unit.id;

/** What was taken from the list. */
export function taken(company: Company, key: number): { product: Product; unit: Unit } {
  // Undoes lineKey: 32 is product 3 in unit 2. This holds only while unit ids stay below 10,
  // because unit 12 of product 3 would give 42 and be read as product 4 in unit 2.
  const product = productIn(company, Math.floor(key / 10));
  return { product, unit: unitOf(product, key % 10) };
}

export const pages: Pages = {
  // Returned goods are chosen on the same page, from the contracts of their customer.
  [`${folder}billlist.asp`]: (request) =>
    (request.query.get('fromtype') === 'ContractthBill' ? contractLines : products)(request),
  [`${folder}AddToQuotation.asp`]: addToQuotation,
  'sysn/view/sales/ladderPrice/MobileProduct.ashx': stockService,
};

export const entries: Entry[] = [
  {
    title: '产品',
    ico: 'product',
    url: 'sysa/mobilephone/salesManage/product/billlist.asp',
    count: ({ products }) => products.length,
    unit: '种',
  },
];

/**
 * The texts joined from a verb and a target are keyed whole, so a changed word in targets needs
 * its keys changed here too.
 */
export const english = {
  加入合同: 'Add to the contract',
  加入合同成功: 'Added to the contract successfully',
  加入项目: 'Add to the project',
  加入项目成功: 'Added to the project successfully',
  加入调拨: 'Add to the move',
  加入调拨成功: 'Added to the move successfully',
  产品列表: 'Product list',
  产品价格: 'Price',
};
