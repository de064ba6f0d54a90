/** The folder in which an employee collects invoices: by camera, from the album or by hand. */
import type { Field, FieldOption, Group } from '../../src/shell/page-document.ts';
import { day } from '../company/dates.ts';
import { answer, call, run, saveButton } from '../framework/answers.ts';
import * as field from '../framework/fields.ts';
import { readonly, required, tells } from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { listPage, searched } from '../framework/list.ts';
import { type Page, type PageRequest, type Pages, refuse } from '../framework/page.ts';
import type { Entry } from '../home/home.ts';
import { type Folder, type Invoice, invoicesOf, kinds, notes, openAmount, titleOfKind } from './invoices.ts';

const place = 'sysn/uview/finace/Pages/MobilePhone/';
const here = `${place}NoteFolder/`;
/**
 * Ends with `ids=` so that an id can be appended directly. The form for a line asks whether
 * `fromtype` is there, and if so goes on to the claim after the last invoice instead of just
 * closing.
 */
const claims = `${place}Expenses/Reimbursement/ListAdd.ashx?fromtype=41008&ids=`;

// The invoices

const statusOf = (invoice: Invoice) =>
  openAmount(invoice) <= 0 ? '已报销' : invoice.claimed ? '部分报销' : '待报销';

/**
 * A name with its value, as the list sends its filters and settings.
 */
interface Condition {
  n: string;
  v?: string;
}

/** Those in the folder that is open. A keyword that is no filter comes on its own. */
function found(request: PageRequest): Invoice[] {
  // Without this condition, or with an empty value, the invoices of all folders are shown.
  const folder = request.json<Condition[]>('__SearchDatas')?.find(({ n }) => n === 'ListFolder')?.v;
  // Only the first entry counts. If nothing was sent, `mode` is undefined and no keyword is added.
  const [mode] = request.json<Condition[]>('__UrlAttributes') ?? [];
  const inFolder = invoicesOf(request.company).filter((one) => !folder || one.folder === Number(folder));
  // The keyword is read only in mode 0. It is looked for in the same texts as the list's own
  // search, seller and number.
  return searched(inFolder, wordsOf, mode?.v === '0' ? [request.text('searchKey')] : []);
}

/**
 * Must stay above `list`, which reads it while the module loads. `found` may stand before it,
 * since it runs only on a request.
 */
const wordsOf = ({ seller, number }: Invoice) => [seller, number];

const list = listPage<Invoice>({
  title: '我的票夹',
  rows: found,
  search: wordsOf,
  link: 'InvoiceContent.ashx?ord={@id}',
  columns: [
    { dbname: 'id', value: ({ id }) => id },
    { dbname: 'seller', caption: '销售方', value: ({ seller }) => seller },
    { dbname: 'kind', caption: '发票类型', value: ({ kind }) => titleOfKind(kind) },
    { dbname: 'date', caption: '开票日期', value: ({ date }) => date },
    { dbname: 'money', caption: '发票总额', value: ({ amount }) => amount },
    { dbname: 'status', caption: '报销状态', value: statusOf },
    {
      dbname: 'buttons',
      caption: 'bxBtn',
      // A text, as the cell holds JSON. The button is there as long as something is left to claim,
      // so also for 部分报销; otherwise the cell is empty.
      value: (invoice, request) =>
        openAmount(invoice) > 0
          ? JSON.stringify([{ text: '报销', url: request.address(claims + invoice.id) }])
          : '',
    },
  ],
  sort: ['date', 'money'],
  filters: [
    { dbname: 'type', title: '发票类型', value: ({ kind }) => kind, options: field.choices(kinds) },
    { dbname: 'day', title: '开票日期', value: ({ date }) => date, range: 'dates' },
  ],
  tools: [{ dbname: 'batch', title: '批量报销', url: here }],
});

const additions = ['票夹添加', '票夹管理', '拍照', '相册', '手动录入'];

/**
 * Read at each request, so that a folder just added can be chosen at once.
 */
const folderOptions = ({ company }: PageRequest): FieldOption[] => field.options(notes(company).folders);

const offers = (dbname: string, options: FieldOption[]): Field => ({ dbname, source: { options } });

const folder: Page = (request) => {
  const { query } = request;
  // Answered before the list is built, as the caller wants a verdict on the ticked ids and no
  // rows.
  if (query.get('__msgId') === 'BatchApply') return checked(request, query.get('ids') ?? '');
  const opened = list(request);
  // The list doesn't answer every request with a page. Only one that has a report gets the
  // choices; any other answer passes unchanged.
  if (typeof opened === 'object' && 'body' in opened && opened.body.report) {
    opened.body.report.searchs = [
      offers('ListFolder', folderOptions(request)),
      offers('TicketType', field.choices(kinds)),
      offers('ShowType', field.choices(additions)),
    ];
  }
  return opened;
};

/** Which of the ticked invoices can be claimed. */
function checked({ company }: PageRequest, ids: string) {
  // Numbers, because the ids of the invoices are numbers and `includes` doesn't convert.
  const wanted = ids.split(',').map(Number);
  const open = invoicesOf(company).filter((one) => wanted.includes(one.id) && openAmount(one) > 0);
  // Some may go on while others are held back: with 3 and 5 ticked and 5 claimed in full, `Msg` is
  // set and `Data` is 3. The order of ticking is kept.
  return {
    Msg: open.length < wanted.length ? '已报销的票据不能再次报销' : '',
    Data: wanted.filter((id) => open.some((one) => one.id === id)).join(','),
  };
}

// An invoice

/** What the server reads in a picture: the same picture always says the same. */
function readPicture(request: PageRequest, picture: number): Partial<Invoice> {
  // The kind is the one the user selected; the rest is worked out from the picture's number.
  // Picture 2 gives the number 26327142, the third seller and 86.4 + 27.4 = 113.8.
  const kind = Number(request.query.get('ticketid'));
  const sellers = ['清河电子商务有限公司', '云杉餐饮管理有限公司', '北站停车服务有限公司'];
  return {
    kind,
    picture,
    number: String(26320000 + picture * 3571),
    seller: sellers[picture % sellers.length],
    amount: Number((86.4 + picture * 13.7).toFixed(2)),
    date: day(-1),
  };
}

const rates = [0, 6, 13];

/**
 * The total includes the tax, so it is divided and not multiplied: 113 at 13 % is 100 plus 13 tax.
 * A rate of 0 gives 0.
 */
const taxOf = (amount: number, rate: number) => Number((amount - amount / (1 + rate / 100)).toFixed(2));

/**
 * On its own because `changed` in `add` sends just this field again.
 */
const taxField = (tax: number) => field.money('Tax', '税额', tax, readonly);

/**
 * Used for adding and for showing. `more` is spread last in each field and so wins over `required`
 * and `tells`; this is how `content` makes the whole group readonly.
 */
function invoiceGroup(
  request: PageRequest,
  invoice: Partial<Invoice> = {},
  more: Partial<Field> = {},
): Group {
  // The defaults fill only what is undefined, so an invoice that was only partly read still gives
  // a full form.
  const { kind = 1, number = '', seller = '', amount = '', tax = 0, date = day(0), picture } = invoice;
  const folders = folderOptions(request);
  // Without a picture, or without its file, the list is empty and the field is hidden.
  const stored = request.company.files.posted(String(picture ?? ''));
  return field.group('invoice', '发票信息', [
    field.select('InvoiceType', '发票类型', kind, field.choices(kinds), { ...required, ...more }),
    field.text('InvoiceNo', '发票号码', number, { ...required, ...more }),
    field.text('Seller', '销售方', seller, { ...required, ...more }),
    field.money('Money', '发票总额', amount, { ...required, ...tells('TaxChange'), ...more }),
    field.select(
      'TaxRate',
      '税率',
      0,
      rates.map((rate) => ({ n: `${rate}%`, v: rate })),
      { ...tells('TaxChange'), ...more },
    ),
    taxField(tax),
    field.date('InvoiceDate', '开票日期', date, { ...required, ...more }),
    field.select('Folder', '票夹', invoice.folder ?? folders[0]?.v ?? '', folders, { ...required, ...more }),
    field.field('picturebox', 'Picture', '发票图片', '', {
      ...readonly,
      files: stored,
      visible: stored.length > 0,
      nshow: stored.length > 0,
    }),
    field.hidden('fromDeviceType', ''),
    field.hidden('iscontinue', 0),
  ]);
}

const add = formPage({
  open(request) {
    // 0 when the address has no `imageid`: the invoice is then entered by hand and the form starts
    // empty.
    const picture = Number(request.query.get('imageid'));
    // 其他票据 can't be read from a picture, so the user gets a message instead of a form. By hand
    // this kind is allowed.
    if (picture && titleOfKind(Number(request.query.get('ticketid'))) === '其他票据')
      return answer(request, {}, call('ui.toast', '未能识别该票据，请更换发票类型'));
    const read = picture ? readPicture(request, picture) : {};
    return { title: '发票添加', groups: [invoiceGroup(request, read)], tools: [saveButton()] };
  },
  // Answers a change of total or rate. Just the tax goes back, so nothing else that was typed is
  // overwritten.
  changed: (request) => ({
    newbill: {
      groups: [field.group('', '', [taxField(taxOf(request.number('Money'), request.number('TaxRate')))])],
    },
  }),
  save(request) {
    const known = invoicesOf(request.company);
    const number = request.text('InvoiceNo');
    // The number must be unique, since the expense form finds an invoice by it. This comes before
    // anything is stored.
    if (known.some((one) => one.number === number))
      return run(request, call('SVR_ShowRightBottomInfo', 'InvoiceNo', '该发票已录入'));
    const amount = request.number('Money');
    // Also stops an amount that is no number.
    if (!(amount > 0)) refuse('发票总额必须大于0');
    // Put in front, so the newest comes first. The id is one above the highest, wherever that
    // stands in the list. `claimed` starts at 0, which makes the status 待报销.
    known.unshift({
      id: Math.max(...known.map(({ id }) => id)) + 1,
      folder: request.number('Folder'),
      kind: request.number('InvoiceType'),
      number,
      seller: request.text('Seller'),
      amount,
      tax: request.number('Tax'),
      date: request.text('InvoiceDate'),
      claimed: 0,
      picture: Number(request.query.get('imageid')) || undefined,
    });
    // Everything below is for a user who wants to enter another; the invoice is already stored by
    // now.
    if (!request.number('iscontinue')) return '保存成功';
    const told = call('ui.toast', '保存成功');
    const capture = request.text('fromDeviceType');
    // In this case the page stays open and gets an empty form. In the others the page is told the
    // value through `dealType` and then closes.
    if (capture === '2') return { newbill: { groups: [invoiceGroup(request)] }, scripttext: told };
    return run(request, told, call('dealType', capture), call('app.RefreshPage'), call('ui.close'));
  },
});

const content = formPage({
  open(request) {
    // Refused if the invoice isn't found, as an empty form would look like a real invoice.
    const invoice = request.named(invoicesOf(request.company)) ?? refuse('该发票已被删除');
    return { title: '发票详情', groups: [invoiceGroup(request, invoice, { ...readonly, notnull: 0 })] };
  },
});

// The folders

const folderForm = formPage({
  open(request) {
    // The folder may be named by the address or by the form. If neither finds one, the title is
    // empty and the same form adds a folder.
    const { title = '' } = request.named(notes(request.company).folders, 'fromId') ?? named(request) ?? {};
    return {
      title: title ? '票夹修改' : '票夹添加',
      groups: [
        field.group('folder', '票夹', [
          field.text('FolderName', '发票夹名称', title, required),
          field.hidden('fromId', request.text('fromId')),
        ]),
      ],
    };
  },
  save(request) {
    const { folders } = notes(request.company);
    const title = request.text('FolderName') || refuse('请填写发票夹名称');
    // Undefined for a new folder. The checks and the choice between renaming and adding depend on
    // it.
    const changed = named(request);
    // The folder itself is left out, so saving it under its old name is no conflict.
    if (folders.some((one) => one.title === title && one !== changed)) refuse('该发票夹已存在');
    // Only the title changes. Invoices refer to the id and so stay in their folder. A new folder
    // gets the highest id plus 1; the 0 among the numbers makes that 1 when there is no folder
    // yet.
    if (changed) changed.title = title;
    else folders.push({ id: Math.max(0, ...folders.map(({ id }) => id)) + 1, title });
    // The options are read after the change, so `updateFolder` gets the new title.
    return run(
      request,
      call('ui.toast', '保存成功'),
      call('updateFolder', 'ListFolder', folderOptions(request)),
      call('app.RefreshPage'),
      call('ui.close'),
    );
  },
});

const named = (request: PageRequest): Folder | undefined =>
  notes(request.company).folders.find(({ id }) => id === request.number('fromId'));

/**
 * Goes through the invoices at each call, as a folder keeps no count of its own.
 */
const isEmpty = ({ company }: PageRequest, { id }: Folder) =>
  !invoicesOf(company).some((one) => one.folder === id);

/**
 * `deletebtn` is 1 for an empty folder and 0 for one that holds invoices.
 */
const folderRows = listPage<Folder>({
  title: '票夹管理',
  rows: ({ company }) => notes(company).folders,
  search: ({ title }) => [title],
  columns: [
    { dbname: 'id', value: ({ id }) => id },
    { dbname: 'deletebtn', value: (one, request) => Number(isEmpty(request, one)) },
    { dbname: 'title', caption: '发票夹名称', value: ({ title }) => title },
  ],
});

const folderList: Page = (request) => {
  // Any other request is one for the rows.
  if (request.query.get('__msgid') !== 'DeleteFolder') return folderRows(request);
  const { folders } = notes(request.company);
  const deleted = request.named(folders, 'fromId');
  // Checked again although the rows already say it, since an invoice may have been added after
  // they were shown. A folder that is gone gets the same answer.
  if (!deleted || !isEmpty(request, deleted)) return { Code: 500, Msg: '发票夹内有发票，不能删除' };
  // Taken out of the company's own list, so pages that read the folders next no longer offer it.
  folders.splice(folders.indexOf(deleted), 1);
  return { Code: 200 };
};

export const pages: Pages = {
  [`${here}List.ashx`]: folder,
  [`${here}InvoiceAdd.ashx`]: add,
  [`${here}InvoiceContent.ashx`]: content,
  [`${here}FolderAdd.ashx`]: folderForm,
  [`${here}FolderList.ashx`]: folderList,
};

export const entries: Entry[] = [
  { title: '我的票夹', ico: 'invoice', subject: 'expenses', url: `${here}List.ashx` },
];

/**
 * Keys are the Chinese texts as the pages use them, so a changed text needs its key changed too.
 * 发票号码 is also in the table of the expenses; keep both translations the same.
 */
export const english = {
  我的票夹: 'My invoices',
  票夹: 'Folder',
  票夹添加: 'Add a folder',
  票夹修改: 'Change the folder',
  票夹管理: 'Manage folders',
  票据添加: 'Add an invoice',
  拍照: 'Take a photo',
  相册: 'Album',
  手动录入: 'Enter by hand',
  选择发票类型: 'Select the kind of invoice',
  发票夹: 'Invoices',
  报销单: 'Claims',
  发票夹名称: 'Name of the folder',
  开票日期: 'Issued',
  发票总额: 'Total',
  报销状态: 'Claim Status',
  待报销: 'Not claimed',
  部分报销: 'Partly claimed',
  已报销: 'Claimed',
  报销: 'Claim',
  批量报销: 'Claim several',
  请选择票据: 'Please tick invoices',
  已报销的票据不能再次报销: 'What has been claimed can not be claimed again',
  发票添加: 'Add an invoice form',
  发票详情: 'Invoice details',
  发票信息: 'Invoice',
  发票号码: 'Invoice number',
  发票图片: 'Picture',
  税率: 'Tax rate',
  税额: 'Tax',
  该发票已录入: 'This invoice is there already',
  发票总额必须大于0: 'The total must be above 0',
  该发票已被删除: 'This invoice has been deleted',
  请填写发票夹名称: 'Please enter a name',
  该发票夹已存在: 'There is a folder of this name',
  '发票夹内有发票，不能删除': 'The folder holds invoices and can not be deleted',
  '未能识别该票据，请更换发票类型': 'The picture can not be read as this kind',
  '识别成功，请检查修正': 'Read. Please check and correct',
  '图片上传失败，请重试': 'The picture has not arrived. Please try again',
  相机权限说明: 'Use of the camera',
  '便于您使用该功能拍照，用于识别票据信息录入': 'To photograph invoices and read them',
};
