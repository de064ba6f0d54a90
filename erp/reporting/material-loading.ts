/**
 * Material is loaded for a work order: by its code, or from what is left over in the workshop.
 * `/?open=sysn/view/produce/pages/MaterialUse/MobileMaterialUseEdit.ashx` opens the form for the first order: over the
 * camera on a phone, on the whole screen of a terminal.
 */
import type { Group } from '../../src/shell/page-document.ts';
import type { Company } from '../company/company.ts';
import type { Product } from '../company/products.ts';
import type { WorkOrder } from '../company/work-orders.ts';
import { call, changes, message, run } from '../framework/answers.ts';
import { carried, detailList, info, input, numeric, OpenLines, readList } from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import { tells } from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { listPage } from '../framework/list.ts';
import { type PageRequest, type Pages, refuse } from '../framework/page.ts';
import { records } from '../framework/records.ts';
import type { Entry } from '../home/home.ts';

/**
 * Both pages lie below this path, in the sibling folders `MaterialUse` and `Material`. The form
 * links to the list with `../Material/`, so moving one of the folders breaks that link.
 */
const folder = 'sysn/view/produce/pages/';

/** Material of one batch that lies in the workshop. */
interface Batch {
  /**
   * The place in the list of the whole company, counted from 1. Posted rows find their batch again
   * by it.
   */
  id: number;
  order: WorkOrder;
  material: Product;
  code: string;
  /** How much there is, and how much of it is loaded. */
  usable: number;
  used: number;
  /** Left over from another order: it is chosen by hand. */
  isSurplus: boolean;
  /** Part of the form, and saved with it. */
  isLoaded?: boolean;
  isSaved?: boolean;
}

/**
 * Each material of an order gets two batches: for an order of 100, A with 100 usable and the
 * surplus B with 20. The handlers change these objects in place, so the loaded state lasts only as
 * long as `records` returns the same list for a company.
 */
const batches = records(({ workOrders }: Company): Batch[] =>
  workOrders
    .flatMap((order) =>
      order.materials.flatMap((material) => [
        { order, material, code: `PH${material.code}A`, usable: order.quantity, isSurplus: false },
        { order, material, code: `PH${material.code}B`, usable: order.quantity / 5, isSurplus: true },
      ]),
    )
    .map((batch, index) => ({ ...batch, id: index + 1, used: 0 })),
);

/**
 * The array is new, but the batches in it are the shared ones, so a change to one is not lost with
 * the array.
 */
const batchesOf = (request: PageRequest, { id }: WorkOrder) =>
  batches(request.company).filter(({ order }) => order.id === id);

/**
 * Without a known order in the request the first one is used, so the company must have at least
 * one.
 */
const orderOf = (request: PageRequest) =>
  request.named(request.company.workOrders, 'order') ?? request.company.workOrders[0]!;

const columns = [
  carried<Batch>('ID', ({ id }) => id),
  info<Batch>('ProductPictureUrl', '图片', ({ material }) => `/pictures/${material.shape}.svg`),
  info<Batch>('ProductName', '物料名称', ({ material }) => material.title),
  info<Batch>('order1', '物料编号', ({ material }) => material.code),
  info<Batch>('BatchNumber', '批号', ({ code }) => code),
  info<Batch>('CanUseNum', '可用数量', ({ usable }) => usable, numeric),
  input<Batch>('UsedNum', '上料数量', ({ used }) => used, { ...numeric, min: 0 }),
  carried<Batch>('unitname', ({ material }) => material.unit),
];

/**
 * The group of details has to stay last, because `shown` cuts it off with `slice(-1)`.
 * `@[MaterialUseClassValues]` in the link refers to the hidden field of that name; the surplus
 * list reads it as `class`.
 */
function groups(order: WorkOrder, loaded: Batch[] = [], category = ''): Group[] {
  return [
    field.group('heading', '上料', [
      field.text('heading', '派工单', `${order.code} ${order.product.title}`),
      field.text('surplus', '车间余料', '', {
        url: `../Material/MobileSurplusNumberList.ashx?order=${order.id}&class=@[MaterialUseClassValues]`,
      }),
    ]),
    field.group('control', '', [
      { ...field.hidden('ActionHandle', ''), ...tells('OnActionHandle') },
      field.hidden('MaterialUseClassValues', category),
    ]),
    field.group('details', '上料明细', [
      detailList('materials', '上料明细', columns, new OpenLines('', loaded)),
    ]),
  ];
}

/** What the form shows: the material of one category. */
function shown(request: PageRequest, order: WorkOrder) {
  const category = request.text('MaterialUseClassValues');
  // Batches of other categories stay loaded though they are not listed here, and `save` still
  // counts them.
  const loaded = batchesOf(request, order).filter(
    ({ material, isLoaded }) => isLoaded && material.category === category,
  );
  const details = groups(order, loaded, category).slice(-1);
  return changes(details, ['materials']);
}

/**
 * Loads what the order still lacks of the material, but not more than the batch has. For an order
 * of 100 with 90 loaded from A, B with 20 usable gets 10. With 100 loaded nothing is missing, and
 * B still gets 1. The batch must not be loaded yet, or its own quantity would count among the
 * others.
 */
function loadBatch(batch: Batch, loaded: Batch[]): void {
  const { material, order, usable } = batch;
  const others = loaded.filter((one) => one.isLoaded && one.material === material);
  const missing = order.quantity - others.reduce((sum, { used }) => sum + used, 0);
  Object.assign(batch, { isLoaded: true, used: Math.min(usable, Math.max(missing, 1)) });
}

/** The notices that the client lists in a dialog. */
const listed = (kind: 1 | 2, entries: object[]) =>
  call('ui.toast', `MaterialUseLayer${kind}##SPLIT##${JSON.stringify(entries)}`);

/**
 * Checks the loaded batches of all categories before it marks one as saved. A batch above its
 * usable quantity stops the saving in any case; a material above the quantity of the order stops
 * it unless the request has `SavePoint` 1.
 */
function save(request: PageRequest, order: WorkOrder) {
  const loaded = batchesOf(request, order).filter(({ isLoaded }) => isLoaded);
  if (!loaded.length) refuse('请先扫描物料');
  const failures = loaded.filter(({ used, usable }) => used > usable);
  if (failures.length) {
    const entries = failures.map(({ id, material }) => ({
      ProductName: material.title,
      ProductOrder: material.code,
      KuoutBH: `CK${String(id).padStart(5, '0')}`,
      Content: '上料数量超过可用数量',
    }));
    return run(request, listed(1, entries));
  }
  // The sum runs over the batches of a material: for an order of 100, 95 from A and 10 from B each
  // fit their batch, but together they are 105.
  const tooMuch = order.materials.filter((material) => {
    const used = loaded.filter((one) => one.material === material).reduce((sum, one) => sum + one.used, 0);
    return used > order.quantity;
  });
  if (tooMuch.length && request.text('SavePoint') !== '1') {
    const [process] = order.processes;
    const entries = tooMuch.map(({ title }) => ({
      WPName: process!.title,
      Content: `${title}超过需求数量`,
    }));
    return run(request, listed(2, entries));
  }
  for (const batch of loaded) batch.isSaved = true;
  return '上料成功';
}

const loading = formPage({
  open: (request) => ({ title: '上料明细', groups: groups(orderOf(request)), cmdbuttons: [] }),
  held(request) {
    const order = orderOf(request);
    const known = batchesOf(request, order);
    // The quantities are entered in the form.
    for (const { ID, UsedNum } of readList(request.text('materials'))) {
      // Rows that are no longer loaded are passed over. Batches that are not in the posted list
      // keep the quantity they had.
      const batch = known.find(({ id, isLoaded }) => isLoaded && id === Number(ID));
      if (batch) batch.used = Number(UsedNum);
    }
    return order;
  },
  changed(request, order) {
    const action = request.text('ActionHandle');
    if (action === 'TempSave') return {};
    if (action !== 'MaterialDelete') return shown(request, order);
    const batch = batchesOf(request, order).find(({ id }) => id === request.number('EditingDelCacheID'));
    if (batch?.isSaved) return { scripttext: call('ui.toast', '已登记的物料不能删除') };
    // `used` keeps its old value; the sums skip batches that are not loaded, and `loadBatch` sets
    // it anew.
    if (batch) batch.isLoaded = false;
    return {};
  },
  scan(request, order) {
    const code = request.text('__currcodetext');
    const known = batchesOf(request, order);
    // Both batches of a material share its barcode, so the surplus has to be excluded for the scan
    // to find batch A.
    const batch =
      known.find(({ material, isSurplus }) => material.barcode === code && !isSurplus) ??
      refuse('不是该派工单的物料');
    if (batch.isLoaded) return refuse('该物料已上料');
    loadBatch(batch, known);
    const { category } = batch.material;
    // Material of another category is loaded too, but its row does not belong to the list on view,
    // so a notice names the category.
    const isShown = category === request.text('MaterialUseClassValues');
    return isShown ? {} : { scripttext: call('ui.toast', `已上料：${category}`) };
  },
  save,
  others: {
    GetMaterialUseClassify(request, order) {
      const loaded = batchesOf(request, order).filter(({ isLoaded }) => isLoaded);
      const categories = [...new Set(order.materials.map(({ category }) => category))];
      const classes = categories.map((category) => ({
        MaterialUseClassValues: category,
        MaterialUseClassText: category,
        IsMaterialUse: Number(loaded.some(({ material }) => material.category === category)),
      }));
      return message(request, '', { data: JSON.stringify(classes) });
    },
    ListViewRowAdd(request, order) {
      const known = batchesOf(request, order);
      const chosen = request.json<{ ID: number }[]>('__lvwcurrowdata') ?? [];
      for (const { ID } of chosen) {
        const batch = known.find(({ id }) => id === Number(ID));
        // A batch that is loaded already keeps its quantity. Since `loadBatch` marks a batch at
        // once, it counts when the next chosen one of the same material is loaded.
        if (batch && !batch.isLoaded) loadBatch(batch, known);
      }
    },
  },
});

const surplus = listPage<Batch>({
  title: '车间余料',
  // A batch leaves this list when it is loaded and comes back when it is deleted from the form.
  // `ListViewRowAdd` looks it up by its `ID`.
  rows: (request) =>
    batchesOf(request, orderOf(request)).filter(
      ({ isSurplus, isLoaded, material }) =>
        isSurplus && !isLoaded && material.category === request.query.get('class'),
    ),
  search: ({ material, code }) => [material.title, material.code, code],
  columns: [
    {
      dbname: 'ProductPictureUrl',
      caption: '图片',
      value: ({ material }) => `/pictures/${material.shape}.svg`,
    },
    { dbname: 'protitle', caption: '物料名称', value: ({ material }) => material.title },
    { dbname: 'order1', caption: '物料编号', value: ({ material }) => material.code },
    { dbname: 'BatchNumber', caption: '批号', value: ({ code }) => code },
    { dbname: 'SurplusNum', caption: '剩余数量', value: ({ usable }) => usable, places: 2, unit: 'unitname' },
    { dbname: 'unitname', value: ({ material }) => material.unit },
    { dbname: 'ID', value: ({ id }) => id },
  ],
});

export const pages: Pages = {
  [`${folder}MaterialUse/MobileMaterialUseEdit.ashx`]: loading,
  [`${folder}Material/MobileSurplusNumberList.ashx`]: surplus,
};

export const entries: Entry[] = [
  { title: '上料', ico: 'receiving', url: `${folder}MaterialUse/MobileMaterialUseEdit.ashx` },
];

/**
 * 已上料 is only the part before the colon of the notice in `scan`, which ends in the category.
 */
export const english = {
  上料明细: 'Loaded material',
  车间余料: 'Left in the workshop',
  物料名称: 'Material',
  物料编号: 'Material number',
  可用数量: 'Available',
  上料数量: 'Loaded',
  请先扫描物料: 'Scan the material first',
  上料数量超过可用数量: 'More is loaded than there is',
  已上料: 'Loaded',
  上料成功: 'Loaded successfully',
  已登记的物料不能删除: 'Material that is registered cannot be deleted',
  该物料已上料: 'This material is loaded already',
};
