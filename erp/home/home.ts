/** The home, and a page for each subject with all that it has. */
import type { icons } from '../../build/pictures/icons.mjs';
import type { Company } from '../company/company.ts';
import type { OrderState } from '../company/orders.ts';
import { answer } from '../framework/answers.ts';
import type { Pages } from '../framework/page.ts';

type KeysOf<Group> = Group extends Group ? keyof Group : never;
/** The client has these pictures. */
export type Picture = KeysOf<(typeof icons)[keyof typeof icons]>;

/** A row on the page of a subject. */
export interface Entry {
  title: string;
  ico: Picture;
  /** A server page below the application's root. */
  url: string;
  /** It opens the tracking of production, by what its address says. */
  action?: '_board';
  /** The subject that it goes under, if that isn't the one of its folder. */
  subject?: string;
  /** How many records there are, and the word for them. */
  count?(company: Company): number;
  unit?: string;
}

/**
 * In this order, three in a row: trade, store, production, sites, money, office. They go by the names of their folders;
 * entries name the others. Those that have no entries aren't shown.
 */
const subjects: Record<string, [title: string, ico: Picture]> = {
  purchase: ['采购', 'purchase'],
  sales: ['销售', 'sales'],
  service: ['售后', 'message'],

  stock: ['库存', 'warehouse'],
  stocktaking: ['盘点', 'stocktaking'],
  packing: ['包装', 'packing'],

  production: ['生产', 'production'],
  reporting: ['报工', 'task'],
  quality: ['质检', 'quality'],

  engineering: ['工程', 'project'],
  site: ['施工', 'engineering'],
  equipment: ['设备', 'equipment'],

  finance: ['财务', 'finance'],
  expenses: ['费用', 'expense'],
  statistics: ['统计', 'analysis'],

  office: ['办公', 'notice'],
  schedule: ['日程', 'schedule'],
  attendance: ['考勤', 'attendance'],

  samples: ['示例', 'draft'],
};

const address = 'sysn/view/mobilephone/home.ashx';

const tile = (title: string, ico: Picture, url: string, number = 0) => ({
  title,
  ico,
  url,
  number,
  icotype: 'comico',
});

/** A subject with a single entry needs no page of its own. */
const subjectTile = (name: string, entries: Entry[]) =>
  tile(...subjects[name]!, entries.length > 1 ? `${address}?subject=${name}` : entries[0]!.url);

const list = 'sysn/view/store/caigou/CaiGouList.ashx';
const customers = 'sysn/view/sales/customer/CustomerList.ashx';
const products = 'sysa/mobilephone/salesManage/product/billlist.asp';

function home(company: Company, subjectTiles: ReturnType<typeof tile>[]) {
  /** The orders in some states, with their number. */
  const orders = (title: string, ico: Picture, ...states: OrderState[]) =>
    tile(
      title,
      ico,
      `${list}?state=${encodeURIComponent(states.join())}`,
      company.orders.filter(({ state }) => states.includes(state)).length,
    );
  const addCustomer = 'sysn/view/sales/customer/CustomerAdd.ashx';

  return {
    title: company.title,
    caption: company.title,
    tools: [],
    header: {
      uitype: 'icos',
      // A scanned business card fills the first entry for a company, and the second for a person.
      icos: [
        tile('单位客户', 'customer-add', addCustomer),
        tile('个人客户', 'person-add', `${addCustomer}?kind=person`),
        tile('名片扫描', 'card-scan', 'script:App_Sys'),
        orders('待审批', 'approval', '待审批'),
      ],
    },
    areas: [
      {
        uitype: 'icos',
        icos: [
          { ...tile('采购单', 'purchase-order', list), icotype: 'longico' },
          {
            ...tile('采购添加', 'purchase-add', 'sysn/view/store/caigou/caigoubill.ashx'),
            icotype: 'longico',
          },
        ],
      },
      {
        uitype: 'icos',
        icos: [
          orders('采购草稿', 'draft', '草稿'),
          orders('审批退回', 'returned', '审批退回'),
          orders('待收货', 'receiving', '审批通过', '部分收货'),
        ],
      },
      { uitype: 'icos', icos: subjectTiles },
    ],
    footer: {
      icos: [
        tile('首页', 'home', 'script:Home'),
        tile('供应商', 'supplier', 'sysn/view/store/supplier/supplierlist.ashx'),
        tile('客户', 'customer', customers),
        tile('产品', 'product', products),
      ],
    },
  };
}

/** In the order of their titles, so what is about the same things stands together. */
const subjectHome = (title: string, company: Company, entries: Entry[]) => ({
  title,
  caption: title,
  areas: [
    {
      uitype: 'list',
      rowitem: entries
        .toSorted((one, other) => one.title.localeCompare(other.title, 'zh'))
        .map(({ count, ...entry }) => ({ ...entry, number: count?.(company) ?? 0 })),
    },
  ],
});

/** The home, for the entries that each subject has. */
export function homePages(entries: Map<string, Entry[]>): Pages {
  const unknown = [...entries.keys()].find((name) => !(name in subjects));
  if (unknown) throw new Error(`erp/home/home.ts doesn't say what the subject "${unknown}" is called`);
  const names = Object.keys(subjects).filter((name) => entries.has(name));
  const tiles = names.map((name) => subjectTile(name, entries.get(name)!));
  return {
    [address]: (request) => {
      const { company, query } = request;
      const name = query.get('subject') ?? '';
      const own = entries.get(name);
      const chome = own ? subjectHome(subjects[name]![0], company, own) : home(company, tiles);
      return answer(request, { model: 'chome', action: 'init', chome });
    },
  };
}

export const english = {
  处: 'sites',
  种: 'kinds',
  库存: 'Stock',
  生产: 'Production',
  销售: 'Sales',
  售后: 'Service',
  工程: 'Engineering',
  施工: 'Sites',
  财务: 'Finance',
  费用: 'Expenses',
  日程: 'Calendar',
  考勤: 'Attendance',
  统计: 'Statistics',
  示例: 'Samples',
  单位客户: 'New company',
  个人客户: 'New person',
  名片扫描: 'Scan card',
  采购草稿: 'Drafts',
  采购: 'Purchase',
  份: 'contracts',
  家: 'companies',
};
