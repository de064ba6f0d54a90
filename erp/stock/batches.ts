/** A line of goods that go out takes them from certain batches of its warehouse. */
import type { Field } from '../../src/shell/page-document.ts';
import { day } from '../company/dates.ts';
import type { DispatchLine } from '../company/dispatches.ts';
import { locationsIn } from '../company/locations.ts';
import { call, places, run, saveButton } from '../framework/answers.ts';
import { type DetailColumn, detailList, OpenLines, readList } from '../framework/details.ts';
import { group, hidden, number, tells, text } from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { type PageRequest, refuse } from '../framework/page.ts';

/**
 * One row of the batch list. The id is only the place in the list plus one, while the name is the
 * key under which a dispatch line remembers its quantity in "taken".
 */
interface Batch {
  id: number;
  name: string;
  unit: string;
  supplier: string;
  location: string;
  date: string;
  expiry: string;
  stock: number;
  taken: number;
}

/** What lies in the warehouse came in three times. */
const shares = [0.5, 0.3, 0.2];

/**
 * Batches aren't stored: each request works them out again from the stock of the product in the
 * warehouse that "ck" names. Only what the line takes is remembered, and it finds its batch again
 * by name.
 */
function batchesOf({ company, query }: PageRequest, { product, taken }: DispatchLine): Batch[] {
  const warehouse =
    company.warehouses.find(({ id }) => id === Number(query.get('ck'))) ?? refuse('请先选择仓库');
  const stock = company.stock.of(product, warehouse);
  const locations = locationsIn(company, warehouse.id);
  // The third batch gets the remainder, so the three add up to the stock however the others round.
  // A stock of 7 gives 4, 2 and 1.
  const [first = 0, second = 0] = shares.map((share) => Math.round(stock * share));
  return [first, second, stock - first - second].map((stock, place) => {
    // A product with id 47 gets the offsets -127, -87 and -47, so the oldest batch stands first.
    // The expiry offsets are 245, 285 and 325 for every product.
    const date = day(-40 * (3 - place) - (product.id % 20));
    const name = `P${date.replaceAll('-', '')}`;
    return {
      id: place + 1,
      name,
      unit: product.unit,
      supplier: company.suppliers[(product.id + place) % company.suppliers.length]!.title,
      location: locations[(product.id + place) % locations.length]!.title,
      date,
      expiry: day(365 - 40 * (3 - place)),
      stock,
      taken: taken.get(name) ?? 0,
    };
  });
}

const column = (
  dbname: string,
  title: string,
  cell: DetailColumn<Batch>['cell'],
  visible = true,
): DetailColumn<Batch> => ({ header: { dbname, title, visible }, cell, shown: true });

/**
 * The three columns with "cansave" are the ones that batchesIn reads back from the posted list.
 * The others only inform.
 */
const columns: DetailColumn<Batch>[] = [
  { header: { dbname: '@allselectcol', cansave: 1 }, cell: ({ taken }) => Number(taken > 0) },
  { header: { dbname: 'id', cansave: 1 }, cell: ({ id }) => id },
  column('kuintitle', '入库单', ({ date }) => JSON.stringify({ value: `${date}入库`, url: '' })),
  column('Num2String', '库存数量', ({ stock }) => stock),
  { header: { dbname: 'num1', title: '指定数量', cansave: 1 }, cell: ({ taken }) => taken },
  column('unitname', '单位', ({ unit }) => unit),
  column('ph', '批号', ({ name }) => name),
  column('kwname', '库位', ({ location }) => location),
  column('GysName', '供应商', ({ supplier }) => JSON.stringify({ value: supplier, url: '' })),
  column('rkDate', '入库日期', ({ date }) => date),
  column('dateyx', '有效期至', ({ expiry }) => expiry),
];

/**
 * The keys are also the names of the hidden fields that carry the sorting, so open and listOf both
 * go through this table.
 */
const orders: Record<string, [title: string, keyOf: (batch: Batch) => string]> = {
  rkrqOrderField: ['入库日期', ({ date }) => date],
  yxrqOrderField: ['有效日期', ({ expiry }) => expiry],
  phOrderField: ['批号', ({ name }) => name],
};

const lineOf = ({ company, query }: PageRequest) =>
  company.dispatches
    .flatMap(({ picked, scanned }) => [...picked, ...scanned.lines])
    .find(({ id }) => id === Number(query.get('line'))) ?? refuse('该明细已被删除');

/**
 * An empty keyword is part of every text, so it keeps all batches.
 */
function listOf(request: PageRequest, batches: Batch[]): Field {
  const keyword = request.text('scanfbox');
  // Those that are taken stay in sight: what isn't listed isn't saved.
  const shown = batches.filter(
    ({ name, location, taken }) => taken || `${name} ${location}`.includes(keyword),
  );
  // The first field with a number other than zero decides. Its sign is the direction: 1 sorts
  // upwards, -1 downwards.
  const order = Object.keys(orders).find((name) => Number(request.text(name)));
  if (order) {
    const [, keyOf] = orders[order]!;
    // This sorts the array that filter made, so the caller's batches keep their order.
    shown.sort((one, other) => (keyOf(one) < keyOf(other) ? -1 : 1) * request.number(order));
  }
  return detailList('ku', '库存批次', columns, new OpenLines('', shown));
}

/** The batches of a line's product, with what the form takes from each. */
function batchesIn(request: PageRequest) {
  const line = lineOf(request);
  const batches = batchesOf(request, line);
  const posted = new Map(readList(request.text('ku')).map((row) => [Number(row.id), row]));
  // A posted row wins over what the line remembers, and an unticked one counts as 0 whatever
  // number stands in it. A batch without a posted row keeps its remembered quantity.
  for (const batch of batches) {
    const row = posted.get(batch.id);
    if (row) batch.taken = row['@allselectcol'] === '1' ? Number(row.num1) : 0;
  }
  const taken = batches.reduce((sum, { taken }) => sum + taken, 0);
  // The link on the dispatch page sends the quantity as it is typed there. If it is missing or
  // zero, the line's own quantity counts.
  return { line, batches, taken, need: Number(request.query.get('need')) || line.quantity };
}

export const assignBatches = formPage({
  open(request) {
    const { line, batches, taken, need } = batchesIn(request);
    return {
      title: '指定批次',
      groups: [
        group('base', '', [
          text('sort1', '产品', line.product.title),
          number('num1', '出库数量', need, { numbit: places.number }),
          number('num2', '未指定', need - taken),
          hidden('num3', 0),
          { ...hidden('scanfbox', ''), ...tells('SearchBatches') },
          ...Object.keys(orders).map((name) => ({
            ...hidden(name, '0'),
            title: orders[name]![0],
            ...tells('SortBatches'),
          })),
          listOf(request, batches),
        ]),
      ],
      cmdbuttons: [saveButton()],
    };
  },
  held: batchesIn,
  changed: (request, { batches }) => ({
    newbill: { groups: [group('batches', '', [listOf(request, batches)])] },
  }),
  save(request, { line, batches, taken, need }) {
    // Each batch is checked against its own stock first, and the message names the places of those
    // that take too much. Places and texts run in parallel: two places need two texts.
    const places = batches.flatMap(({ taken, stock }, place) => (taken > stock ? [place] : []));
    if (places.length) {
      const texts = places.map(() => '超过库存数量').join('|@@|');
      return run(request, call('ListView.SVR_ShowCellsVerifyInfo', 'ku', places.join(), 'num1', texts));
    }
    // Taking less is allowed: with 10 needed, 4 and 3 pass and leave 3 unassigned.
    if (taken > need) refuse('指定数量不能超过出库数量');
    // The map is replaced as a whole and leaves out zeros, so an empty map means that nothing is
    // assigned. No stock moves here.
    line.taken = new Map(batches.flatMap(({ name, taken }) => (taken ? [[name, taken]] : [])));
    return run(request, call('assignSuccess'));
  },
});

export const english = {
  指定数量: 'Assigned quantity',
  出库数量: 'Quantity out',
  有效期至: 'Valid until',
};
