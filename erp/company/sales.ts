/** What the company sells, and what comes before and after a sale. */
import { day } from './dates.ts';
import type { Contact, Partner } from './partners.ts';
import { priceFor, round } from './prices.ts';
import type { Product } from './products.ts';
import type { Random } from './random.ts';
import type { Employee } from './staff.ts';

/** With whom a record is shared: with nobody, with everybody, or with these colleagues. */
export interface Sharing {
  way: '0' | '1' | '2';
  staff: number[];
}

export const notShared = (): Sharing => ({ way: '2', staff: [] });

interface Deal {
  id: number;
  code: string;
  title: string;
  customer: Partner;
  date: string;
}

/** A part of what a customer pays for a contract, and when. */
export interface Instalment {
  share: number;
  due: string;
}

export interface Contract extends Deal {
  product: Product;
  sharing: Sharing;
  seller: Employee;
  amount: number;
  instalments: Instalment[];
  /** What the customer still gets. */
  left: Map<Product, number>;
  /** The day on which it ends. */
  end: string;
  state: '待审批' | '审批退回' | '执行中' | '已完成';
}

export interface Project extends Deal {
  /** Nobody looks after a project in the pool. */
  keeper?: Employee;
  stage: string;
  amount: number;
}

export interface Repair extends Deal {
  product: Product;
  fault: string;
  engineer: Employee;
  state: '待处理' | '维修中' | '已完成';
}

export interface Service extends Deal {
  contact: Contact;
  kind: string;
  state: '待处理' | '已完成';
}

const stages = ['初步接触', '方案报价', '商务谈判', '合同签订'];
const faults = ['运行时有异响', '无法启动', '温度过高', '表面划伤', '尺寸超差'];
const services = ['安装指导', '使用培训', '定期回访', '投诉处理'];

interface Parts {
  customers: Partner[];
  products: Product[];
  sellers: Employee[];
  engineers: Employee[];
}

const costOf = (goods: Map<Product, number>) =>
  round([...goods].reduce((sum, [product, count]) => sum + priceFor(product, count).price * count, 0));

/** Newest first. */
export function createSales({ customers, products, sellers, engineers }: Parts, random: Random) {
  const deals = (count: number, letters: string, pace: number) =>
    Array.from({ length: count }, (_, age) => ({
      id: count - age,
      code: `${letters}${String(count - age).padStart(4, '0')}`,
      customer: random.pick(customers),
      date: day(-age * pace),
    }));

  const contracts = deals(48, 'HT', 5).map((deal, age): Contract => {
    const product = random.pick(products);
    const others = [5, 11].map((step) => products[(products.indexOf(product) + step) % products.length]!);
    const left = new Map([product, ...others].map((one, place) => [one, 40 - 12 * place]));
    const amount = random.whole(20, 900) * 100;
    return {
      ...deal,
      title: `${product.title}供货合同`,
      product,
      left,
      sharing: notShared(),
      seller: deal.customer.keeper,
      // The form that changes a contract shows what its goods cost.
      amount: age < 5 ? costOf(left) : amount,
      instalments: [0.3, 0.7].map((share, place) => ({ share, due: day(place * 30 + 5 - age) })),
      end: day(120 - age * 5),
      state: age < 5 ? '待审批' : age < 30 ? '执行中' : '已完成',
    };
  });
  const projects = deals(26, 'XM', 4).map((deal, age): Project => ({
    ...deal,
    title: `${deal.customer.trade}${random.pick(['产线改造', '年度采购', '新厂配套'])}项目`,
    keeper: age % 4 === 3 ? undefined : random.pick(sellers),
    stage: stages[Math.min(3, Math.floor(age / 6))]!,
    amount: random.whole(5, 200) * 1000,
  }));
  const repairs = deals(18, 'WX', 3).map((deal, age): Repair => {
    const product = random.pick(products);
    return {
      ...deal,
      title: `${product.title}维修`,
      product,
      fault: random.pick(faults),
      engineer: random.pick(engineers),
      state: age < 4 ? '待处理' : age < 9 ? '维修中' : '已完成',
    };
  });
  const visits = deals(22, 'SH', 3).map((deal, age): Service => {
    const kind = random.pick(services);
    return {
      ...deal,
      title: `${deal.customer.title}${kind}`,
      contact: deal.customer.contacts[0]!,
      kind,
      state: age < 6 ? '待处理' : '已完成',
    };
  });
  return {
    contracts,
    projects,
    repairs,
    services: visits,
    /** Customers whom nobody looks after any more, with the day since when. */
    pool: new Map(customers.slice(3, 12).map((customer, place) => [customer, day(-place * 2 - 1)])),
    /** With whom customers are shared. */
    shared: new Map<Partner, Sharing>(),
  };
}

export const english = {
  执行中: 'Under way',
  已完成: 'Done',
  待处理: 'To do',
  维修中: 'Being repaired',
  项目: 'Projects',
};
