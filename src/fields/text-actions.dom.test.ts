/*
 * Exercises what text fields offer besides typing, from the address chooser to the pages for
 * serial numbers, on a fake form. Before each test open() builds a new form, sets the host's and
 * the page's addresses and makes post answer with an empty document; show() then puts a
 * TextControl on that form. A test runs the field's button or open(), plays the other side with
 * form.answer or a captured callback, and checks the field's record, the form's other fields or
 * the page that was asked for. The form is shared, so a test that needs other fields or page data
 * calls open() again before show().
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { fakeCard } from '@/document/fake-card';
import { lastRequest } from '@/shell/fake-post';
import type { Field } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { currentWindow } from '@/shell/surface';
import { edit, type FakeForm, openFakeForm } from './fake-form';
import { TextControl } from './text-control';
import type { TextRecord } from './text-kinds';

// Only post is replaced; the module's other exports stay real. Vitest hoists this call above the
// imports, so the actions under test get the mock too.
vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

const posted = vi.mocked(post);
let form: FakeForm;

/**
 * The two addresses are what later expectations build on: "../ExpressOrderScan.ashx" seen from
 * view/store/bill.ashx becomes view/ExpressOrderScan.ashx. A bill in the page argument would
 * replace the one made from the fields.
 */
function open(fields: Field[] = [], page: PageRoot = {}): void {
  form = openFakeForm({}, { bill: { groups: [{ title: '基本信息', fields }] }, ...page });
  window.host!.storage.setItem('hosturl', 'http://erp/app/sysa');
  currentWindow()!.qvml!.url = 'http://erp/app/sysn/view/store/bill.ashx';
  posted.mockReset().mockResolvedValue({ header: {}, body: {} });
}
beforeEach(() => open());

const show = (field: TextRecord, place = {}) => form.show(TextControl, field, place);
const values = () => newApp!.bill!.groups![0]!.fields.map(({ value }) => value);
/**
 * Runs the poll by hand, so that the message has been dealt with before the next line checks its
 * effect.
 */
function send(name: string, data: unknown): void {
  app.sendMessage(name, data);
  app.MessagePoll.TryRecSystemMessage();
}

it('an address brings along where it lies; an unreadable one leaves all as it is', () => {
  open([{ id: 'lat' }, { dbname: 'Longitude' }]);
  const field = show({ dbname: 'address', value: '旧' });
  // The first answer is no JSON, the second has no address; both end in the same toast before the
  // record is touched.
  for (const answer of ['nowhere', '{}']) {
    field.button!.run(field);
    form.answer(answer);
  }
  const failure = '获取位置出错，请重新选择';
  expect([field.datas.value, form.toasts()]).toEqual(['旧', [failure, failure]]);
  field.button!.run(field);
  form.answer('{"address":"星湖街328号","lat":31.2,"lng":120.7}');
  expect(field.datas).toMatchObject({ value: '星湖街328号', text: '星湖街328号', lat: '31.2' });
  // One field is found by its id, the other by its dbname; the numbers 31.2 and 120.7 arrive as
  // strings.
  expect(values()).toEqual(['31.2', '120.7']);
});

it('a contact is told to the form, which takes the number', () => {
  const field = show({ dbname: 'Receiver' });
  const emit = vi.spyOn(field, 'emit');
  field.button!.run(field);
  form.answer('{"userName":"林晓燕","phoneNumber":"139"}');
  expect(field.datas.value).toBe('林晓燕');
  expect(emit).toHaveBeenCalledWith('listcallback', { Receiver: '林晓燕', Mobile: '139' });
});

it('the pinyin code follows a name', async () => {
  open([{ id: 'pym' }]);
  // Two texts are typed, so two lookups start; the code of the later one must be what stays. It
  // arrives asynchronously, hence the waiting.
  edit(show({ title: '姓名' }), '陈', '陈建');
  await vi.waitFor(() => expect(values()).toEqual(['chenjian']), { timeout: 5000 });
});

it('a scan button in the unit starts the scan that it names', async () => {
  const camera = vi.spyOn(window, 'LoadBillScanfBox').mockReturnValue();
  const parcel = show({ unit: '<a onclick="getIntoExpressOrderScanfPage()">扫</a>' });
  await parcel.button!.run(parcel);
  expect(posted.mock.lastCall![0]).toBe('http://erp/app/sysn/view/ExpressOrderScan.ashx');
  // The second argument is the callback for a scanned code; calling it stands in for the camera.
  camera.mock.lastCall![1]!('SF1001');
  expect(parcel.datas).toMatchObject({ value: 'SF1001', text: 'SF1001' });

  const scan = (window.getIntoCkScanfPage = vi.fn());
  const pack = show({ dbname: 'PackCode', unit: '<a onclick="getIntoCkScanfPage(this,1)">扫</a>' });
  pack.button!.run(pack);
  // The arguments come from the markup "(this,1)": an object with the record takes the place of
  // "this", and 1 arrives as a number.
  expect(scan).toHaveBeenCalledWith({ datas: pack.datas, scanEvent: '' }, 1);
  expect(show({ ...pack.datas, display: 'readonly' }).button).toBeUndefined();
});

it('the subject of a purchase leads to its document, also where it is only shown', async () => {
  const opened = (ui.CQVMLPageHandle = vi.fn());
  const field = show({ dbname: 'CaigouTitle', canjump: 1, jumpurl: '/buy.asp?ord=1', display: 'readonly' });
  // The tap works although the field is readonly, because this kind leads on. For the same reason
  // the plain text is the value, here empty, and not the text.
  expect([field.opens, field.plainText]).toEqual([true, '']);
  await field.open();
  expect(opened.mock.lastCall![1]).toBe('http://erp/app/sysa/buy.asp?ord=1');
});

const autocomplete = { barico: true, barevent: { callback: 'url:Xlh.ashx?ck=@[ck]&ord=@ord' } };

/** Opens the page of a field's serial numbers; gives what it is told. */
async function openSerials(field: TextControl) {
  // The reset drops earlier calls, so lastCall belongs to this open(). When no page was created
  // the fallbacks below give undefined members instead of throwing.
  const create = vi.spyOn(window.host!.webview, 'create').mockReset();
  await field.open();
  const [page, , , extras] = create.mock.lastCall ?? [];
  const { qvml, xlhUrl } = (extras ?? {}) as { qvml?: { body: { bill: object } }; xlhUrl?: string };
  const { serialData } = (qvml?.body.bill ?? {}) as { serialData?: Record<string, unknown> };
  return { page, xlhUrl, serialData };
}

it('serial numbers are chosen from the stock of the row, as many as its quantity', async () => {
  const list: Field = {
    uitype: 'listview',
    listview: { headers: [{ dbname: 'ord' }, { dbname: 'xlh' }], rows: [[7, 'S1']] },
  };
  const card = fakeCard({ ord: 7 });
  card.infos.pNum = { dbname: 'num1', value: '2.00' };
  open([{ dbname: 'ck', value: 3 }, list], {
    detailList: [card],
    lvwData: list,
    topbar: { topbarTitle: '直接出库' },
  });
  const field = show({ dbname: 'xlh', value: 'S1', autocomplete }, { index: 0 });
  const { page, xlhUrl, serialData } = await openSerials(field);
  expect(page).toContain('view/quality-bill-result-edit-serial.html');
  expect(xlhUrl).toBe('http://erp/app/sysn/view/store/Xlh.ashx?ck=3&ord=7');
  expect(serialData).toMatchObject({ value: 'S1', num: '2.00', isCheck: true });

  // The page answers under the message name that it was given in cbName.
  send(serialData!.cbName as string, 'S1,S2');
  expect([field.datas.value, form.events()]).toEqual(['S1,S2', [['inputtextchange', 0]]]);
  expect(lastRequest().cmdtxt).toBe('OnScanfChildrenRefresh');
});

it('whoever taps again while the page for serial numbers is on its way gets no second one', async () => {
  const field = show({ dbname: 'xlh', autocomplete });
  const create = vi.spyOn(window.host!.webview, 'create');
  // Both calls start before either has finished, which is the case that needs guarding.
  await Promise.all([field.open(), field.open()]);
  expect(create).toHaveBeenCalledTimes(1);
});

// A row without a status expects no page but a toast; an empty status is different, as there the
// page does open.
it.each<[page: PageRoot, status?: number | '']>([
  [{ countedDifference: 2 }, 1],
  [{ countedDifference: -2 }],
  [{ countedDifference: undefined }],
  [{ isCountPlan: true }, ''],
])('on a page with %j, serial numbers of a surplus: %s', async (page, status) => {
  open([], page);
  const field = show({ dbname: 'pyxlh', uitype: 'serialnumberbox', value: 'S1' });
  const { serialData } = await openSerials(field);
  expect([serialData?.pandianSatus, ...form.toasts()]).toEqual(
    status === undefined ? [undefined, '无需录入序列号！'] : [status],
  );
});
