import { beforeEach, expect, test, vi } from 'vitest';
import { completeChange } from '@/document/form-changes';
import { runCommand } from '@/frame/commands';
import { question } from '@/frame/fake-bill';
import { allRequests, lastRequest, readEnvelope } from '@/shell/fake-post';
import type { Cell, Field, PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { detailGroup, openEditor } from './fake-editor';
import { addHandlers } from './field-events';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

const columns = { id: {}, title: {} };
const rows = (letters: string): Cell[][] => [...letters].map((letter) => [letter, letter]);
const answer = (letters: string): PageDocument => ({
  header: {},
  body: { callback: { newbill: { groups: [detailGroup(columns, rows(letters))] } } },
});

const returned: Field[] = [
  { dbname: 'Company', value: 3 },
  { dbname: 'bz', value: 1 },
  {
    dbname: 'salediv',
    children: [
      { dbname: 'cateid', value: 0 },
      { dbname: 'selecttype', value: 1 },
    ],
  },
  { dbname: 'equipmentId', value: 'E&1' },
];

const opened = vi.fn();

function open() {
  const page = openEditor({ ord: 12, groups: [{ fields: returned }, detailGroup(columns, rows('a'))] });
  ui.CQVMLPageHandle = opened;
  page.registerProCb('picked');
  return page;
}

/** What was picked, as the page hears of it from another one. */
function tell(name: string, data?: unknown): void {
  for (const { msgid, fun } of app.MessagePoll.__evmsgfunStruct) {
    if (msgid === name) fun((data ?? null) as never);
  }
}

const shown = (page: ReturnType<typeof open>) =>
  page.detailList.map(({ infos }) => infos.pName.value).join('');

beforeEach(() => {
  vi.unstubAllGlobals();
  vi.mocked(post).mockReset().mockResolvedValue(answer('ab'));
  opened.mockReset().mockResolvedValue(true);
});

test('the list of products knows the rows that are there, and answers with new ones', async () => {
  const page = open();
  await page.sdAdd();
  expect(allRequests()[0]).toMatchObject({ cmdtxt: 'OnScanfChildrenRefresh', url: 'http://erp/page.ashx' });
  const products =
    'http://erp/sysa/mobilephone/salesManage/product/billlist.asp?fromtype=kuinbill' +
    '&company=3&invoiceType=&specialCompany=0&companyFromType=0';
  expect(lastRequest().url).toBe(products);
  expect(opened).toHaveBeenCalledWith(expect.anything(), `${products}&selectProCb=picked`);
  expect(shown(page)).toBe('a');

  tell('picked', 'b');
  await vi.waitFor(() => expect(shown(page)).toBe('ab'));
  // The next tap needn't wait.
  expect(lastRequest()).toMatchObject({ values: { addData: 'b' }, options: { unguarded: true } });
});

test('a tap that adds lines counts while a line is being deleted, and the list opens when that has gone', async () => {
  const page = open();
  let answerDeletion!: (reply: PageDocument) => void;
  vi.mocked(post).mockReturnValueOnce(new Promise((resolve) => (answerDeletion = resolve)));
  const deletes = { url: 'http://erp/page.ashx', envelope: '{}', button: {}, changesForm: true };
  void completeChange('deletion', () => runCommand(deletes, []));
  const { sdadd } = addHandlers(page);
  for (let tap = 0; tap < 2; tap++) sdadd!();
  expect(post).toHaveBeenCalledOnce();
  answerDeletion(answer('a'));
  await vi.waitFor(() => expect(opened).toHaveBeenCalledOnce());
});

test('when the rows of what was picked cannot be had, the user may have them fetched again', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const page = open();
  const ask = vi.spyOn(ui, 'confirm').mockResolvedValueOnce('confirm').mockResolvedValueOnce('cancel');
  const failure = Object.assign(new Error('offline'), { isAxiosError: true });
  vi.mocked(post).mockRejectedValueOnce(failure);
  tell('picked', 'b');
  await vi.waitFor(() => expect(shown(page)).toBe('ab'));

  // A page came in place of the rows.
  vi.mocked(post).mockResolvedValueOnce('<html>');
  tell('picked', 'c');
  await vi.waitFor(() => expect(ask).toHaveBeenCalledTimes(2));
  expect(post).toHaveBeenCalledTimes(3);
  expect(shown(page)).toBe('ab');
});

test('the server may ask before it adds what was picked', async () => {
  const page = open();
  const ask = vi.spyOn(ui, 'confirm').mockResolvedValueOnce('cancel').mockResolvedValueOnce('confirm');
  const asks = question('已添加过，继续吗？', 's1');
  vi.mocked(post).mockResolvedValueOnce(asks).mockResolvedValueOnce(asks);
  tell('picked', 'b');
  tell('picked', 'b');
  await vi.waitFor(() => expect(shown(page)).toBe('ab'));
  expect([ask.mock.calls.length, vi.mocked(post).mock.calls.length]).toEqual([2, 3]);
  expect(lastRequest().values).toMatchObject({ addData: 'b', sysbreakscriptitem_s1: '1' });
});

test('parts of the equipment are added as they are', async () => {
  const page = open();
  await page.bjAdd();
  expect(lastRequest().url).toBe('http://erp/appEquipment/structure?id=E%261');
  expect(opened.mock.lastCall![1]).toContain('&selectBjCb=pickedbj');
  tell('pickedbj', { sourceData: { row: ['c', 'c'] } });
  expect(shown(page)).toBe('ac');
  expect(post).toHaveBeenCalledOnce();
});

test('a return names its customer, currency and seller before its contracts are shown', async () => {
  const page = open();
  const toast = vi.spyOn(ui, 'toast');
  const [company, bz, sale] = page.bill.groups![0]!.fields as [Field, Field, Field];
  await page.htAdd();
  sale.children![0]!.value = 7;
  await page.htAdd();
  expect(lastRequest().url).toMatch(/fromtype=ContractthBill&flag=1&company=3&htcateid=7&bz=1$/);
  bz.value = '';
  await page.htAdd();
  company.value = '';
  await page.htAdd();
  expect(toast.mock.calls.flat()).toEqual(['请选择销售人员！', '请选择币种！', '请选择客户！']);
  expect(post).toHaveBeenCalledOnce();
});

test('a button may name a page of its own, which gets the values of the form', async () => {
  const page = open();
  await page.sdAdd({ url: '/SYSN/pick.ashx', NotExis: '1,2' });
  expect(lastRequest().url).toBe('http://erp/SYSN/pick.ashx');
  const [document, url] = opened.mock.lastCall!;
  expect(url).toBe('http://erp/SYSN/pick.ashx');
  expect(document).toMatchObject({ NotExis: '1,2', upPageParams: { Company: '3' } });
  tell('sd-select-product', '[{"id":"b"}]');
  await vi.waitFor(() => expect(shown(page)).toBe('ab'));
});

test('what was entered while the rows were on their way stands, also where the whole form follows from them', async () => {
  const page = open();
  vi.stubGlobal('addProductDetails', vi.fn());
  await page.sdSelect({ url: '/SYSN/pick.ashx' });
  const company = page.bill.groups![0]!.fields[0]!;
  vi.mocked(post).mockClear();
  vi.mocked(post).mockImplementation(async (_url, envelope) => {
    const value = readEnvelope(envelope).values.Company as string;
    company.value = 4;
    const { callback } = answer('ab').body!;
    callback!.newbill!.groups!.push({ fields: [{ dbname: 'Company', value }] });
    return { header: {}, body: { callback } };
  });
  tell('sd-select-product', '[{"id":"b"}]');
  await vi.waitFor(() => expect(shown(page)).toBe('ab'));
  expect(String(page.bill.groups![0]!.fields[0]!.value)).toBe('4');
});

test('the lines of a claim come from a list of their own, or from invoices', async () => {
  const page = open();
  vi.stubGlobal('dealBxData', vi.fn());
  await page.sdAdd({ url: 'x' });
  const folder = 'http://erp/SYSN/uview/finace/Pages/MobilePhone/Expenses/Reimbursement/';
  expect(lastRequest()).toMatchObject({ url: `${folder}ListAdd.ashx?Bxid=12`, model: 'Bill' });
  await page.scanAdd();
  expect(lastRequest()).toMatchObject({ url: `${folder}InvoiceSelect.ashx?Bxid=12`, model: 'report' });
});
