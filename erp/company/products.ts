import { refuse } from '../framework/page.ts';
import type { Shape } from '../framework/pictures.ts';

/** A quantity from `from` on, below `to`, costs `price` each. */
export interface Step {
  from: number;
  to: number;
  price: number;
}

/** What the company has agreed on a product's price. */
export interface PriceScheme {
  taxIncluded: boolean;
  invoiceType: number;
  fixed: number;
  steps: Step[];
}

export interface Product {
  id: number;
  /** The code that people read. */
  code: string;
  /** The code that scanners read. */
  barcode: string;
  title: string;
  model: string;
  unit: string;
  category: string;
  shape: Shape;
  /** The list price without tax. */
  price: number;
  scheme?: PriceScheme;
}

type Entry = [title: string, model: string, unit: string, price: number];

const catalogue: [category: string, shape: Shape, entries: Entry[]][] = [
  [
    '紧固件',
    'bolt',
    [
      ['内六角圆柱头螺栓', 'M8×40', '个', 0.68],
      ['六角法兰面螺母', 'M10', '个', 0.42],
      ['弹簧垫圈', 'M12', '个', 0.12],
      ['十字槽自攻螺钉', '4.2×19', '个', 0.09],
      ['膨胀锚栓', 'M10×80', '个', 1.85],
      ['不锈钢抽芯铆钉', '4×12', '个', 0.16],
    ],
  ],
  [
    '轴承',
    'bearing',
    [
      ['深沟球轴承', '6204-2RS', '套', 11.5],
      ['圆锥滚子轴承', '30206', '套', 26.8],
      ['推力球轴承', '51108', '套', 18.6],
      ['带座外球面轴承', 'UCP205', '套', 32],
      ['直线轴承', 'LM16UU', '套', 14.2],
      ['冲压外圈滚针轴承', 'HK2016', '套', 7.9],
    ],
  ],
  [
    '电机',
    'motor',
    [
      ['三相异步电动机', '1.5kW 4极', '台', 685],
      ['交流伺服电机', '400W', '台', 1280],
      ['两相步进电机', '57机座', '台', 168],
      ['微型减速电机', '90W 1:30', '台', 320],
      ['直流无刷电机', '24V 150W', '台', 236],
      ['变频调速电机', '3kW', '台', 1460],
    ],
  ],
  [
    '线缆',
    'cable',
    [
      ['铜芯护套电缆', '3×2.5mm²', '米', 8.6],
      ['屏蔽控制电缆', '6×0.5mm²', '米', 5.4],
      ['高柔性拖链电缆', '4×1.5mm²', '米', 12.8],
      ['六类网络双绞线', '305米/箱', '箱', 620],
      ['单芯接线', '1.5mm²', '米', 1.35],
      ['光纤跳线', 'LC-LC 3m', '根', 24],
    ],
  ],
  [
    '传感器',
    'sensor',
    [
      ['电感式接近开关', 'M12 PNP', '个', 46],
      ['对射式光电开关', '5m', '个', 88],
      ['压力变送器', '0–1.6MPa', '个', 265],
      ['铂电阻温度传感器', 'PT100', '个', 38],
      ['旋转编码器', '1000线', '个', 176],
      ['浮球液位开关', '侧装', '个', 54],
    ],
  ],
  [
    '阀门',
    'valve',
    [
      ['不锈钢球阀', 'DN25', '个', 78],
      ['二位五通电磁阀', '24V', '个', 96],
      ['法兰截止阀', 'DN40', '个', 138],
      ['单向阀', 'DN20', '个', 42],
      ['气体减压阀', 'G1/2', '个', 115],
      ['对夹式蝶阀', 'DN80', '个', 205],
    ],
  ],
  [
    '液压气动',
    'cylinder',
    [
      ['标准气缸', '63×100', '支', 148],
      ['双作用液压缸', '50×200', '支', 860],
      ['气源处理三联件', 'G1/4', '套', 126],
      ['高压油管总成', '1m', '根', 58],
      ['气管快速接头', 'G1/4', '个', 9.8],
      ['外啮合齿轮泵', '16mL/r', '台', 640],
    ],
  ],
  [
    '工具',
    'tool',
    [
      ['套筒扳手组', '46件', '套', 268],
      ['直柄麻花钻头', 'φ8', '支', 6.5],
      ['数显卡尺', '150mm', '把', 98],
      ['硬质合金刀片', '10片/盒', '盒', 185],
      ['角磨切割片', '125mm', '片', 3.6],
      ['预置式扭力扳手', '20–100N·m', '把', 420],
    ],
  ],
  [
    '包装材料',
    'box',
    [
      ['五层瓦楞纸箱', '600×400×400', '个', 7.8],
      ['拉伸缠绕膜', '500mm', '卷', 36],
      ['珍珠棉护角', '50×50', '个', 0.9],
      ['川字木托盘', '1200×1000', '个', 88],
      ['透明封箱胶带', '60mm', '卷', 4.2],
      ['防震气泡袋', '300×400', '个', 0.35],
    ],
  ],
  [
    '电控元件',
    'board',
    [
      ['可编程控制器', '16点', '台', 780],
      ['工业触摸屏', '7寸', '台', 560],
      ['通用变频器', '2.2kW', '台', 890],
      ['导轨开关电源', '24V 10A', '个', 108],
      ['中间继电器', '24V 2组', '个', 12.6],
      ['塑壳断路器', '3P 32A', '个', 48],
    ],
  ],
];

export const categories = catalogue.map(([category]) => category);

export function createProducts(): Product[] {
  return catalogue
    .flatMap(([category, shape, entries]) =>
      entries.map(([title, model, unit, price]) => ({ category, shape, title, model, unit, price })),
    )
    .map((product, index) => ({
      ...product,
      id: index + 1,
      code: `YX-${10001 + index}`,
      barcode: barcode(index + 1),
      scheme: scheme(product.price, index),
    }));
}

interface Catalogue {
  products: Product[];
}

/** The product that was scanned, or whose number somebody has typed. */
export const productByCode = ({ products }: Catalogue, code: string): Product =>
  products.find((one) => one.barcode === code || one.code === code) ?? refuse(`没有登记的条码：${code}`);

/** The product of a line that the client has posted. */
export const productById = ({ products }: Catalogue, id: unknown): Product =>
  products.find((one) => one.id === Number(id)) ?? refuse('产品已不存在');

/** Codes that begin with 2 are a company's own. */
function barcode(id: number): string {
  const digits = `2006800${String(id).padStart(5, '0')}`;
  const sum = [...digits].reduce((sum, digit, place) => sum + Number(digit) * (place % 2 ? 3 : 1), 0);
  return digits + ((10 - (sum % 10)) % 10);
}

/** Two products in five have prices by quantity, one has a fixed price without tax, the others have none. */
function scheme(price: number, index: number): PriceScheme | undefined {
  const cents = (share: number) => Math.max(0.01, Math.round(price * share * 100) / 100);
  const steps = (full: number) => [
    { from: 0, to: 100, price: cents(full) },
    { from: 100, to: 500, price: cents(full * 0.95) },
    { from: 500, to: 1000000, price: cents(full * 0.9) },
  ];
  switch (index % 5) {
    case 0:
    case 2:
      return { taxIncluded: true, invoiceType: 1, fixed: cents(1.13), steps: steps(1.13) };
    case 3:
      return { taxIncluded: false, invoiceType: 1, fixed: cents(0.98), steps: [] };
    default:
      return undefined;
  }
}

export const english = {
  套: 'sets',
  米: 'm',
  台: 'units',
  支: 'pcs',
  根: 'pcs',
  把: 'pcs',
  片: 'pcs',
  卷: 'rolls',
  盒: 'packs',
  产品已不存在: 'There is no such product any more',
};
