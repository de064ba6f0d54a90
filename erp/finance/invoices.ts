/**
 * Invoices that an employee may claim. A claim for expenses opens them with its "选择发票";
 * `/?open=SYSN/uview/finace/Pages/MobilePhone/Expenses/Reimbursement/InvoiceSelect.ashx?Bxid=1` does so directly.
 */
import { day } from '../company/dates.ts';
import { answer } from '../framework/answers.ts';
import type { Page, Pages } from '../framework/page.ts';

const invoice = (id: number, seller: string, amount: number, invoicetype: string) => ({
  id,
  seller,
  amount,
  invoicetype,
  invoicedate: day(-id),
});

const folders = [
  {
    name: '差旅',
    invoices: [
      invoice(1, '华东铁路客运有限公司', 553.5, '火车票'),
      invoice(2, '湖滨商务酒店', 876, '增值税普通发票'),
      invoice(3, '安行出租汽车服务有限公司', 47.3, '出租车发票'),
    ],
  },
  { name: '办公', invoices: [invoice(4, '明信办公用品商行', 129.9, '增值税电子普通发票')] },
];

/** All invoices that there are. */
export const invoices = folders.flatMap(({ invoices }) => invoices);

const select: Page = (request) => {
  const key = request.text('searchKey');
  const list = folders.map((folder) => {
    const found = folder.invoices.filter(({ seller }) => seller.includes(key));
    return { ...folder, invoices: found, amount: found.reduce((sum, { amount }) => sum + amount, 0) };
  });
  const found = list.filter(({ invoices }) => invoices.length);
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

const folder = 'sysn/uview/finace/Pages/MobilePhone/Expenses/Reimbursement/';

export const pages: Pages = {
  [`${folder}InvoiceSelect.ashx`]: select,
};

export const english = {
  差旅: 'Travel',
  办公: 'Office',
  火车票: 'Train ticket',
  出租车发票: 'Taxi receipt',
  增值税电子普通发票: 'Electronic VAT invoice',
};
