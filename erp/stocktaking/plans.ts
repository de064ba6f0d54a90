/** Counts of warehouses: their list, and the form on which one is planned. */
import type { Field, Group, PageDocument } from '../../src/shell/page-document.ts';
import { countStates, type PlanEntry, type StockCount } from '../company/counts.ts';
import { day } from '../company/dates.ts';
import { categories, type Product, productById } from '../company/products.ts';
import type { Warehouse } from '../company/warehouses.ts';
import { done, form, type Form, run } from '../framework/answers.ts';
import { carried, type DetailColumn, info, input, numeric, readList } from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import { readonly, required, tells } from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { listPage } from '../framework/list.ts';
import { type Page, type PageRequest, type Pages, refuse } from '../framework/page.ts';
import type { Entry } from '../home/home.ts';
import { isInCategory } from './categories.ts';
import {
  addLine,
  chosenWarehouse,
  countedWarehouse,
  countKinds,
  linesGroup,
  productColumns,
} from './count.ts';

/**
 * Lists `company.counts`, into which `save` puts a new plan at the front. The links in it are
 * relative, so they lead to pages in the same folder as the list.
 */
const countList = listPage<StockCount>({
  title: '盘点单',
  rows: ({ company }) => company.counts,
  search: ({ title, code, warehouse, counter }) => [title, code, warehouse.title, counter.name],
  // The client knows these columns by their places.
  columns: [
    { dbname: 'title', caption: '盘点主题', value: ({ title }) => title },
    { dbname: 'remark', value: ({ remark }) => remark },
    { dbname: 'person', value: ({ counter }) => counter.name },
    { dbname: 'code', caption: '编号', value: ({ code }) => code },
    { dbname: 'state', caption: '状态', value: ({ state }) => state },
    { dbname: 'warehouse', caption: '盘点仓库', value: ({ warehouse }) => warehouse.title },
    { dbname: 'date', caption: '盘点日期', value: ({ date }) => date },
    { dbname: 'kind', caption: '盘点类型', value: ({ method }) => countKinds[method - 1]!.title },
    { dbname: 'products', value: ({ products }) => products.length },
    { dbname: 'isLocked', value: ({ isLocked }) => Number(isLocked) },
    {
      dbname: 'buttons',
      caption: '操作',
      // A finished count offers no buttons, in line with `openPlan`, which refuses to open it.
      // Otherwise the cell holds a list of buttons as JSON text: for count 3 the first one leads
      // to `StocktakingPlanAdd.ashx?ord=3`.
      value: ({ id, state }) =>
        state === '盘点结束'
          ? ''
          : JSON.stringify([
              { text: '修改', url: `StocktakingPlanAdd.ashx?ord=${id}` },
              { text: '盘点', url: `StocktakingAdd.ashx?plan=${id}` },
            ]),
    },
    { dbname: 'ord', value: ({ id }) => id },
  ],
  link: 'Stocktaking.ashx?ord={@ord}',
  sort: ['date'],
  filters: [
    {
      dbname: 'state',
      title: '状态',
      // The state's text serves both as the value compared and as the caption of the option, so
      // the two can't drift apart.
      value: ({ state }) => state,
      options: countStates.map((v) => ({ n: v, v })),
    },
  ],
  tools: [{ dbname: 'add', title: '添加', ico: 'add', cmdkey: '_url', url: 'StocktakingPlanAdd.ashx' }],
});

/**
 * Finds the count that `ord` in the address names. Without `ord`, `Number(null)` gives 0, which is
 * looked up like any other id. Callers use the result unchecked, so they rely on `refuse` not
 * coming back.
 */
const countOf = ({ company, query }: PageRequest) =>
  company.counts.find(({ id }) => id === Number(query.get('ord'))) ?? refuse('该盘点单不存在');

/** A count, for reading. */
const countPage: Page = (request) => {
  const { title, code, warehouse, counter, date, state, products, remark } = countOf(request);
  const texts = [
    ['盘点主题', title],
    ['编号', code],
    ['盘点仓库', warehouse.title],
    ['盘点人', counter.name],
    ['盘点日期', date],
    ['状态', state],
    ['产品', products.map((product) => product.title).join('、')],
    ['备注', remark],
  ] as const;
  // The fields are named by their places, `text0` to `text7`; a pair put in between renames those
  // after it.
  const fields = texts.map(([title, value], place) => field.text(`text${place}`, title, value, readonly));
  return form(request, { title: '盘点单', groups: [field.group('base', '基本信息', fields)] });
};

// Planning

interface PlannedLine {
  /**
   * The product's id serves as the line's id too, so a product can stand in the list only once.
   */
  id: number;
  product: Product;
  warehouse: Warehouse;
  /** What the books say; nothing when they don't know the product there. */
  book: number;
  /**
   * All warehouses of the company, as the choices for `ku`; not just the one that is counted.
   */
  warehouses: Warehouse[];
  /**
   * What was saved for this product when the plan was made by hand; missing on new lines and on
   * plans made by the filter.
   */
  entry?: PlanEntry;
}

/**
 * Packs the selected warehouse and the choices into one cell, as text that starts with `__json:`.
 * With 12 in the books of warehouse 3 the value is "3"; with 0 in the books it is the `ku` saved
 * earlier, or empty.
 */
const warehouseOf = ({ book, warehouse, warehouses, entry }: PlannedLine) =>
  `__json:${JSON.stringify({
    fieldvalue: book ? String(warehouse.id) : (entry?.ku ?? ''),
    source: { options: field.options(warehouses) },
  })}`;

/**
 * The names `ord`, `ku` and `lineintro` are the ones that `plannedProducts` reads back from the
 * posted list, so they must change together. `IsNoKu` is '1' just when the books have 0.
 */
const columns: DetailColumn<PlannedLine>[] = [
  carried('id', ({ id }) => id),
  carried('ord', ({ product }) => product.id),
  carried('IsNoKu', ({ book }) => (book ? '0' : '1')),
  carried('kuname', ({ book, warehouse }) => (book ? warehouse.title : '')),
  ...productColumns,
  info('num1', '账面数量', ({ book }) => book, numeric),
  input('ku', '仓库', warehouseOf, { uitype: 'selectbox' }),
  input('lineintro', '备注', ({ entry }) => entry?.lineintro ?? '', { uitype: 'textbox' }),
];

/**
 * Works out the line anew from the present stock, so a reopened plan shows today's book quantity
 * rather than one kept with it. `entries` is keyed by the product object itself, not by its id.
 */
const lineOf = (
  { company }: PageRequest,
  product: Product,
  warehouse: Warehouse,
  plan?: StockCount,
): PlannedLine => ({
  id: product.id,
  product,
  warehouse,
  book: company.stock.of(product, warehouse),
  warehouses: company.warehouses,
  entry: plan?.entries?.get(product),
});

/**
 * The place in the array becomes the id that is posted: 0 for all products, 1 for some.
 * `plannedProducts` compares with '1', so the order matters.
 */
const wholes = ['全部产品', '部分产品'].map((title, id) => ({ id, title }));
/**
 * Here too the place is the value: yes is 1, which `save` looks for in `IsLockSortck`.
 */
const answers = ['否', '是'].map((title, id) => ({ id, title }));

/**
 * `more` is spread last, so it can add settings such as `tells(...)` and would also replace
 * `source` if it had one.
 */
const radio = (
  dbname: string,
  title: string,
  value: number,
  list: { id: number; title: string }[],
  more = {},
) => field.field('radioboxs', dbname, title, value, { source: { options: field.options(list) }, ...more });

/**
 * Serves both the opened form and the renewal in `changed`, so that both describe the list in the
 * same way.
 */
const details = (lines: PlannedLine[], isShown: boolean): Group => ({
  ...linesGroup(columns, lines),
  visible: isShown,
  cmdbuttons: [{ dbname: 'ClearAll', title: '清空', remark: '您确定要清空明细吗？' }],
});

/** Which products are counted, when they aren't listed by hand. */
const filter = (): Group => ({
  ...field.group('gpSearch', '明细过滤', [
    field.select('category', '产品分类', '', field.choices(categories)),
    field.text('key', '产品名称', ''),
  ]),
  visible: false,
});

/**
 * Shows the form for a new plan, or for the one that `ord` names. Each field falls back to a
 * default through `??`, so an empty text that was saved stays empty instead of turning into the
 * default.
 */
function openPlan(request: PageRequest): PageDocument {
  const { company, query } = request;
  const plan = query.has('ord') ? countOf(request) : undefined;
  // The result isn't returned: this counts on `refuse` ending the request by itself.
  if (plan?.state === '盘点结束') refuse('该盘点单已结束');
  // A plan for the whole warehouse has no products and so no lines; `PdForm` then starts at 0 and
  // the list is hidden. One made by the filter comes back as a list of the products found then.
  const lines = plan?.products.map((product) => lineOf(request, product, plan.warehouse, plan)) ?? [];
  return form(request, {
    title: plan ? '盘点计划修改' : '盘点计划添加',
    groups: [
      field.group('base', '基本信息', [
        field.text('title', '盘点主题', plan?.title ?? `${day(1)}盘点`, required),
        field.text('code', '编号', plan?.code ?? `PD${day(1).replaceAll('-', '')}`, readonly),
        countedWarehouse(plan?.warehouse),
        field.select('person', '盘点人', plan?.counter.id ?? company.user.id, field.options(people(request))),
        field.date('date1', '盘点日期', plan?.date ?? day(1), required),
        field.lines('intro', '备注', plan?.remark ?? ''),
        radio('IsLockSortck', '盘点时锁库', Number(plan?.isLocked ?? 0), answers),
        radio('Pdmethod', '盘点类型', plan?.method ?? 1, countKinds, tells('PdMethodChangeEvent')),
        // The client looks for this one in the ninth place.
        radio('PdForm', '盘点范围', Number(lines.length > 0), wholes, tells('PdPdFormChangeEvent')),
      ]),
      filter(),
      details(lines, lines.length > 0),
    ],
    cmdbuttons: [{ dbname: 'bill.dosave', cmdkey: 'bill.dosave', title: '保存' }],
  });
}

/**
 * Gives the staff in the shape that `field.options` is handed elsewhere too: `id` and `title`.
 */
const people = ({ company }: PageRequest) => company.staff.map(({ id, name }) => ({ id, title: name }));

/** The products that were listed, or those that the filter finds in the warehouse. */
function plannedProducts(
  request: PageRequest,
  warehouse: Warehouse,
): Pick<StockCount, 'products' | 'entries'> {
  // An empty list stands for the whole warehouse; no products are written out for it.
  if (request.text('PdForm') !== '1') return { products: [] };
  const { company } = request;
  if (request.text('isDetail') === '1') {
    // The map joins lines for the same product object: it keeps the place of the first and the
    // `ku` and `lineintro` of the last. Columns missing from a line become empty texts.
    const entries = new Map(
      readList(request.text('detailInfoListView')).map(({ ord, ku = '', lineintro = '' }) => [
        productById(company, ord),
        { ku, lineintro },
      ]),
    );
    return { products: [...entries.keys()], entries };
  }
  // Categories are numbered from 1: 2 picks `categories[1]`. 0 leads to index -1, which holds
  // nothing, and then products of every category pass.
  const category = categories[request.number('category') - 1];
  // Only products in stock in this warehouse are found. An empty `key` is part of every title, so
  // it leaves none out.
  const found = company.products.filter(
    (product) =>
      company.stock.of(product, warehouse) > 0 &&
      (!category || product.category === category) &&
      product.title.includes(request.text('key')),
  );
  // Finding nothing must be refused: an empty list would be saved as a plan for the whole
  // warehouse.
  return found.length ? { products: found } : refuse('没有符合条件的产品');
}

/**
 * Builds the whole plan from the posted fields first and touches `company.counts` last, so a
 * refusal on the way leaves the counts as they were.
 */
function save(request: PageRequest): PageDocument {
  const { company, query } = request;
  const warehouse = chosenWarehouse(request);
  const known = query.has('ord') ? countOf(request) : undefined;
  // A changed plan keeps its id. A new one gets the next number, 5 after four counts, which relies
  // on ids running from 1 without gaps. An unknown `person` gives way to the present user.
  const plan: StockCount = {
    id: known?.id ?? company.counts.length + 1,
    title: request.text('title'),
    code: request.text('code'),
    warehouse,
    counter: company.staff.find(({ id }) => id === request.number('person')) ?? company.user,
    date: request.text('date1'),
    method: request.number('Pdmethod'),
    isLocked: request.text('IsLockSortck') === '1',
    ...plannedProducts(request, warehouse),
    remark: request.text('intro'),
    state: '待盘点',
  };
  // A known plan is changed in place, so it keeps its position in the list and whoever holds the
  // object sees the change. A new one goes to the front.
  if (known) Object.assign(known, plan);
  else company.counts.unshift(plan);
  return done(request, '保存成功');
}

/** A product for the plan. */
function offer(request: PageRequest): PageDocument {
  // The client posts the chosen rows as a JSON list; only the first is used.
  const [chosen] = request.json<{ ord: number }[]>('__lvwcurrowdata') ?? [];
  // No plan is passed, so the line starts without an entry: its remark is empty, and so is `ku`
  // when the books have 0.
  const line = lineOf(request, productById(request.company, chosen?.ord), chosenWarehouse(request));
  return addLine(request, columns, line, 'ord,unit', true);
}

/** A line on a page of its own; the form takes it back. */
const lineForm = (request: PageRequest): Form => ({
  title: '盘点明细编辑',
  groups: [
    field.group('line', '基本信息', [
      field.text('title', '产品名称', request.text('title'), readonly),
      field.text('num1', '账面数量', request.text('num1'), readonly),
      field.lines('lineintro', '备注', request.text('lineintro')),
    ]),
  ],
  tools: [{ dbname: 'save', title: '保存' }],
});

/**
 * One address both opens and saves the form; a posted `Pdmethod` tells the two apart. So that
 * field has to stay in the form, or saving would just open it again.
 */
const planPage = formPage({
  // What the form posts to save it says no more than that.
  open: (request) => (request.has('Pdmethod') ? save(request) : openPlan(request)),
  // Answers a change in the form with an empty, visible list, which drops the lines gathered so
  // far. The other two groups go along by name only, without fields.
  changed() {
    const renewed = details([], true);
    // `!place` is true for place 0 alone, so just the first field is marked as updated.
    const layout = renewed.fields.map(({ dbname }, place) => ({ dbname, nshow: true, updated: !place }));
    const groups = ['base', 'gpSearch'].map((dbname) => ({ dbname, fields: [] as Field[] }));
    return {
      layouts: [...groups, { dbname: renewed.dbname, fields: layout }],
      newbill: { groups: [...groups, renewed] },
    };
  },
  openLine: lineForm,
  // Only reports that the list was cleared; nothing on the server changes here.
  lineButton: (request) => run(request, 'ui.toast("盘点明细已清空")'),
  others: { ListViewRowAdd: offer },
});

/** The products of a warehouse. */
const productChoice = listPage<Product>({
  title: '选择盘点产品',
  // Rows are chosen by category alone. The warehouse affects the quantity shown, not which
  // products appear.
  rows: (request) => request.company.products.filter((product) => isInCategory(request, product)),
  search: ({ title, code, model, barcode }) => [title, code, model, barcode],
  columns: [
    { dbname: 'title', caption: '产品名称', value: ({ title }) => title },
    { dbname: 'order1', caption: '编号', value: ({ code }) => code },
    { dbname: 'type1', caption: '型号', value: ({ model }) => model },
    {
      dbname: 'num1',
      caption: '库存数量',
      value: (product, { company, query }) => {
        // The warehouse comes from the address of the page, and `chosen` is undefined when no id
        // matches.
        const chosen = company.warehouses.find(({ id }) => id === Number(query.get('DefaultPdwarehouseId')));
        return company.stock.of(product, chosen);
      },
    },
    { dbname: 'add', caption: '操作', value: () => '' },
    { dbname: 'ord', value: ({ id }) => id },
  ],
});

/**
 * Must agree with the path written out in `entries` below, which doesn't use this constant.
 */
const folder = 'sysn/view/store/kupd/';

/**
 * `loadSubjects` lowers the case of these paths and throws when another module has the same one.
 */
export const pages: Pages = {
  [`${folder}StocktakingList.ashx`]: countList,
  [`${folder}Stocktaking.ashx`]: countPage,
  [`${folder}StocktakingPlanAdd.ashx`]: planPage,
  [`${folder}InventoryProductChoose.ashx`]: productChoice,
};

/**
 * With no `subject` of its own, the entry is shown under the folder's name, `stocktaking`.
 */
export const entries: Entry[] = [
  {
    title: '盘点单',
    ico: 'task',
    url: 'sysn/view/store/kupd/StocktakingList.ashx',
    // Called with the company's data, so the number follows the counts as they are added.
    count: ({ counts }) => counts.length,
    unit: '单',
  },
];

/**
 * `loadSubjects` hands these to the same `addEnglish` as those of the other modules. A text
 * repeated elsewhere needs the same translation, or the test of the subjects fails.
 */
export const english = {
  盘点计划修改: 'Stocktaking plan: change',
  盘点人: 'Counted by',
  盘点日期: 'Date',
  盘点范围: 'Covers',
  全部产品: 'All products',
  部分产品: 'Some products',
  盘点时锁库: 'Nothing goes in or out',
  该盘点单不存在: 'There is no such count',
  该盘点单已结束: 'This count is done',
  没有符合条件的产品: 'The filter finds no products',
  '您确定要清空明细吗？': 'Clear the lines?',
  盘点明细已清空: 'The lines have been cleared',
};
