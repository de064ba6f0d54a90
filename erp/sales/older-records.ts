/**
 * Sales, in the older server pages. `/?open=sysa/mobilephone/salesManage/contract/billlist.asp` lists the contracts, each
 * with a button that shares it; the customers and projects that nobody looks after are handed over on their cards
 * (`custom/list.asp?stype=pool` and `chance/list.asp?stype=pool`).
 */
import type { ToolButton } from '../../src/shell/page-document.ts';
import { day, daysUntil } from '../company/dates.ts';
import type { Contact, Partner } from '../company/partners.ts';
import { type Contract, notShared, type Project, type Repair, type Service } from '../company/sales.ts';
import { form } from '../framework/answers.ts';
import * as field from '../framework/fields.ts';
import { addButton, listPage } from '../framework/list.ts';
import { type Page, type Pages, refuse } from '../framework/page.ts';
import { tablePage } from '../framework/table.ts';
import type { Entry } from '../home/home.ts';
import { assignPage, sharePage } from './handing-over.ts';
import { repairForm, repairRefresh } from './repair-form.ts';

/** One address has several lists, which it tells apart by a parameter. */
const byType =
  (lists: Record<string, Page>): Page =>
  (request) =>
    (lists[request.query.get('stype') ?? ''] ?? lists[''])!(request);

/**
 * An amount as text for display, with two decimals and no grouping: 1234.5 becomes "￥1234.50".
 */
const money = (amount: number) => `￥${amount.toFixed(2)}`;

/** A button on a card, in the rows in which `opens` says so. */
const button = (text: string, url: string) => ({ text, url, action: '{@opens}' });

// Contracts

const contractCells = (contract: Contract) => ({
  title: contract.title,
  htid: contract.code,
  date1: contract.date,
  company: contract.customer.title,
  money1: money(contract.amount),
  seller: contract.seller.name,
  state: contract.state,
  approver: contract.state === '待审批' ? '总经办' : '',
  end: contract.end,
  left: `距离：${daysUntil(contract.end)}天`,
  UrgentType: Number(contract.state === '执行中' && daysUntil(contract.end) < 7),
  opens: '_url',
  ord: contract.id,
});

/**
 * The contract lists differ in their title, in the contracts they let through and in the fields of
 * the card; cells, search and link are common to them.
 */
const contractList = (title: string, isListed: (contract: Contract) => boolean, fields: object[]) =>
  tablePage<Contract>({
    title,
    rows: ({ company }) => company.sales.contracts.filter(isListed),
    // Both the customer's title and the seller's name are searched, even in the list whose card
    // does not show the seller.
    search: ({ title, code, customer, seller }) => [title, code, customer.title, seller.name],
    cells: contractCells,
    link: 'content.asp?ord={@ord}',
    fields,
  });

/**
 * The order counts: the list of contracts to approve takes the first two fields and the one at
 * index 3, the customer. A field inserted before that one would shift its choice.
 */
const ofContract = [
  { text: '{@title}' },
  { caption: '合同编号', text: '{@htid}' },
  { caption: '签订日期', text: '{@date1}' },
  { caption: '客户', text: '{@company}' },
  { caption: '合同金额', text: '{@money1}' },
];
/**
 * Its action is read from the cell `opens`, which `contractCells` fills with "_url" for each
 * contract.
 */
const share = button('共享', 'share.asp?ord={@ord}');

/**
 * The list under the empty key must exist, since `byType` falls back to it when `stype` is missing
 * or unknown. The list of contracts about to end takes those under way with 0 to 44 days left: one
 * that ends today is in it, one with 45 days left is not. The mark `UrgentType` in the cells has a
 * narrower bound, fewer than 7 days.
 */
const contracts = byType({
  '': contractList('合同', () => true, [
    ...ofContract,
    { text: '{@state}' },
    { caption: '销售人员', text: '{@seller}' },
    share,
    { text: '{@UrgentType}' },
  ]),
  wait: contractList('待审批合同', ({ state }) => state === '待审批', [
    ...ofContract.slice(0, 2),
    share,
    ofContract[3]!,
    { text: '{@state}' },
    { text: '{@approver}' },
  ]),
  ending: contractList(
    '即将到期合同',
    ({ end, state }) => state === '执行中' && daysUntil(end) >= 0 && daysUntil(end) < 45,
    [
      ...ofContract,
      { text: '{@seller}' },
      { caption: '到期日期', text: '{@end}' },
      { text: '{@left}' },
      share,
    ],
  ),
});

/**
 * The four steps up lead from `sysa/mobilephone/salesManage/contract/`, where the details page
 * lies, to the root. Moving that page to another depth would break these addresses.
 */
const STOCK_OUT = '../../../../sysn/view/store/kuout/MContractKuout.ashx';

const CHANGE = '../../../../sysn/view/sales/contract/ContractBill.ashx';
const APPROVE = '../../../../sysn/view/sales/contract/ContractApprove.ashx';

/** What can be done with a contract: nothing any more once it has ended. */
function toolsFor({ id, state }: Contract): ToolButton[] {
  // A button that opens a server page with the id of this contract as `ord`.
  const opening = (dbname: string, title: string, page: string) => ({
    dbname,
    title,
    cmdkey: '_url',
    url: `${page}?ord=${id}`,
  });
  const change = opening('edit', '修改', CHANGE);
  const board = { action: '_board', url: `../produce/pg-home?contractid=${id}` };
  // The record is typed by the contract's state, so a new state does not compile until its tools
  // are listed here, if only as an empty list.
  const tools: Record<Contract['state'], ToolButton[]> = {
    待审批: [opening('approve', '审批', APPROVE), change],
    审批退回: [change],
    执行中: [opening('kuout', '出库申请', STOCK_OUT), { dbname: 'board', title: '生产进度', ...board }],
    已完成: [],
  };
  return tools[state];
}

const contractDetails: Page = (request) => {
  // `refuse` does not return, so from here on there is a contract.
  const contract = request.named(request.company.sales.contracts) ?? refuse('该合同已被删除');
  const { way, staff } = contract.sharing;
  // The names come in the order of the company's staff, not in that of the choice, and an id that
  // no employee has is left out. With [5, 2] stored and employee 2 listed first, 2 is named first.
  const names = request.company.staff.filter(({ id }) => staff.includes(id)).map(({ name }) => name);
  return form(request, {
    title: '合同详情',
    uistate: 'details',
    value: contract.id,
    tools: toolsFor(contract),
    groups: [
      field.group('base', '基本信息', [
        field.text('title', '合同主题', contract.title),
        field.text('state', '状态', contract.state),
        field.text('htid', '合同编号', contract.code),
        field.text('company', '客户', contract.customer.title),
        field.text('money1', '合同金额', money(contract.amount)),
        field.text('date1', '签订日期', contract.date),
        field.text('end', '到期日期', contract.end),
        field.text('seller', '销售人员', contract.seller.name),
        field.text('shared', '共享给', way === '1' ? '所有用户' : names.join('、')),
      ]),
    ],
  });
};

// Customers and contacts

const customerCells = (customer: Partner, abandoned = '') => ({
  name: customer.title,
  state: customer.status,
  khid: customer.code,
  trade: customer.trade,
  contact: customer.contacts[0]?.name ?? '',
  post: customer.contacts[0]?.post ?? '',
  lxfs: customer.contacts[0]?.phone ?? '',
  address: customer.address,
  keeper: customer.keeper.name,
  abandoned,
  opens: '_url',
  ord: customer.id,
});

/**
 * The names of all contacts are searched, though a card shows the first one alone. A customer may
 * therefore be found by a name that is not on the card.
 */
const customerSearch = ({ title, code, contacts }: Partner) => [
  title,
  code,
  ...contacts.map(({ name }) => name),
];
/**
 * Used for customers and contacts alike, so the cells of both must give the customer's id as
 * `ord`. Both pages lie equally deep, which the four steps up rely on.
 */
const talks = '../../../../sysn/view/sales/customer/CustomerTalks.ashx?ord={@ord}';

/**
 * A customer is in one of these two lists: the pool is a map from customer to date, and the usual
 * list leaves out whoever is a key of it. The assign page below moves customers between them by
 * changing that map.
 */
const customers = byType({
  '': tablePage<Partner>({
    title: '客户列表',
    // The map is keyed by the customer objects themselves, so `has` needs the same object as in
    // `customers`; a copy with the same id would not be found.
    rows: ({ company: { customers, sales } }) => customers.filter((customer) => !sales.pool.has(customer)),
    search: customerSearch,
    // The function around `customerCells` matters: passed directly, it would get the request, the
    // second argument, as `abandoned`.
    cells: (customer) => customerCells(customer),
    link: talks,
    fields: [
      { text: '{@name}' },
      { text: '{@contact}' },
      { caption: '客户编号', text: '{@khid}' },
      { caption: '联系电话', text: '{@lxfs}' },
      { text: '{@post}' },
      { caption: '负责人', text: '{@keeper}' },
      { caption: '客户共享', text: '共享', url: 'share.asp?ord={@ord}', action: '{@opens}' },
    ],
  }),
  pool: tablePage<Partner>({
    title: '客户池',
    // A map keeps the order in which its keys were added, so the customer who has been in the pool
    // longest comes first unless the data is reordered elsewhere.
    rows: ({ company }) => [...company.sales.pool.keys()],
    search: customerSearch,
    // The value in the map is the date on which the customer was put into the pool; the card shows
    // it as `abandoned`.
    cells: (customer, { company }) => customerCells(customer, company.sales.pool.get(customer)),
    link: talks,
    fields: [
      { text: '{@name}' },
      { text: '{@state}' },
      { caption: '客户编号', text: '{@khid}' },
      { caption: '行业', text: '{@trade}' },
      { caption: '联系人', text: '{@contact}' },
      { text: '{@abandoned}' },
      { caption: '地址', text: '{@address}' },
      button('指派', 'assign.asp?ord={@ord}'),
    ],
  }),
});

const contacts = tablePage<Contact & { customer: Partner }>({
  title: '联系人',
  // One row for each contact, with its customer attached for the cells and the search. A customer
  // without contacts adds no row.
  rows: ({ company }) =>
    company.customers.flatMap((customer) => customer.contacts.map((contact) => ({ ...contact, customer }))),
  search: ({ name, phone, customer }) => [name, phone, customer.title],
  // `id` is that of the contact, while `ord` is that of the customer, because the link opens the
  // customer's talks.
  cells: ({ id, name, post, phone, customer }) => ({
    name,
    post,
    mobile: phone,
    company: customer.title,
    keeper: customer.keeper.name,
    id,
    ord: customer.id,
  }),
  link: talks,
  fields: [
    { text: '{@name}' },
    { text: '{@post}' },
    { caption: '手机', text: '{@mobile}' },
    { text: '{@company}' },
    { caption: '负责人', text: '{@keeper}' },
  ],
});

// Projects

const projectList = (title: string, isListed: (project: Project) => boolean, fields: object[]) =>
  tablePage<Project>({
    title,
    rows: ({ company }) => company.sales.projects.filter(isListed),
    // The keeper is not among the searched texts, as projects in the pool have none.
    search: ({ title, code, customer }) => [title, code, customer.title],
    // A project in the pool has no keeper, hence the empty text. `opens` serves the assign button,
    // which the pool's fields alone contain.
    cells: (project) => ({
      title: project.title,
      xmid: project.code,
      date1: project.date,
      company: project.customer.title,
      stage: project.stage,
      money1: money(project.amount),
      keeper: project.keeper?.name ?? '',
      opens: '_url',
      ord: project.id,
    }),
    fields,
  });

/**
 * The keeper alone decides on the list: a project with one is in the usual list, a project without
 * one in the pool. No second record has to be kept in step, unlike with the customers, whose pool
 * is a map of its own.
 */
const projects = byType({
  '': projectList('项目', ({ keeper }) => Boolean(keeper), [
    { text: '{@title}' },
    { text: '{@xmid}' },
    { text: '{@date1}' },
    { caption: '项目阶段', text: '{@stage}' },
    { caption: '预计金额', text: '{@money1}' },
    { text: '{@company}' },
    { caption: '负责人', text: '{@keeper}' },
  ]),
  pool: projectList('项目池', ({ keeper }) => !keeper, [
    { text: '{@title}' },
    { text: '{@xmid}' },
    { text: '{@stage}' },
    { caption: '预计金额', text: '{@money1}' },
    { text: '{@date1}' },
    { text: '{@company}' },
    {},
    button('指派', 'assign.asp?ord={@ord}'),
  ]),
});

// After the sale

const repairs = tablePage<Repair>({
  title: '维修单',
  // The rows are the company's own list, unfiltered, so a repair order added to it shows up at the
  // next request.
  rows: ({ company }) => company.sales.repairs,
  search: ({ title, code, customer }) => [title, code, customer.title],
  // The cells carry the id as `ord`, as elsewhere, but the link hands it on under the name
  // `repID`.
  cells: (repair) => ({
    title: repair.title,
    company: repair.customer.title,
    wxid: repair.code,
    state: repair.state,
    fault: repair.fault,
    engineer: repair.engineer.name,
    date1: repair.date,
    ord: repair.id,
  }),
  link: 'DealWith.asp?repID={@ord}',
  fields: [
    { text: '{@title}' },
    { text: '{@company}' },
    { caption: '维修编号', text: '{@wxid}' },
    { text: '{@state}' },
    { caption: '故障描述', text: '{@fault}' },
    {},
    { caption: '工程师', text: '{@engineer}' },
    { caption: '维修日期', text: '{@date1}' },
  ],
  tools: [addButton('DealAdd.asp')],
});

/**
 * These cards lead nowhere: there is neither a link nor a button, so the cells carry no id.
 */
const services = tablePage<Service>({
  title: '售后服务',
  rows: ({ company }) => company.sales.services,
  search: ({ title, code }) => [title, code],
  cells: (service) => ({
    title: service.title,
    kind: service.kind,
    shid: service.code,
    contact: service.contact.name,
    state: service.state,
    date1: service.date,
  }),
  fields: [
    { text: '{@title}' },
    { text: '{@kind}' },
    { caption: '服务编号', text: '{@shid}' },
    { caption: '联系人', text: '{@contact}' },
    { text: '{@state}' },
    { text: '{@date1}' },
  ],
});

/** What customers have asked for, to choose from. */
const requests = listPage<Service>({
  title: '受理单',
  // The same records as in the list of services above, but as columns with a `value` each instead
  // of cards with placeholders. The column `ord` has no caption; it carries the id of the record
  // chosen.
  rows: ({ company }) => company.sales.services,
  search: ({ title, code }) => [title, code],
  columns: [
    { dbname: 'title', caption: '主题', value: ({ title }) => title },
    { dbname: 'code', caption: '服务编号', value: ({ code }) => code },
    { dbname: 'date1', caption: '售后日期', value: ({ date }) => date },
    { dbname: 'ord', value: ({ id }) => id },
  ],
});

/**
 * Shared by the addresses below. The entries at the end spell their addresses out in full, so a
 * change here has to be made there too.
 */
const folder = 'sysa/mobilephone/salesManage/';

export const pages: Pages = {
  [`${folder}contract/billlist.asp`]: contracts,
  [`${folder}contract/content.asp`]: contractDetails,
  [`${folder}contract/share.asp`]: sharePage(
    '合同共享',
    ({ sales }, ord) => sales.contracts.find(({ id }) => id === ord)?.sharing,
  ),
  [`${folder}custom/list.asp`]: customers,
  [`${folder}custom/share.asp`]: sharePage('客户共享', ({ customers, sales: { shared } }, ord) => {
    // A customer's sharing is kept in the map `shared`, not on the customer as with contracts. An
    // unknown id gives undefined, which `sharePage` answers with a refusal.
    const customer = customers.find(({ id }) => id === ord);
    // The entry is made when first asked for, because `sharePage` changes the object it gets in
    // place and so needs one that the map holds. An existing entry must stay, or opening the form
    // would reset the sharing.
    if (customer && !shared.has(customer)) shared.set(customer, notShared());
    return customer && shared.get(customer);
  }),
  [`${folder}custom/assign.asp`]: assignPage(
    '客户指派',
    '放入客户池',
    ({ customers, sales }, ord, keeper) => {
      // Looked up before anything is changed, so an unknown customer leaves the pool as it was.
      const customer = customers.find(({ id }) => id === ord) ?? refuse('该客户不存在');
      // Nobody was chosen: the customer goes into the pool with the date of `day(0)`. The keeper
      // stays on the customer, whose card reads the keeper's name without a check. Setting a
      // customer who is already there renews the date but keeps the place in the order.
      if (!keeper) return void sales.pool.set(customer, day(0));
      customer.keeper = keeper;
      // Without this the customer would have a new keeper and still be missing from the usual
      // list. Deleting one who is not in the pool does nothing, so this also serves for a plain
      // change of keeper.
      sales.pool.delete(customer);
    },
  ),
  [`${folder}person/list.asp`]: contacts,
  [`${folder}chance/list.asp`]: projects,
  [`${folder}chance/assign.asp`]: assignPage('项目指派', '放入项目池', ({ sales }, ord, keeper) => {
    const project = sales.projects.find(({ id }) => id === ord) ?? refuse('该项目已被删除');
    // Undefined is stored as well; it is what puts the project into the pool.
    project.keeper = keeper;
  }),
  [`${folder}repair/deallist.asp`]: repairs,
  [`${folder}repair/DealAdd.asp`]: repairForm,
  [`${folder}repair/DealAdd_refresh.asp`]: repairRefresh,
  [`${folder}repair/list.asp`]: requests,
  [`${folder}service/list.asp`]: services,
};

/**
 * The entry for the project pool needs `stype=pool` in its address, as does the one for the
 * customer pool; without it `byType` would open the usual list.
 */
export const entries: Entry[] = [
  { title: '联系人', ico: 'person-add', url: 'sysa/mobilephone/salesManage/person/list.asp' },
  { title: '项目池', ico: 'project', url: 'sysa/mobilephone/salesManage/chance/list.asp?stype=pool' },
  { title: '受理单', ico: 'notice', subject: 'service', url: 'sysa/mobilephone/salesManage/repair/list.asp' },
  {
    title: '维修单',
    ico: 'equipment',
    subject: 'service',
    url: 'sysa/mobilephone/salesManage/repair/deallist.asp',
  },
  {
    title: '售后服务',
    ico: 'customer',
    subject: 'service',
    url: 'sysa/mobilephone/salesManage/service/list.asp',
  },
  {
    title: '合同',
    ico: 'contract',
    url: 'sysa/mobilephone/salesManage/contract/billlist.asp',
    // Counts the contracts in all states, as does the list that opens, whose test lets everything
    // through.
    count: ({ sales }) => sales.contracts.length,
    unit: '份',
  },
  {
    title: '客户池',
    ico: 'staff',
    url: 'sysa/mobilephone/salesManage/custom/list.asp?stype=pool',
    // The size of the map is the number of rows in the pool's list before any search.
    count: ({ sales }) => sales.pool.size,
    unit: '家',
  },
];

/**
 * The keys repeat the Chinese texts letter for letter, so a title changed above needs its key
 * changed here. The key with the colon is the beginning of the text in the cell `left`, which goes
 * on with a number.
 */
export const english = {
  待审批合同: 'Contracts to approve',
  即将到期合同: 'Contracts about to end',
  合同详情: 'Contract details',
  合同主题: 'Contract',
  合同金额: 'Contract amount',
  签订日期: 'Signed on',
  到期日期: 'Ends on',
  距离: 'Left',
  '距离：': 'Left: ',
  客户列表: 'Customer list',
  客户编号: 'Customer number',
  项目池: 'Project pool',
  维修单: 'Repair orders',
  维修编号: 'Repair number',
  维修日期: 'Repair date',
  售后服务: 'Services',
  售后日期: 'Service date',
  服务编号: 'Service number',
  共享给: 'Shared with',
  所有用户: 'everybody',
  指派: 'Assign',
  放入客户池: 'To the customer pool',
  放入项目池: 'To the project pool',
};
