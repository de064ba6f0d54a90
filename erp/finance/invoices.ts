/** Invoices that employees have collected in folders, until they are claimed. */
import type { Company } from '../company/company.ts';
import { day } from '../company/dates.ts';
import { answer } from '../framework/answers.ts';
import type { Page, Pages } from '../framework/page.ts';
import { records } from '../framework/records.ts';

export interface Invoice {
  id: number;
  folder: number;
  /** Counted from 1. */
  kind: number;
  number: string;
  seller: string;
  amount: number;
  tax: number;
  date: string;
  /** What of the amount has been claimed. */
  claimed: number;
  /** The number of its picture. */
  picture?: number;
}

export interface Folder {
  id: number;
  title: string;
}

export const kinds = ['增值税普通发票', '增值税电子普通发票', '火车票', '出租车发票', '其他票据'];
export const titleOfKind = (kind: number) => kinds[kind - 1] ?? '';

const invoice = (id: number, folder: number, kind: number, seller: string, amount: number, claimed = 0) => ({
  id,
  folder,
  kind,
  number: String(26310000 + id * 117),
  seller,
  amount,
  tax: 0,
  date: day(-id),
  claimed,
});

export const notes = records(() => ({
  folders: [
    { id: 1, title: '差旅' },
    { id: 2, title: '办公' },
  ] as Folder[],
  invoices: [
    invoice(1, 1, 3, '华东铁路客运有限公司', 553.5),
    invoice(2, 1, 1, '湖滨商务酒店', 876),
    invoice(3, 1, 4, '安行出租汽车服务有限公司', 47.3),
    invoice(4, 2, 2, '明信办公用品商行', 129.9),
    invoice(5, 2, 1, '远山会务服务有限公司', 2400, 1500),
    invoice(6, 2, 2, '速达快递有限公司', 36, 36),
  ] as Invoice[],
}));

export const invoicesOf = (company: Company): Invoice[] => notes(company).invoices;
export const openAmount = ({ amount, claimed }: Invoice) => Number((amount - claimed).toFixed(2));

/** A claim has been filed with an amount of an invoice. */
export function claimInvoice(company: Company, number: string, amount: number): void {
  const claimed = invoicesOf(company).find((one) => one.number === number);
  if (claimed) claimed.claimed = Math.min(claimed.amount, claimed.claimed + amount);
}

/** The invoices that can be claimed, in their folders. A claim opens them with its "选择发票". */
const select: Page = (request) => {
  const key = request.text('searchKey');
  const { folders, invoices } = notes(request.company);
  const found = folders.flatMap(({ id, title }) => {
    const open = invoices.filter(
      (one) => one.folder === id && openAmount(one) > 0 && one.seller.includes(key),
    );
    if (!open.length) return [];
    return {
      name: title,
      amount: open.reduce((sum, one) => sum + openAmount(one), 0),
      invoices: open.map((one) => ({
        id: one.id,
        seller: one.seller,
        amount: openAmount(one),
        invoicetype: titleOfKind(one.kind),
        invoicedate: one.date,
      })),
    };
  });
  if (request.command) return found as never;
  return answer(request, {
    model: 'report',
    action: 'init',
    report: {
      id: '',
      title: '选择发票',
      caption: '选择发票',
      sstabs: [{ url: JSON.stringify(found) }],
      searchs: [{ dbname: 'searchKey', title: '关键字' }],
    },
  });
};

export const pages: Pages = {
  'sysn/uview/finace/Pages/MobilePhone/Expenses/Reimbursement/InvoiceSelect.ashx': select,
};

export const english = {
  差旅: 'Travel',
  办公: 'Office',
  火车票: 'Train ticket',
  出租车发票: 'Taxi receipt',
  增值税电子普通发票: 'Electronic VAT invoice',
  其他票据: 'Other receipt',
};
