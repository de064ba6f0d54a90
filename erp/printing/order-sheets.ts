import type { Company } from '../company/company.ts';
import { lineTotal, type OrderLine, orderTotal, type PurchaseOrder, unitPrice } from '../company/orders.ts';
import { line, type Mark, paper, text } from '../framework/sheets.ts';

export interface Template {
  Id: number;
  Title: string;
  /** What stands at the top of the sheets. */
  name: string;
  /** Leaves out what the goods cost. */
  withoutPrices?: boolean;
  /** Sheets for both sides, each of whom keeps one. */
  copies?: string[];
}

export const templates: Template[] = [
  { Id: 1, Title: '采购单（一份）', name: '采购单' },
  { Id: 2, Title: '采购合同（一式两份）', name: '采购合同', copies: ['采购方留存', '供货方留存'] },
  { Id: 3, Title: '收货清单（不含价格）', name: '收货清单', withoutPrices: true },
];

const margin = 48;
const right = paper.width - margin;
const rowHeight = 24;
/** Where both sides sign on the last sheet. */
export const signatures = 730;
const rowsOnSheet = 20;

const short = (content: string, length: number) =>
  content.length > length ? `${content.slice(0, length - 1)}…` : content;

/** An order on paper. */
export function orderSheets(order: PurchaseOrder, company: Company, template: Template): Mark[][] {
  const { name, copies = [''] } = template;
  const count = Math.max(1, Math.ceil(order.lines.length / rowsOnSheet));
  return copies.flatMap((copy) =>
    Array.from({ length: count }, (_, index) => {
      const lines = order.lines.slice(index * rowsOnSheet, (index + 1) * rowsOnSheet);
      const isLast = index === count - 1;
      return [
        text(company.title, paper.width / 2, 64, { size: 18, at: 'middle' }),
        text(name, paper.width / 2, 90, { size: 14, at: 'middle' }),
        text(copy, right, 90, { at: 'end' }),
        ...head(order),
        ...table(lines, template),
        ...(isLast ? foot(order, template, 196 + lines.length * rowHeight) : []),
        text(`${index + 1} / ${count}`, paper.width / 2, paper.height - 30, { size: 9, at: 'middle' }),
      ];
    }),
  );
}

const head = ({ code, date, supplier, buyer }: PurchaseOrder): Mark[] => [
  text(`编号：${code}`, margin, 120),
  text(`日期：${date}`, right, 120, { at: 'end' }),
  text(`供应商：${supplier?.title ?? ''}`, margin, 140),
  text(`采购人员：${buyer.name}`, right, 140, { at: 'end' }),
];

const columns = [300, 360, 430, right];

function table(lines: OrderLine[], { withoutPrices }: Template): Mark[] {
  const row = (y: number, name: string, ...cells: string[]) => [
    text(name, margin, y),
    ...cells
      .slice(0, withoutPrices ? 2 : 4)
      .map((cell, index) => text(cell, columns[index]!, y, { at: 'end' })),
    line(margin, y + 8, right - margin),
  ];
  return [
    ...row(172, '产品', '数量', '单位', '单价', '金额'),
    ...lines.flatMap((one, index) =>
      row(
        172 + (index + 1) * rowHeight,
        short(one.product.title, 18),
        String(one.quantity),
        one.product.unit,
        unitPrice(one).toFixed(2),
        lineTotal(one).toFixed(2),
      ),
    ),
  ];
}

const foot = (order: PurchaseOrder, { withoutPrices }: Template, y: number): Mark[] => [
  ...(withoutPrices
    ? []
    : [text(`合计：${orderTotal(order).toFixed(2)}`, right, y, { size: 12, at: 'end' })]),
  text('采购方（盖章）：', margin, signatures),
  text(withoutPrices ? '收货人（签字）：' : '供货方（盖章）：', 330, signatures),
];
