import type { Random } from './random.ts';
import { type Employee, fullName, mobile } from './staff.ts';

export interface Contact {
  id: number;
  name: string;
  post: string;
  phone: string;
}

/** A company that this one buys from or sells to. */
export interface Partner {
  id: number;
  code: string;
  title: string;
  /** What a supplier sells, or the trade of a customer. */
  trade: string;
  area: string;
  address: string;
  /** The employee who looks after it. */
  keeper: Employee;
  contacts: Contact[];
  currency: number;
  invoiceType: number;
  status: '正常' | '已停用';
  /** How a supplier is paid and sends its invoices; the numbers are those of the options on its form. */
  plans?: SupplierPlans;
  /** A short code by which it is found, too. */
  initials?: string;
}

export interface SupplierPlans {
  payment: number;
  reconciliation: number;
  invoice: number;
}

const names = [
  '岫川', '砚北', '禾屿', '泊原', '松漪', '澜枫', '梧溪', '鹤汀', '云苓', '砺石', '青麓', '栎阳',
  '沐屿', '凌沣', '柏舟', '映川', '朴山', '苇岸', '知砚', '霁野',
]; // prettier-ignore
const areas = ['江北工业园', '东湖开发区', '临港新城', '西岭镇', '南渡物流园', '高桥科技园'];
const goods = ['紧固件', '传动科技', '机电设备', '线缆', '自动化', '流体控制', '五金工具', '包装制品'];
const trades = ['装备制造', '食品机械', '新能源', '轨道交通', '工程安装', '物流设备', '医疗器械'];

function createPartners(
  count: number,
  code: string,
  kinds: string[],
  keepers: Employee[],
  random: Random,
): Partner[] {
  return Array.from({ length: count }, (_, index) => {
    const trade = kinds[index % kinds.length]!;
    const area = random.pick(areas);
    return {
      id: index + 1,
      code: `${code}${String(index + 1).padStart(4, '0')}`,
      title: `${names[(index * 7) % names.length]}${trade}${index < names.length ? '有限公司' : '厂'}`,
      trade,
      area,
      address: `${area}${random.whole(1, 9)}号路${random.whole(10, 199)}号`,
      keeper: random.pick(keepers),
      contacts: Array.from({ length: random.whole(1, 3) }, (_, place) => ({
        id: (index + 1) * 10 + place,
        name: fullName(random),
        post: place ? '业务员' : '销售经理',
        phone: mobile(2000 + index * 3 + place),
      })),
      currency: index % 11 === 10 ? 2 : 1,
      invoiceType: (index % 3) + 1,
      status: index % 17 === 16 ? '已停用' : '正常',
    };
  });
}

export const createSuppliers = (buyers: Employee[], random: Random) =>
  createPartners(40, 'GYS', goods, buyers, random);

export const createCustomers = (sellers: Employee[], random: Random) =>
  createPartners(60, 'KH', trades, sellers, random);

export const english = {
  已停用: 'No longer used',
};
