/*
 * Checks the page on which materials are checked, from its counts and columns to the questions
 * that scans and choices lead to. show builds the page from fields and loads it; open does the
 * same with an empty view for tests that need no markup. Answers are queued on the mocked post,
 * codes come in through window.getResult, and the user's reply through sureDelete, cancelDelete or
 * a click. The tests then look at the posted requests, whose sysbreakscriptitem_ values carry the
 * replies: 1 for yes, 0 for no.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { type Component, nextTick } from 'vue';
import { installDocumentHelpers } from '@/document/document';
import { editorScript } from '@/editor/editor-script';
import { fieldComponents } from '@/fields/components';
import { frameComponents } from '@/frame/components';
import { type FakePage, openFakePage } from '@/shell/fake-page';
import { allRequests, lastRequest, type PostedRequest, valueOf } from '@/shell/fake-post';
import type { Field, PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { installMaterialCheck, type MaterialCheck } from './material-check';
import { materialCheckScan } from './material-check-scan';
import MaterialCheckView from './MaterialCheckView.vue';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

/**
 * Set anew by show; closings reads it, so a page must have been opened before.
 */
let fake: FakePage;

function open(...fields: Field[]): MaterialCheck {
  return show({ render: () => null }, fields);
}

/**
 * The order matters: the fake page and the helpers come first, then the script, then the page
 * itself. newApp is read only after onPageLoad has run.
 */
function show(view: Component, fields: Field[]): MaterialCheck {
  const bill = { caption: '物料核验', groups: [{ fields }] };
  const qvml: PageDocument = {
    header: { version: 'net', numberbit: 2 },
    body: { bill },
    url: 'http://erp/a/Check.ashx',
  };
  fake = openFakePage({ qvml }, { hosturl: 'http://erp/sysa' });
  installDocumentHelpers();
  editorScript(materialCheckScan());
  installMaterialCheck(view, { ...fieldComponents, ...frameComponents });
  window.onPageLoad!();
  return window.newApp as unknown as MaterialCheck;
}

beforeEach(() => {
  vi.unstubAllGlobals();
  // A request for which a test queues nothing gets an empty document, so it still settles.
  vi.mocked(post).mockReset().mockResolvedValue({ header: {}, body: {} });
});

test('the page sums up what was checked, and knows where the columns of a product stand', async () => {
  expect(open()).toMatchObject({
    checkNumArr: [0, 0],
    checkTitleArr: [{ title: '待核验' }, { title: '已核验' }],
  });
  const vheaders = [
    [
      { text: '产品名称', colindex: 2 },
      { text: '产品型号', colindex: 0 },
    ],
  ];
  // The headings are listed in another order than the columns: the name is in column 2, the type
  // in column 0.
  const list = { dbname: 'list', listview: { headers: [], rows: [['M', '', 'N']], vheaders } };
  const page = open({ dbname: 'checkGroup', value: '3', remark: '../List.ashx' }, list, {
    dbname: 'other',
    listview: { headers: [], rows: [] },
  });
  // The value 3 has no second part, so the second count stays at 0.
  expect(page.checkNumArr).toEqual(['3', 0]);
  // Each place stands for one fact about a product and holds its column number, or undefined where
  // no heading names it.
  expect(page.columnsIn(list)).toEqual([undefined, 2, undefined, 0]);
  expect([page.getImgUrl('/sysa/a.png'), page.getImgUrl()]).toEqual([
    'http://erp/sysa/a.png',
    '../assets/img/product-noimg.png',
  ]);
  // The link comes from the remark of checkGroup and is relative to the page: from /a/Check.ashx,
  // ../List.ashx leads to /List.ashx.
  await page.jumpDetail();
  expect(vi.mocked(post).mock.lastCall![0]).toBe('http://erp/List.ashx');
});

test('a choice between options is told like any other, and may lead to a question', async () => {
  const options = [0, 1].map((v) => ({ n: `way ${v}`, v }));
  const way = { dbname: 'way', uitype: 'radioboxs', value: 0, source: { options } };
  // The second row is null and must be passed over, which is why only one product is expected.
  const listview = {
    headers: [],
    rows: [['bolt', '/gone.png'], null as never],
    vheaders: [
      [
        { text: '产品名称', colindex: 0 },
        { text: '产品图片', colindex: 1 },
      ],
    ],
  };
  show(MaterialCheckView, [
    { ...way, callback: [{ procname: 'OnWay' }] },
    { dbname: 'list', listview },
  ]);
  await nextTick();
  expect(document.querySelectorAll('.check-product')).toHaveLength(1);
  const picture = document.querySelector<HTMLImageElement>('.check-product img')!;
  // The error is sent by hand, so the test does not wait for a picture to really fail.
  picture.dispatchEvent(new Event('error'));
  await nextTick();
  expect([picture.alt.slice(0, 6), picture.src]).toEqual(['图片加载失败', expect.stringContaining('noimg')]);
  vi.mocked(post).mockResolvedValueOnce(question('w'));
  document.querySelectorAll<HTMLElement>('input[type=radio]')[1]!.click();
  await vi.waitFor(() => expect(document.querySelector('.question')?.textContent).toContain('继续?'));
  document.querySelector<HTMLElement>('.message-sure')!.click();
  await nextTick();
  // A yes repeats the same command, this time with the sign of the question, w, set to 1.
  expect(lastRequest()).toMatchObject({
    url: 'http://erp/a/Check.ashx',
    cmdtxt: 'OnWay',
    values: { sysbreakscriptitem_w: '1' },
  });
});

/**
 * The sign names the value that carries the reply: s becomes sysbreakscriptitem_s. Tests above may
 * use this constant because their bodies run only after the whole module has been read.
 */
const question = (sign: string) =>
  `<ajaxscript>var breakcallbacksign='${sign}';window.confirm("继续?")</ajaxscript>`;

/** The questions of the server whose answers go with a request. */
const consents = ({ values }: PostedRequest) =>
  Object.keys(values).filter((name) => name.startsWith('sysbreakscriptitem_'));

test('a choice or a code may lead to a question; the answer goes with what the question was about', async () => {
  const page = open({ dbname: 'step', value: 1 });
  const creatDialog = vi.fn();
  page.$refs.dialog = { creatDialog };
  const choice = { dbname: 'step', callback: [{ procname: 'StepChange' }] };
  vi.mocked(post).mockResolvedValueOnce(question('s'));
  await page.listCallback(choice);
  expect(creatDialog).toHaveBeenCalledWith(expect.objectContaining({ title: '继续?' }));
  await page.sureDelete();
  expect(valueOf('sysbreakscriptitem_s')).toBe('1');

  vi.mocked(post).mockResolvedValueOnce(question('c'));
  window.getResult('code');
  await vi.waitFor(() => expect(page.isScanSwitch).toBe(true));
  await page.cancelDelete();
  // The three are the choice, its repetition after the yes, and the code. Refusing a code posts
  // nothing by itself.
  expect(post).toHaveBeenCalledTimes(3);
  // The refusal goes with the next code, and with that one only.
  window.getResult('next');
  window.getResult('last');
  await vi.waitFor(() => expect(post).toHaveBeenCalledTimes(5));
  // Skips the three requests counted above.
  const [next, last] = allRequests().slice(3);
  expect(next!.values.sysbreakscriptitem_c).toBe('0');
  expect(consents(last!)).toEqual([]);
});

test('a question waits for the one before; a code that was refused in between is posted as refused', async () => {
  const page = open({ dbname: 'step', value: 1 });
  const creatDialog = vi.fn();
  page.$refs.dialog = { creatDialog };
  // The codes are posted without waiting for replies, so all three questions arrive while the
  // first is still open.
  for (const sign of ['a', 'b', 'c']) vi.mocked(post).mockResolvedValueOnce(question(sign));
  for (const code of ['first', 'second', 'third']) window.getResult(code);
  await vi.waitFor(() => expect(post).toHaveBeenCalledTimes(3));
  expect(creatDialog).toHaveBeenCalledTimes(1);
  // Refusing a brings up b, and agreeing to b brings up c, which makes three dialogs. The repeated
  // second code carries both replies: 0 for a and 1 for b.
  await page.cancelDelete();
  await page.sureDelete();
  expect(creatDialog).toHaveBeenCalledTimes(3);
  expect(allRequests()[3]!.values).toMatchObject({
    __currcodetext: 'second',
    sysbreakscriptitem_a: '0',
    sysbreakscriptitem_b: '1',
  });
  await page.sureDelete();
  const third = allRequests()[4]!;
  // The refusal of a has gone out with the second code, so the third carries only its own reply.
  expect([third.values.__currcodetext, consents(third)]).toEqual(['third', ['sysbreakscriptitem_c']]);
});

/**
 * Counts the recorded calls that mention close anywhere in their content.
 */
const closings = () => fake.calls.filter((call) => JSON.stringify(call).includes('close')).length;

test('who goes back right after a scan still answers the question that it leads to', async () => {
  const page = open();
  const creatDialog = vi.fn();
  page.$refs.dialog = { creatDialog };
  vi.mocked(post).mockResolvedValueOnce(question('b'));
  window.getResult('code');
  page.back();
  await vi.waitFor(() => expect(creatDialog).toHaveBeenCalled());
  // Lets waiting work run first, so that a closing already under way would show up in the count.
  await new Promise((done) => void setTimeout(done));
  expect(closings()).toBe(0);
  await page.sureDelete();
  expect(valueOf('sysbreakscriptitem_b')).toBe('1');
  await vi.waitFor(() => expect(closings()).toBeGreaterThan(0));
});

/**
 * One changed field as the server sends it, with its new value as an attribute.
 */
const news = (dbname: string, v: string) => ({ dbname, nshow: true, newattributes: [{ n: 'value', v }] });

test('an answer changes the counts and the fields, but not what is being typed', async () => {
  const note = { dbname: 'note', value: '', visible: true };
  const page = open(note, { dbname: 'weight', uitype: 'textbox' }, { dbname: 'order', uitype: 'textbox' });
  let answer: ((document: unknown) => void) | undefined;
  // The answer is held back until the test calls answer, which leaves time to type while the
  // request is under way.
  vi.mocked(post).mockReturnValueOnce(new Promise((resolve) => (answer = resolve)));
  window.getResult('code');
  await vi.waitFor(() => expect(post).toHaveBeenCalledTimes(1));
  const field = (name: string) => page.bill.groups![0]!.fields.find(({ dbname }) => dbname === name);
  field('note')!.value = 'typed';
  const callback = {
    layouts: [{ fields: [news('weight', '12.5'), news('order', '68001')] }],
    newbill: {
      groups: [
        {
          fields: [
            { dbname: 'note', value: '' },
            { dbname: 'checkGroup', value: '3|5' },
          ],
        },
      ],
    },
  };
  // The answer still has note empty, as it was at sending, and must not wipe out what was typed
  // since. With two decimals 12.5 becomes 12.50, while the whole 68001 is left alone as the number
  // of a document.
  answer!({ header: {}, body: { callback } });
  await vi.waitFor(() => expect(field('weight')).toMatchObject({ value: '12.50', text: '12.50' }));
  expect([field('order')!.value, field('note')!.value]).toEqual(['68001', 'typed']);
});
