/** Quotations to customers, which a manager approves. */
import type { Company } from '../company/company.ts';
import { day } from '../company/dates.ts';
import type { Partner } from '../company/partners.ts';
import type { Employee } from '../company/staff.ts';
import { askForDecision, message, places } from '../framework/answers.ts';
import { info, listToRead, recordToRead } from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import { readonly } from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { inMarkup } from '../framework/language.ts';
import { addButton, listPage, placed } from '../framework/list.ts';
import { type Page, type PageRequest, type Pages, refuse } from '../framework/page.ts';
import { records } from '../framework/records.ts';
import type { Entry } from '../home/home.ts';
import { type ContractLine, finalPrice } from './contract-lines.ts';

/**
 * Keeps the quotations of a company, lists them, shows one in full and records a manager's
 * decision. The list starts from the sales projects beyond first contact, and addQuotation puts
 * new ones at its front. Every quotation added there waits for approval, and approve moves it on
 * once, to approved or sent back. The list, the details page, the approval page and the count on
 * the home entry all read the same records.
 */
interface Quotation {
  id: number;
  code: string;
  title: string;
  customer: Partner;
  seller: Employee;
  /**
   * The amount agreed after any concession, so it may be lower than the sum of the lines.
   */
  amount: number;
  /** Of those that were written here. */
  lines?: ContractLine[];
  date: string;
  /**
   * Only the first state can still change; approve refuses the other two.
   */
  state: '待审批' | '审批通过' | '审批退回';
}

/**
 * Pads to four digits without cutting longer ids: 7 gives BJ0007 and 12345 gives BJ12345.
 */
const codeOf = (id: number) => `BJ${String(id).padStart(4, '0')}`;

/** At first, there is one for each project that has come that far. */
const quotations = records(({ sales }: Company) =>
  sales.projects
    .filter(({ stage }) => stage !== '初步接触')
    .map(({ id, title, customer, keeper, amount, date }, age): Quotation => ({
      id,
      code: codeOf(id),
      title: `${title}报价`,
      customer,
      seller: keeper ?? customer.keeper,
      amount,
      date,
      state: age < 3 ? '待审批' : age % 7 === 5 ? '审批退回' : '审批通过',
    })),
);

export function addQuotation(
  company: Company,
  more: Pick<Quotation, 'title' | 'customer' | 'amount' | 'lines'>,
): void {
  const all = quotations(company);
  // One above the highest id, not the length plus one: the first quotations take their ids from
  // projects, and those filtered out leave gaps. With ids 2, 5 and 9 the next is 10.
  const id = Math.max(...all.map((one) => one.id)) + 1;
  // The fixed values follow the spread, so they win over anything of the same name in it. The
  // front place shows the newest first.
  all.unshift({ ...more, id, code: codeOf(id), seller: company.user, date: day(0), state: '待审批' });
}

/**
 * Both the details and the approval start here, so a quotation that can't be found gets the same
 * refusal on either page.
 */
const quotationOf = (request: PageRequest) =>
  request.named(quotations(request.company)) ?? refuse('该报价已被删除');

const folder = 'sysn/view/sales/price/';

/**
 * The link sits inside a row that has a link of its own. Stopping the event keeps a tap on it from
 * reaching the row, which would open the details as well.
 */
const approvalLink = (request: PageRequest, { id, state }: Quotation) =>
  state === '待审批'
    ? `<a onclick="event.stopPropagation();app.OpenUrl('PriceApprove.ashx?ord=${id}',1)">${inMarkup(request, '审批')}</a>`
    : '';

const list = listPage<Quotation>({
  title: '报价',
  rows: ({ company }) => quotations(company),
  search: ({ code, title, customer }) => [code, title, customer.title],
  tools: [addButton('Price.ashx')],
  link: 'PriceDetails.ashx?ord={@ord}',
  columns: placed<Quotation>({
    0: { dbname: 'title', caption: '报价主题', value: ({ title }) => title },
    1: {
      dbname: 'seller',
      caption: '销售人员',
      value: ({ seller }) => seller.name,
    },
    2: {
      dbname: 'customer',
      caption: '客户',
      value: ({ customer }) => customer.title,
      more: { mobileui: { linkurl: '../customer/CustomerTalks.ashx?ord={@company}' } },
    },
    3: { dbname: 'code', caption: '报价编号', value: ({ code }) => code },
    4: { dbname: 'money', caption: '报价总额', value: ({ amount }) => amount.toFixed(places.money) },
    5: { dbname: 'state', caption: '审批状态', value: ({ state }) => state },
    6: { dbname: 'date', caption: '报价日期', value: ({ date }) => date },
    7: { dbname: 'approval', caption: '审批', value: (one, request) => approvalLink(request, one) },
    8: { dbname: 'ord', value: ({ id }) => id },
    9: { dbname: 'company', value: ({ customer }) => customer.id },
  }),
});

/**
 * For reading only: quantity and unit are joined into one text, unlike on the form, where the
 * quantity is an input.
 */
const columns = [
  info<ContractLine>('title', '产品名称', ({ product }) => product.title),
  info<ContractLine>('num1', '数量', ({ quantity, product }) => `${quantity} ${product.unit}`),
  info<ContractLine>('priceAfterTax', '折后单价', (line) => finalPrice(line).toFixed(places.money)),
];

const details = formPage({
  open(request) {
    const { id, code, title, customer, amount, lines } = quotationOf(request);
    const form = recordToRead('报价详情', id, [
      field.text('title', '报价主题', title, readonly),
      field.text('code', '报价编号', code, readonly),
      field.text('customer', '客户', customer.title, readonly),
      field.money('money', '报价总额', amount.toFixed(places.money), readonly),
    ]);
    // Quotations made from projects have no lines, so their page ends after the main fields.
    if (lines)
      form.groups.push(field.group('details', '报价明细', [listToRead('pricelist', columns, lines)]));
    return form;
  },
});

const approve: Page = (request) => {
  const quotation = quotationOf(request);
  // Stands before the question and before the change, so a page left open can't decide a second
  // time.
  if (quotation.state !== '待审批') return refuse('该报价已审批');
  // The first visit brings no result and gets the question; the answer returns to this same page
  // with one.
  if (!request.has('result')) return askForDecision(request);
  // Any result other than 1 sends the quotation back.
  quotation.state = request.number('result') === 1 ? '审批通过' : '审批退回';
  return message(request, '审批成功', { target: 'self' });
};

export const pages: Pages = {
  [`${folder}PriceMobileList.ashx`]: list,
  [`${folder}PriceDetails.ashx`]: details,
  [`${folder}PriceApprove.ashx`]: approve,
};

export const entries: Entry[] = [
  {
    title: '报价',
    ico: 'quotation',
    url: `${folder}PriceMobileList.ashx`,
    // Counts every quotation, whatever its state.
    count: (company) => quotations(company).length,
    unit: '条',
  },
];

export const english = {
  报价: 'Quotations',
  报价主题: 'Subject',
  报价编号: 'Number',
  报价总额: 'Total',
  报价日期: 'Quoted on',
  报价详情: 'Quotation',
  该报价已审批: 'This quotation has been dealt with',
};
