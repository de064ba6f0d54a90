/**
 * The production of a contract is followed: its products, their dispatches to workshops and other companies, and the
 * processes of each. The work orders of the company belong to the newest contract under way, so that what is reported on
 * them shows here.
 */
import type { Company } from '../company/company.ts';
import { day, daysUntil } from '../company/dates.ts';
import type { Product } from '../company/products.ts';
import type { Contract } from '../company/sales.ts';
import type { Process } from '../company/work-orders.ts';
import { type Page, type PageRequest, type Pages, refuse } from '../framework/page.ts';
import { records } from '../framework/records.ts';
import type { Entry } from '../home/home.ts';

/**
 * Builds lines of products for the contracts, each with its dispatches, and answers the client's
 * questions about them. The lines come from tracked, which mixes the company's work orders with
 * dispatches made up by pastDispatch. A request names an action; service looks it up, and the
 * action picks its lines or dispatch by an id in the address. What is in stock, the standing and
 * the time left are not stored but worked out for each answer, from the processes and today's
 * distance to the end date.
 */
interface Dispatch {
  id: number;
  title: string;
  date: string;
  end: string;
  quantity: number;
  processes: Process[];
  /** Another company makes it, and says only how much it has brought. */
  isOutside: boolean;
  /**
   * Counts only for an outside dispatch, where finished reads it in place of the last process.
   */
  brought: number;
  isStopped: boolean;
}

/** A product that a contract is about. */
interface Line {
  id: number;
  contract: Contract;
  product: Product;
  quantity: number;
  /** What of it isn't in stock. */
  needed: number;
  /**
   * Can exceed the quantity, as the parts are rounded up and a work order is added on top.
   */
  planned: number;
  end: string;
  dispatches: Dispatch[];
}

const steps = ['下料', '粗加工', '精加工', '表面处理', '装配', '检验', '包装'];

/** A dispatch made some time ago: the first processes are done, the next one is under way. */
function pastDispatch(id: number, age: number, quantity: number, name: string): Dispatch {
  // Two processes are done for each step of age. With age 3 and quantity 60, places 0 to 5 have
  // let 60 pass and place 6 a third, 20. At places 1 and 4 one piece becomes scrap once they are
  // done, leaving 59 good. At age 4 all seven are done, and the last one has the full 60.
  const done = age * 2;
  const isOutside = id % 4 === 3;
  const processes = steps.map((title, place) => {
    const good = place < done ? quantity : place === done ? Math.floor(quantity / 3) : 0;
    const scrap = place % 3 === 1 && good === quantity ? 1 : 0;
    return { id: 0, title, good: good - scrap, rework: 0, scrap };
  });
  // Age 3 gives a start of day(-18) and an end of day(0); age 4 ends at day(-3), but is complete
  // by then if made in the workshop. An outside one of age 3 has brought 12, or its quantity if
  // that is less.
  return {
    id,
    title: `${name}派工（PG${String(id).padStart(5, '0')}）`,
    date: day(-age * 6),
    end: day(9 - age * 3),
    quantity,
    processes,
    isOutside,
    brought: isOutside ? Math.min(quantity, age * 4) : 0,
    isStopped: id % 11 === 10,
  };
}

const tracked = records(({ sales, workOrders, products }: Company) => {
  // At least one contract must be in this state, since its products are read below without a
  // check.
  const newest = sales.contracts.find(({ state }) => state === '执行中')!;
  // Runs on over all contracts, so the first made-up dispatch is 1001. GetWAInfo searches by this
  // id alone, so no two dispatches may share one, work orders included.
  let dispatchId = 1000;
  const lines: Line[] = [];
  const add = (contract: Contract, product: Product, quantity: number, count: number): Line => {
    // Rounded up so that the parts cover the quantity: 100 in 3 dispatches makes 34 each and 102
    // planned. A count of 0 is divided as 1 to avoid a division by zero.
    const part = Math.ceil(quantity / Math.max(count, 1));
    // Id and end depend on how many lines there are before this one is pushed: the first gets 1
    // and day(12), the fifth 5 and day(-4). Of a quantity of 63, 60 is needed; without dispatches
    // nothing is.
    const line: Line = {
      id: lines.length + 1,
      contract,
      product,
      quantity,
      needed: count ? quantity - (quantity % 5) : 0,
      planned: count ? part * count : 0,
      end: day(12 - lines.length * 4),
      dispatches: Array.from({ length: count }, (_, age) =>
        pastDispatch(++dispatchId, age % 5, part, product.title),
      ),
    };
    lines.push(line);
    return line;
  };

  for (const [place, { id, code, product, quantity, processes }] of workOrders.entries()) {
    // The second work order gets 22 further dispatches and the others 2, so its list can run over
    // several pages.
    const line = add(newest, product, quantity * 3, 2 + 20 * Number(place === 1));
    line.planned += quantity;
    // Put first in the list. The processes are the work order's own array, not a copy, so good and
    // scrap pieces recorded there count here at once; copying them would cut that tie.
    line.dispatches.unshift({
      id,
      title: `${product.title}派工（${code}）`,
      date: day(-1),
      end: day(id * 7),
      quantity,
      processes,
      isOutside: false,
      brought: 0,
      isStopped: false,
    });
  }
  const others = [...newest.left.keys(), ...products.slice(0, 6)];
  // The counts go round from 0 to 3, so the first and the fifth product have nothing to produce,
  // and the fourth has 105 in 3 dispatches of 35.
  others.forEach((product, place) => add(newest, product, 60 + place * 15, place % 4));
  for (const contract of sales.contracts) {
    if (contract === newest) continue;
    [...contract.left].forEach(([product, quantity], place) => add(contract, product, quantity, place));
  }
  return lines;
});

const sum = (numbers: number[]) => numbers.reduce((all, number) => all + number, 0);
/** What of a dispatch is in stock: what its last process has let pass. */
const finished = ({ isOutside, brought, processes }: Dispatch) =>
  isOutside ? brought : (processes[processes.length - 1]?.good ?? 0);
const inStock = ({ dispatches }: Line) => sum(dispatches.map(finished));
const percent = (part: number, whole: number) => Number(((part / whole) * 100).toFixed(1));

const timeLeft = (request: PageRequest, days: number) => {
  const { isChinese } = request.session;
  if (days < 0) return isChinese ? `超期${-days}天` : `${-days} days late`;
  return isChinese ? `剩余${days}天` : `${days} days left`;
};

/** How something stands to its deadline: the client's code for it, and the words. */
const deadline = (request: PageRequest, end: string, isDone: boolean): [code: number, text: string] => {
  // Being done outweighs the date, and the last day itself still counts as time left, with 0 days.
  const days = daysUntil(end);
  return isDone ? [2, '按期完成'] : [days < 0 ? 0 : 1, timeLeft(request, days)];
};

/** How far production is, likewise. */
function standing(end: string, done: number, wanted: number, isBegun: boolean): [code: number, text: string] {
  // The order decides: what is complete is never late, and what is late is called so even if it
  // hasn't begun. A wanted quantity of 0 would count as complete, so productRecord handles that
  // case itself.
  if (done >= wanted) return [4, '生产完成'];
  if (daysUntil(end) < 0) return [3, '超期生产'];
  return isBegun ? [2, '生产中'] : [1, '待生产'];
}

const linesOf = (request: PageRequest) => {
  const id = Number(request.query.get('contractid'));
  return tracked(request.company).filter(({ contract }) => contract.id === id);
};

/** A page of a list, as the client asks for it. */
function part<Row>({ query }: PageRequest, rows: Row[]) {
  // Pages count from 1: of 25 rows, page 2 at size 10 holds the 11th to the 20th, and there are 3
  // pages.
  const [index, size] = [Number(query.get('pageIndex')), Number(query.get('pageSize'))];
  return { rows: rows.slice((index - 1) * size, index * size), TotalPage: Math.ceil(rows.length / size) };
}

/**
 * Role is 2 only if there are dispatches and all are outside. The length is checked as well
 * because every is true for an empty list.
 */
function productRecord(request: PageRequest, line: Line) {
  const { needed, dispatches, end } = line;
  const done = inStock(line);
  const [DeadLineType, DeadLineText] = needed ? deadline(request, end, done >= needed) : [4, '无需生产'];
  const [Status, StatusText] = needed ? standing(end, done, needed, dispatches.length > 0) : [0, '未计划'];
  return {
    ProID: line.id,
    ProName: line.product.title,
    IsLink: dispatches.length > 0,
    DeadLineType,
    DeadLineText,
    Status,
    StatusText,
    ContractNum: line.quantity,
    NeedNum: needed,
    PlanNum: line.planned,
    AssginNum: sum(dispatches.map(({ quantity }) => quantity)),
    Role: dispatches.every(({ isOutside }) => isOutside) && dispatches.length ? 2 : 1,
    InNum: done,
  };
}

function dispatchRecord(request: PageRequest, { product }: Line, dispatch: Dispatch) {
  const { quantity, processes, end, isOutside } = dispatch;
  const done = finished(dispatch);
  const [ProduceStatus, ProduceStatusTxt] = standing(end, done, quantity, processes[0]!.good > 0);
  const [LeftDaysType, LeftDays] = deadline(request, end, done >= quantity);
  // The mean of what the processes have handled, scrap included. For 60 pieces with six processes
  // done and 20 at the last, it is 380 / 7, so Wgl is 90.5 while HarvestProc is 33.3.
  const share = sum(processes.map(({ good, scrap }) => good + scrap)) / processes.length;
  return {
    WAID: dispatch.id,
    PgTitle: dispatch.title,
    IsShowWgl: !isOutside,
    ProduceStatus,
    ProduceStatusTxt,
    ProName: product.title,
    ProBH: product.code,
    IsStop: dispatch.isStopped,
    type: isOutside ? 2 : 1,
    RkNum: done,
    NumMake: quantity,
    IsShowLeftDays: !dispatch.isStopped,
    LeftDaysType,
    LeftDays,
    HarvestProc: percent(done, quantity),
    Wgl: percent(share, quantity),
  };
}

const actions: Record<string, ((request: PageRequest) => object) | undefined> = {
  GetContractNumInfo(request) {
    const lines = linesOf(request);
    return {
      ContractName: lines[0]?.contract.title ?? '',
      IsShow: lines.length > 0,
      ContractList: {
        CPSL: lines.length,
        SXSL: sum(lines.map(({ quantity }) => quantity)),
        XCSL: sum(lines.map(({ needed }) => needed)),
      },
    };
  },
  GetContractProList(request) {
    const { rows, TotalPage } = part(request, linesOf(request));
    const PgInfo = rows.map((line) => productRecord(request, line));
    return { IsShow: rows.length > 0, PgInfo, TotalPage };
  },
  GetWAList(request) {
    const line = request.named(tracked(request.company), 'contractlistid') ?? refuse('该产品已被删除');
    const { rows, TotalPage } = part(request, line.dispatches);
    return { PgList: rows.map((dispatch) => dispatchRecord(request, line, dispatch)), TotalPage };
  },
  GetWAInfo(request) {
    const lines = tracked(request.company);
    const id = Number(request.query.get('waid'));
    // The address gives no contract, so all lines are searched; the line is needed too, for its
    // product.
    const line = lines.find(({ dispatches }) => dispatches.some((one) => one.id === id));
    const dispatch = line?.dispatches.find((one) => one.id === id);
    if (!line || !dispatch) return refuse('该派工单已被删除');
    const { product } = line;
    return {
      PgInfo: {
        PgTitle: dispatch.title,
        PgDate: dispatch.date,
        ProName: product.title,
        ProUnit: product.unit,
        RkNum: finished(dispatch),
        NumMake: dispatch.quantity,
        ProType: product.model,
        ProBH: product.code,
      },
      WPList: dispatch.processes.map(({ title, good, scrap }) => ({
        WPName: title,
        NumMake: dispatch.quantity,
        HgNum: good,
        BfNum: scrap,
      })),
    };
  },
};

const service: Page = (request) => ({
  Data: (actions[request.query.get('actionName') ?? ''] ?? refuse('不支持该操作'))(request),
});

export const pages: Pages = {
  'SYSN/json/sale/Contract/ContractBoardApp.ashx': service,
};

export const entries: Entry[] = [
  {
    title: '生产进度追踪',
    ico: 'moving',
    action: '_board',
    url: 'view/produce/pg-home?contractid=43&hasmodule=0',
  },
];

/**
 * The words from deadline and standing are keys here and must match to the letter. Those of
 * timeLeft hold a number, so it words them in both languages itself.
 */
export const english = {
  生产进度追踪: 'Follow production',
  合同生产进度追踪: 'Production of a contract',
  订单生产进度追踪: 'Production of an order',
  合同明细进度追踪: 'Production of the contract lines',
  派工进度追踪: 'Progress of a dispatch',
  生产明细: 'Production lines',
  生产进度: 'Production progress',
  请选择合同: 'Choose a contract',
  请选择订单: 'Choose an order',
  搜索: 'Search',
  合同数量: 'Contract quantity',
  订单数量: 'Order quantity',
  需产数量: 'To be produced',
  '合同数量/需生产数量': 'Contract quantity/to be produced',
  已下计划: 'Planned',
  已派工: 'Dispatched',
  已委外: 'Given out',
  '查看更多 >>': 'Show all >>',
  派工入库数量: 'Received',
  加工数量: 'Quantity',
  委外入库数量: 'Received from outside',
  委外数量: 'Given out',
  '(已终止)': '(stopped)',
  工期进度: 'Time',
  产量进度: 'Output',
  工序完成率: 'Processes',
  加工工序: 'Processes',
  型号: 'Model',
  编号: 'Number',
  第: 'No.',
  // Nothing in English; an empty text would not count.
  页: ' ',
  按期完成: 'in time',
  无需生产: 'in stock',
  未计划: 'not planned',
  待生产: 'to be produced',
  超期生产: 'late',
  生产完成: 'produced',
};
