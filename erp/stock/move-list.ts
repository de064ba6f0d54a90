/*
 * Lists the moves of stock between warehouses, shows one of them for reading and takes its goods
 * in on arrival. The pages share the move objects of the company, and a move's state decides which
 * step its row offers. The row's link carries the id as "ord", by which the other two pages find
 * the move. Receiving changes the state and the stock, and then has the client refresh.
 */
import { day } from '../company/dates.ts';
import { moveStates, type StockMove } from '../company/moves.ts';
import { call, form, run } from '../framework/answers.ts';
import { group, readonly, text } from '../framework/fields.ts';
import { listPage } from '../framework/list.ts';
import { type Page, type PageRequest, type Pages, refuse } from '../framework/page.ts';
import type { Entry } from '../home/home.ts';

const folder = 'sysn/view/stock/Pages/KuMoveManage/';

/** What may be done with a move, and the page for it. */
const stepOf: Partial<Record<StockMove['state'], [title: string, page: string]>> = {
  调拨中: ['调拨入库', 'KuMoveIn'],
  待审批: ['审批', 'KuMoveApplyApprove'],
};

/**
 * The "State" column sends the place of the state in moveStates, and the arrival column depends on
 * that number being 2. A new order in that array would therefore change when the arrival date
 * shows.
 */
const moveList = listPage<StockMove>({
  title: '库存调拨',
  rows: ({ company }) => company.moves,
  // The keyword is looked for in these texts, so a move can be found by either warehouse or by its
  // applicant.
  search: ({ title, code, from, to, applicant }) => [title, code, from.title, to.title, applicant.name],
  columns: [
    { dbname: 'Title', caption: '调拨主题', value: ({ title }) => title },
    { dbname: 'UserName', caption: '申请人', value: ({ applicant }) => applicant.name },
    { dbname: 'Code', caption: '调拨编号', value: ({ code }) => code },
    { dbname: 'FromStore', caption: '调出仓库', value: ({ from }) => from.title },
    { dbname: 'ToStore', caption: '调入仓库', value: ({ to }) => to.title },
    { dbname: 'Num', caption: '调拨数量', value: ({ quantity, product }) => `${quantity}${product.unit}` },
    { dbname: 'Date', caption: '调拨日期', value: ({ date }) => date },
    { dbname: 'Arrival', caption: '调入日期', value: ({ arrival }) => arrival, when: '@State==2' },
    { dbname: 'Complete1Name', caption: '调拨状态', value: ({ state }) => state },
    {
      dbname: 'opeart',
      caption: '操作',
      // States without a step give an empty cell. The check also makes the lookups after it sound,
      // since stepOf covers only some states.
      value: ({ id, state }) =>
        state in stepOf
          ? JSON.stringify({ text: stepOf[state]![0], url: `${stepOf[state]![1]}.ashx?ord=${id}` })
          : '',
    },
    { dbname: 'State', value: ({ state }) => moveStates.indexOf(state) },
    { dbname: 'ID', value: ({ id }) => id },
    // What a field that holds several moves shows of them.
    { dbname: 'title', value: ({ title }) => title },
  ],
  link: 'KuMove.ashx?ord={@ID}',
  tools: [
    { dbname: 'accurate', title: '精确调拨', cmdkey: '_url', url: 'KuMoveAccurateAdd.ashx' },
    { dbname: 'summary', title: '汇总调拨', cmdkey: '_url', url: 'KuMoveSummaryAdd.ashx' },
    { dbname: 'apply', title: '调拨申请', cmdkey: '_url', url: 'KuMoveApplyAdd.ashx' },
  ],
  sort: ['Date'],
});

/**
 * A missing "ord" turns into 0 and is refused like any other number that no move has.
 */
const moveOf = ({ company, query }: PageRequest) =>
  company.moves.find(({ id }) => id === Number(query.get('ord'))) ?? refuse('该调拨单不存在');

/** A move, for reading. */
const movePage: Page = (request) => {
  const { title, code, from, to, applicant, product, quantity, date, arrival, state } = moveOf(request);
  const texts = [
    ['调拨主题', title],
    ['调拨编号', code],
    ['调出仓库', from.title],
    ['调入仓库', to.title],
    ['产品名称', product.title],
    ['调拨数量', `${quantity}${product.unit}`],
    ['申请人', applicant.name],
    ['调拨日期', date],
    ['调入日期', arrival],
    ['调拨状态', state],
  ] as const;
  // The fields are named by their place, from text0 to text9. They are for display only, so
  // nothing depends on the names staying with their values.
  const fields = texts.map(([title, value], place) => text(`text${place}`, title, value, readonly));
  return form(request, { title: '库存调拨', groups: [group('base', '基本信息', fields)] });
};

/** The goods have arrived. */
const receiveMove: Page = (request) => {
  const move = moveOf(request);
  // Only a move under way can be received. Because the state changes below, a second call stops
  // here and the goods aren't added twice.
  if (move.state !== '调拨中') return refuse('该调拨单已处理');
  Object.assign(move, { state: '已调入', arrival: day(0) });
  // Adds to the receiving warehouse only. The stock of the one that sent the goods isn't touched
  // in this step.
  request.company.stock.add(move.product, move.to, move.quantity);
  return run(request, call('ui.toast', '调拨入库成功'), call('app.RefreshPage'));
};

export const pages: Pages = {
  [`${folder}KuMoveList.ashx`]: moveList,
  [`${folder}KuMove.ashx`]: movePage,
  [`${folder}KuMoveIn.ashx`]: receiveMove,
};

export const entries: Entry[] = [
  {
    title: '库存调拨',
    ico: 'moving',
    url: 'sysn/view/stock/Pages/KuMoveManage/KuMoveList.ashx',
    // Counts all moves, including those that have already arrived.
    count: ({ moves }) => moves.length,
    unit: '单',
  },
];

export const english = {
  调拨主题: 'Subject of the move',
  调拨数量: 'Quantity',
  调入日期: 'Arrived on',
  调拨状态: 'Status of the move',
  调拨入库成功: 'Taken in successfully',
  该调拨单不存在: 'There is no such move',
};
