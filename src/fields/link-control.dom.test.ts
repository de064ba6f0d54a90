import { beforeEach, describe, expect, it, vi } from 'vitest';
import { fakeCard } from '@/document/fake-card';
import type { Field, Group, PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { currentWindow } from '@/shell/surface';
import { type FakeForm, openFakeForm } from './fake-form';
import type { LinkRecord } from './link-address';
import { LinkControl, openAddresses } from './link-control';
import { LinkDataControl } from './link-data-control';
import { enterPage } from './present-fields';
import { specialLink } from './special-links';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

const posted = vi.mocked(post);
const opened = vi.fn();
let form: FakeForm;

const hooks = [
  'linkboxFieldsNotNull',
  'replaceZhijianData',
  'getUtensilsUrl',
  'getPlanUrl',
  'dealWareHouse',
  'dealBxData',
  'getIntoCkScanfPage',
  'getIntoZJScanfPage',
] as const;

/** A form on a server page, with fields and with lines that its cards show. */
function open(
  fields: Field[] = [],
  page: PageRoot = {},
  lines: Partial<Record<string, string>>[] = [],
): void {
  const columns = Object.keys(lines[0] ?? {});
  const headers = columns.map((dbname, index) => ({ dbname, index }));
  const rows = lines.map((line) => columns.map((name) => line[name]));
  const list: Field = { dbname: 'lines', uitype: 'listview', listview: { headers, rows, showmaps: [0] } };
  const groups: Group[] = [{ dbname: 'base', fields }];
  if (lines.length) groups.push({ title: '明细', fields: [list] });
  const detailList = lines.map((line) => fakeCard({ [columns[0]!]: line[columns[0]!] }));
  form = openFakeForm({}, { bill: { groups }, lvwData: list, detailList, ...page });
  window.host!.storage.setItem('hosturl', 'http://erp/app/sysa');
  currentWindow()!.qvml!.url = 'http://erp/app/sysn/view/buy/bill.ashx';
  ui.CQVMLPageHandle = opened;
}

beforeEach(() => {
  opened.mockReset();
  posted.mockReset();
  posted.mockResolvedValue({ header: {}, body: {} });
  for (const hook of hooks) delete window[hook];
  open();
});

const show = (field: LinkRecord, place = {}) =>
  form.show(specialLink(field) ?? LinkControl, { visible: true, ...field }, place);

/** Opens a field; gives the address that was posted to. */
async function openLink(control: LinkControl): Promise<string | undefined> {
  control.openlink();
  await new Promise((done) => void setTimeout(done));
  return posted.mock.lastCall?.[0];
}

function send(name: string, data: unknown): void {
  app.sendMessage(name, data);
  app.MessagePoll.TryRecSystemMessage();
}

const encoded = (record: object) => `__json:${JSON.stringify(record)}`;

/** The address of a picker as columns and older forms give it. */
const fromCallback = (callback: string): LinkRecord => ({ autocomplete: { barevent: { callback } } });

/** Opens a field, answers it, and gives the field's text and value, and the events with their records. */
async function choose(field: LinkRecord, answer: object, position?: number) {
  const control = show({ url: 'a.ashx', ...field }, { position });
  const emit = (control.emit = vi.fn());
  await openLink(control);
  send(control.cbName, answer);
  return { datas: control.datas, emitted: emit.mock.calls };
}

const row = (cells: object) => ({
  cbModel: 'listCb',
  sourceData: { cols: Object.keys(cells).map((id) => ({ id })), row: Object.values(cells) },
});

describe('a link field starts', () => {
  const links = [{ title: 'A' }, { title: 'B' }];

  it.each<[field: LinkRecord, text: Field['text'], value: Field['value']]>([
    [{ value: '15' }, '15', '15'],
    [{ value: '0' }, '', '0'],
    [{ value: '0', text: 'old' }, '', '0'],
    [{ defvalue: '7' }, '7', '7'],
    [{ value: '5', defvalue: '7', links }, 'A,B', '7'],
    [{ value: '5', defvalue: '7', links, index: 2 }, 'A,B', '5'],
    [{ value: '5', text: 'C', links: [] }, 'C', '5'],
    [{ text: 'C', links: [] }, '', ''],
    [{ defvalue: encoded({ fieldvalue: 3, links }) }, 'A', 3],
    [{ defvalue: encoded({ fieldvalue: 3, source: { options: [{ n: 'C', v: '3' }] } }) }, 'C', 3],
    [{ dbname: 'zdNum1', value: '5' }, '已指定5', '5'],
    [{ dbname: 'plan_hk', value: '5', text: 'x', links }, 'x', '5'],
  ])('%j', (field, text, value) => {
    const { datas } = show(field);
    expect([datas.text, datas.value]).toEqual([text, value]);
  });

  it('once: a copy of its record keeps what was chosen since', () => {
    const { datas } = show({ value: '5', defvalue: '5', links });
    Object.assign(datas, { text: 'C', value: '6' });
    expect(show({ ...datas }).datas).toMatchObject({ text: 'C', value: '6' });
  });
});

it('opens one picker, however often it is tapped on a slow line', async () => {
  const control = show({ url: 'a.ashx' });
  control.openlink();
  await openLink(control);
  expect([posted.mock.calls.length, opened.mock.calls.length]).toEqual([1, 1]);
  await openLink(control);
  expect(opened).toHaveBeenCalledTimes(2);
});

describe('a picker lies at', () => {
  const pdatas: Field[] = [
    { dbname: 'company', value: '张 & 三' },
    { id: 'cate', value: 5 },
    { dbname: 'empty' },
  ];
  const buy = 'http://erp/app/sysn/view/buy/';

  it.each<[field: LinkRecord, address: string | undefined, place?: object]>([
    [{ url: 'a.ashx' }, `${buy}a.ashx`],
    [{ url: 'url:../a.ashx' }, 'http://erp/app/sysn/view/a.ashx'],
    [{ links: [{ url: 'b.ashx' }], ...fromCallback('c.ashx') }, `${buy}b.ashx`],
    [fromCallback('url:c.ashx'), `${buy}c.ashx`],
    [{ autocomplete: { keyevent: { callback: 'k.ashx' } } }, `${buy}k.ashx`],
    [{}, undefined],
    [
      { url: 'a.ashx?c={@company}&i={@cate}&e={@empty}&x={@x}&n=@company' },
      `${buy}a.ashx?c=%E5%BC%A0%20%26%20%E4%B8%89&i=5&e=&x={@x}&n=@company`,
      { pdatas },
    ],
    [{ url: 'a.ashx?c=@company&i=@cate' }, `${buy}a.ashx?c=%E5%BC%A0%20%26%20%E4%B8%89&i=@cate`, { pdatas }],
    [
      { url: 'url:SYSN/view/ProduceV2/WorkAssign/MobileWorkAssignList.ashx?a=1' },
      'http://erp/app/SYSN/view/ProduceV2/WorkAssign/MobileWorkAssignList.ashx?a=1',
    ],
    [
      fromCallback('url:sysn/p.ashx?a={@title}&b=@[title]&c=@{ph}&d=@ord&e=@nothing'),
      'http://erp/app/sysn/p.ashx?a=主题&b=主题&c=P%231&d=11&e=',
      { position: 1 },
    ],
  ])('%j', async (field, address, place) => {
    const lines = [
      { ph: 'P#0', ord: '10' },
      { ph: 'P#1', ord: '11' },
    ];
    open([{ dbname: 'title', value: '主题' }], {}, lines);
    expect(await openLink(show(field, place))).toBe(address);
  });

  it('one that learns the quantity of the line, where that is stored', async () => {
    open([], {}, [{ ph: 'P' }]);
    window.newApp!.detailList![0]!.infos.pNum = { dbname: 'num1', value: '1,010.00' };
    const location = { dbname: 'WareHousePositionID', ...fromCallback('url:sysn/p.ashx?n=@num1') };
    expect(await openLink(show(location, { position: 0 }))).toBe('http://erp/app/sysn/p.ashx?n=1010');
  });

  it('the address that the scripts of the page make of it', async () => {
    window.getUtensilsUrl = (url) => url.replace('@[WorkCenterID]', '8');
    open([{ dbname: 'ToolsJsonResult', value: 'a+b' }]);
    window.replaceZhijianData = () => {};
    const tools = fromCallback('tools.ashx?WCID=@[WorkCenterID]&json=@[ToolsJsonResult]');
    expect(await openLink(show(tools))).toBe(`${buy}tools.ashx?WCID=8&json=YSUyYmI=`);
    window.dealWareHouse = ({ dbname }, position) => `${dbname}${position}`;
    const location = { dbname: 'WareHousePositionID', url: 'a.ashx' };
    expect(await openLink(show(location, { position: 2 }))).toBe('WareHousePositionID2');
    window.dealWareHouse = () => {};
    expect(await openLink(show(location))).toBe(`${buy}a.ashx`);
  });
});

describe('a tap on a link field', () => {
  it('opens the picker with the name for its answer and the present choice', async () => {
    const field: LinkRecord = { dbname: 'cate', url: 'a.ashx?b=1', value: 5, autocomplete: { ismulti: 1 } };
    const control = show(field, { position: 3 });
    await openLink(control);
    const [document, url, query] = opened.mock.lastCall!;
    expect(url).toBe(`http://erp/app/sysn/view/buy/a.ashx?b=1&cbName=${control.cbName}`);
    expect(control.cbName).toMatch(/^linkEvent_cate\d{1,7}$/);
    expect([document, query]).toEqual([
      { header: {}, body: {}, defaultVal: 5, defaultText: 5, ismulti: true },
      { dbname: 'cate' },
    ]);
    expect(newApp!.jumpindex).toBe(3);
  });

  it.each<[what: string, field: LinkRecord, toast?: string, form?: Field[], page?: PageRoot]>([
    ['that can’t be edited', { edit: false }],
    ['that is only shown', { display: 'readonly' }],
    ['without a warehouse', { dbname: 'WareHousePositionID' }, '请先选择仓库', [{ dbname: 'ck', text: '0' }]],
    [
      'whose warehouse has no locations',
      { dbname: 'WareHousePositionID', display: 'readonly' },
      '当前仓库未开启库位',
      [
        { dbname: 'ck', text: 'A' },
        { dbname: 'IsOpenPosition', defvalue: 0 },
      ],
    ],
    ['without a task', { dbname: 'SJName' }, '请选择质检业务', [{ dbname: 'QCBusiness', text: 'A' }]],
    [
      'without a supplier',
      { dbname: 'bidTitle' },
      '请先选择供应商',
      [{ dbname: 'Company', value: '' }],
      { topbar: { topbarTitle: '预付款添加' } },
    ],
    [
      'without an amount',
      { dbname: 'plan_hk' },
      '没有需要分配的金额，无法增加新的期次！',
      [],
      { bottomTools: { info: { price: '0.50' }, btns: [] } },
    ],
  ])('opens none %s', async (_what, field, toast, fields, page) => {
    open(fields, page);
    expect(await openLink(show({ url: 'a.ashx', ...field }))).toBeUndefined();
    expect(form.toasts()).toEqual(toast ? [toast] : []);
  });

  it('that is only shown opens the page of its link', async () => {
    const callback = { barevent: { callback: 'picker.ashx?a=@a' } };
    const field = { display: 'disedit', links: [{ url: 'bill.ashx' }], autocomplete: callback };
    expect(await openLink(show(field))).toContain('bill.ashx');
  });

  it('shows a notice that comes instead of a picker, and nothing after a failure', async () => {
    const scripttext = 'window.AutoCompleteSrcHtmlId="a";ui.toast("没有可选的单据")';
    posted.mockResolvedValueOnce({ header: {}, body: {}, scripttext } as PageDocument);
    await openLink(show({ url: 'a.ashx' }));
    posted.mockRejectedValueOnce('busy');
    await openLink(show({ url: 'a.ashx' }));
    expect([form.toasts(), opened.mock.calls]).toEqual([['没有可选的单据'], []]);
  });
});

describe('the answer of a picker', () => {
  const callback = [{ procname: 'Change' }];

  it('from a tree is told with the event of the field', async () => {
    const answer = { cbModel: 'radioCb', text: '张三', value: 7, nodes: [] };
    const { datas, emitted } = await choose({ dbname: 'cate', callback }, answer, 2);
    expect([datas.text, datas.value]).toEqual(['张三', 7]);
    const choice = { ...answer, dbname: 'cate', v: 7, n: '张三', callback: callback[0] };
    expect(emitted).toEqual([['applyusercallback', choice, 2]]);
  });

  it('with several nodes is joined', async () => {
    const answer = { cbModel: 'checkCb', selectData: [], selectDataId: [3, 5], selectDataName: ['A', 'B'] };
    const { datas, emitted } = await choose({ callback }, answer, 1);
    expect(datas).toMatchObject({ text: 'A,B', value: '3,5', defvalue: '3,5', position: 1 });
    expect(emitted).toEqual([['gongxucallback', datas]]);
    expect((await choose({}, answer)).emitted).toEqual([]);
  });

  it('with persons for a document fills in what they may do', async () => {
    open([{ dbname: 'share1' }, { dbname: 'postDown', value: '9' }]);
    const selectData = [
      { ord: 3, share1: 1, postdown: 0 },
      { ord: 5, share1: '1' },
    ];
    await choose({}, { cbModel: 'shareCb', selectData, selectDataId: [3, 5], selectDataName: ['A', 'B'] });
    const [share, down] = newApp!.bill!.groups![0]!.fields;
    expect([share, down]).toMatchObject([{ value: '3,5', text: '3,5', defvalue: '3,5' }, { value: '' }]);
  });

  it.each<[cells: object, field: LinkRecord, text: Field['text'], value: Field['value'], events: string[]]>([
    [{ ord: 0, id: 5, gysname: '甲' }, {}, '甲', 5, ['listcallback']],
    [{ ord: 5, gysname: '甲' }, { value: '5' }, '甲', 5, []],
    [{ ord: 5, gysname: '甲' }, { dbname: 'RGTxt', value: '5' }, '甲', 5, ['listcallback']],
    [{ ord: 5, title: encoded({ fieldvalue: 1, links: [{ title: '甲' }] }) }, {}, '甲', 5, ['listcallback']],
    [{}, { value: '5' }, '', '', ['listcallback']],
  ])('with the row %j', async (cells, field, text, value, events) => {
    const { datas, emitted } = await choose(field, row(cells), 4);
    expect([datas.text, datas.value, ...emitted.map(([event]) => event)]).toEqual([text, value, ...events]);
    if (events.length) expect(emitted[0]![1]).toEqual({ ...cells, src: datas, position: 4 });
  });

  const order = { topbar: { topbarTitle: '采购添加' } };
  it.each<
    [rule: string, page: Partial<PageRoot>, company: Partial<Field>, own: Field['value'], list?: boolean]
  >([
    ['company=gysname|ID', order, { text: '甲', value: 8 }, 5],
    ['company=gysname|ID', order, { text: '甲', value: 8 }, 8, true],
    ['x=ord;company=ID', order, { text: 'old', value: 8 }, 5],
    ['company=link,company=none', order, { text: 'old', value: '' }, 6, true],
    ['company=gysname|ID', { ...order, linksFillThemselves: true }, { text: 'old', value: 1 }, 8],
    ['company=gysname|ID', {}, { text: 'old', value: 1 }, 8],
  ])('fills a form by the rule %s on the page %o', async (returndatacols, page, company, own, list) => {
    const fields = [{ dbname: 'company', text: 'old', value: 1 }];
    open(fields, page, list ? [{ a: '1' }] : []);
    const cells = { ord: 5, id: 8, gysname: '甲', link: 6 };
    const { datas } = await choose({ dbname: 'link', autocomplete: { returndatacols } }, row(cells));
    expect([newApp!.bill!.groups![0]!.fields[0], datas.value]).toMatchObject([company, own]);
  });

  it.each([
    ['采购添加', '1,2'],
    ['质检明细', '1'],
  ])('with several rows on the page %s', async (topbarTitle, value) => {
    open([], { topbar: { topbarTitle } });
    const cols = ['title', 'xlh', 'ID'].map((dbname) => ({ dbname }));
    const rows = [
      ['A', 1, 1],
      ['B', 2, 2],
    ];
    const answer = { cbModel: 'listMultiCb', cbList: rows.map((row) => ({ cols, row })) };
    expect((await choose({}, answer)).datas).toMatchObject({ text: 'A(1),B(2)', value });
    for (const cbList of [[], null]) {
      const none = await choose({ text: 'C', value: '3', links: [] }, { cbModel: 'listMultiCb', cbList });
      expect(none.datas).toMatchObject({ text: 'C', value: '3' });
    }
    const cleared = { cbModel: 'listMultiCb', cbList: [], isCleared: true };
    expect((await choose({ text: 'C', value: '3', links: [] }, cleared)).datas).toMatchObject({
      text: '',
      value: '',
    });
  });

  it('goes to the page where the field is one of several', async () => {
    const field: LinkRecord = { dbname: 'addressID', text: 'old', value: '1', links: [] };
    const address = await choose(field, { cbModel: 'address', address: 'x' });
    expect(address.emitted).toEqual([
      ['addresscallback', { cbModel: 'address', address: 'x', dbname: 'addressID' }],
    ]);
    const car = await choose(field, { cbModel: 'checkCarCb', CarId: 1 }, 3);
    expect(car.emitted).toEqual([['selectcar', { cbModel: 'checkCarCb', CarId: 1, position: 3 }]]);
    expect(car.datas).toMatchObject({ text: 'old', value: '1' });
    expect((await choose(field, { text: 'x', value: 9 })).datas.value).toBe('1');
  });

  it('is written into the row of its card: plain into a plain cell, with its text into an encoded one', async () => {
    const warehouse = encoded({ fieldvalue: 1, links: [{ title: 'A', url: 'p.ashx' }] });
    open([], {}, [{ ck: 'x', zdNum1: '' }, { ck: warehouse }]);
    const rows = newApp!.lvwData!.listview!.rows;
    await choose({ index: 0 }, { cbModel: 'radioCb', text: 'C', value: 3 }, 0);
    await choose({ index: 0 }, { cbModel: 'radioCb', text: 'B', value: 2 }, 1);
    await choose({ index: 1, dbname: 'zdNum1' }, { cbModel: 'assignKu', text: '已指定5', value: 5 }, 0);
    expect(rows.map((cells) => [...cells])).toEqual([
      [3, 5],
      [encoded({ fieldvalue: 2, text: 'B', links: [{ title: 'B', url: 'p.ashx' }] }), undefined],
    ]);
  });

  it('finds the field after an answer of the server has replaced its record and rows have moved', async () => {
    open([], {}, [{ ck: '1' }, { ck: '2' }]);
    const old = show({ dbname: 'ck', url: 'a.ashx', index: 0 }, { position: 1 });
    await openLink(old);
    newApp!.lvwData!.listview!.rows.reverse();
    newApp!.detailList!.reverse();
    const other = show({ dbname: 'ck', index: 0 }, { position: 1 });
    const renewed = show({ dbname: 'ck', index: 0 }, { position: 0 });
    enterPage(old)();
    send(old.cbName, { cbModel: 'radioCb', text: 'B', value: 9 });
    expect([old, other, renewed].map(({ datas }) => datas.value)).toEqual(['', '', 9]);
    expect(form.events()).toEqual([['applyusercallback', 0]]);
  });
});

it('a link data field leaves it to the page what opens, and takes the value that comes back', () => {
  const control = form.show(LinkDataControl, { id: 'xlh', title: '序列号', notnull: 1 });
  const emit = (control.emit = vi.fn());
  control.openPage();
  const [event, datas, cbName] = emit.mock.lastCall!;
  expect([event, datas, control.submitValidate(false)]).toEqual(['openpage', control.datas, false]);
  send(cbName, 'S1,S2');
  expect([control.shownText, control.submitValidate(false)]).toEqual(['S1,S2', true]);
});

describe('the scan button of a link field', () => {
  const remark = '<img onclick="return getIntoCkScanfPage(this, 1, &quot;kuin&quot;)">';

  it('calls the script’s function; what is scanned goes to the field whose button was tapped last', () => {
    const scan = (window.getIntoCkScanfPage = vi.fn());
    const [first, second] = [show({ dbname: 'a', remark }), show({ dbname: 'b', remark })];
    send('scanBillMessage', { id: 1, name: '一号仓' });
    second.scanlink();
    expect(scan.mock.lastCall).toEqual([second, 1, 'kuin']);
    send(second.scanEvent, { id: 2, name: '二号仓' });
    expect([first, second].map(({ datas }) => datas.text)).toEqual(['一号仓', '二号仓']);
  });

  it('has a message of its own where forms have several such fields', () => {
    window.getIntoZJScanfPage = vi.fn();
    const field = show({
      title: '关联采购',
      remark: remark.replace('Ck', 'ZJ'),
      callback: [{ procname: 'Change' }],
    });
    field.scanlink();
    expect(field.scanEvent).toMatch(/^caigou_scanBillMessage_\d+$/);
    send(field.scanEvent, { id: 3, name: 'CG3' });
    expect([field.datas.value, form.events()]).toEqual([3, [['listcallback']]]);
  });

  it.each([undefined, '', '<img onclick="alert(this)">', '<img onclick="getIntoCkScanfPage(this, x())">'])(
    'does nothing with the markup %s',
    (markup) => {
      const scan = (window.getIntoCkScanfPage = vi.fn());
      show({ remark: markup }).scanlink();
      expect(scan).not.toHaveBeenCalled();
    },
  );
});

it('the card of an address opens the picker of its hidden field', async () => {
  const fields = ['addressID', 'ShipAddressID'].map((dbname) => show({ dbname, url: `${dbname}.ashx` }));
  openAddresses('shipAddressClick');
  expect([posted.mock.calls.length, posted.mock.lastCall![0]]).toEqual([1, fields[1]!.url]);
});

it.each<[field: LinkRecord, problem: string]>([
  [{ notnull: 1, title: '供应商', text: '  ', value: '1', links: [{}] }, '供应商不可为空'],
  [{ notnull: 1, visible: false }, ''],
  [{ notnull: 1, visible: undefined }, ''],
  [{ notnull: 1, display: 'disedit' }, ''],
  [{ notnull: 1, dbname: 'Department', title: '部门' }, '多部门不可为空'],
])('a save finds in %j: %s', (field, problem) => {
  open([{ dbname: 'IsMultiDepartment_Html', title: '多部门' }]);
  expect(show(field).submitValidate(true)).toBe(!problem);
  expect(form.toasts()).toEqual(problem ? [problem] : []);
});
