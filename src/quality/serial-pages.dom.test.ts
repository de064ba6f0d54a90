import { beforeEach, expect, it, vi } from 'vitest';
import { installDocumentHelpers } from '@/document/document';
import type { SerialData } from '@/fields/serial-numbers';
import { registerCommands } from '@/shell/commands';
import { openFakePage } from '@/shell/fake-page';
import { valueOf } from '@/shell/fake-post';
import { mountPage } from '@/shell/page';
import type { Cell, PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { serialCommands, takeSerials } from '@/stock/serial-entry';
import type { SerialPage } from './serial-page';
import { SerialChoice, SerialEntry, serialPicker } from './serial-picker';
import SerialNumbers from './SerialNumbers.vue';
import { SurplusPage } from './surplus-page';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

const answers = (scripttext?: string) =>
  vi.mocked(post).mockResolvedValueOnce({ body: { callback: { scripttext } } } as PageDocument);

interface Given extends Partial<SerialData> {
  xlhUrl?: string;
  title?: string;
  rows?: Cell[][];
}

const surplusPage = () => new SurplusPage();

let said: unknown[];

/** Opens a page for a field; what it says and answers is recorded. */
function open<Page extends SerialPage>(make: () => Page, { xlhUrl, title, rows, ...data }: Given): Page {
  const serialData = { cbName: 'xlh_1', isCheck: true, ...data };
  const listview = { headers: ['tick', 'id', 'xlh', 'num'].map((dbname) => ({ dbname, cansave: 1 })), rows };
  const groups = [{ fields: [{ dbname: 'list', uitype: 'listview', listview }] }];
  const bill = { serialData, ...(rows && { ui: { title }, groups }) };
  openFakePage({ qvml: { header: {}, body: { bill } } as unknown as PageDocument, xlhUrl } as object);
  installDocumentHelpers();
  ui.toast = (text) => void said.push(text);
  ui.close = () => void said.push('closed');
  app.sendMessage = (name, text) => void (name === 'xlh_1' && said.push({ answer: text }));
  const page = mountPage(make(), SerialNumbers);
  page.start();
  return page;
}

beforeEach(() => {
  said = [];
  vi.mocked(post).mockReset();
});

it('as many serial numbers are put together as the quantity says, none twice', async () => {
  const page = open(serialPicker, { value: 'S1', num: '3.00' }) as SerialEntry;
  for (const number of ['S1', 'S'.repeat(51), 'S2']) page.addSerial(number);
  await page.confirm();
  expect(said.splice(0)).toEqual([
    '已存在相同的序列号',
    '序列号超长',
    '存在序列号个数【2】和数量【3.00】不相等',
  ]);
  // Two at once: the answer is joined by commas.
  page.addSerial('S3,S4');
  await page.confirm();
  expect(said).toEqual(['序列号数量不可超过编辑数量', { answer: 'S1,S2,S3' }, 'closed']);
  expect(post).not.toHaveBeenCalled();
});

it('the server gets the numbers that were added here, and no deleted one', () => {
  const page = open(serialPicker, { title: '序列号录入', rows: [], isCheck: false }) as SerialEntry;
  for (const number of ['1', 'S2', 'S3']) page.addSerial(number);
  page.remove(0);
  expect([page.checkNumber, page.lvw.data.rows]).toEqual(['共2个', [[0, 'S2', 1], [0, 'S3', 1]]]); // prettier-ignore
  // The script of a form may add a number by itself.
  const { gi, fi } = page.lvw;
  page.listBill.push('S4');
  page.bill.groups![gi]!.fields[fi]!.listview!.rows.push([0, 'S4', 1]);
  page.updateNumber();
  expect([page.checkNumber, page.lvw.data.rows?.length]).toEqual(['共3个', 3]);
  page.clear();
  expect([page.numbers, page.lvw.data.rows]).toEqual([[], []]);
});

it('the numbers count once the server has taken them', async () => {
  const page = open(serialPicker, { value: 'S1', num: 1, xlhUrl: 'http://erp/app/sysn/Xlh.ashx' });
  vi.mocked(post).mockRejectedValueOnce(new Error('offline'));
  await page.confirm();
  answers('ui.toast("S1 已出库")');
  await page.confirm();
  answers();
  await page.confirm();
  expect(said.splice(0)).toEqual(['S1 已出库', '访问不太顺畅，请稍后再试']);
  // The server names each number once more. It isn't refused, and the page doesn't stay.
  registerCommands({ CAddXlhItem: (number: string) => page.addSerial(number) });
  answers('window.CAddXlhItem("S1")');
  await page.confirm();
  expect(said).toEqual([{ answer: 'S1' }, 'closed']);
});

it('a scanned number counts also when the server still looks at it', async () => {
  const page = open(serialPicker, { isCheck: false, xlhUrl: 'http://erp/app/sysn/Xlh.ashx' });
  registerCommands(serialCommands);
  answers('window.CAddXlhItem("S1")');
  answers('window.onSaveXlhData()');
  takeSerials()('S1');
  await page.confirm();
  expect(said).toEqual([{ answer: 'S1' }, 'closed']);
});

it('numbers in stock are ticked, also while others are searched for', async () => {
  const rows = [['0', 1, 'A1', 1], ['1', 2, 'A2', '0.1'], ['0', 3, 'B1', 0.2]]; // prettier-ignore
  const page = open(serialPicker, {
    title: '选择序列号',
    rows,
    xlhUrl: 'http://erp/Xlh.ashx',
  }) as SerialChoice;
  expect(page).toBeInstanceOf(SerialChoice);
  page.value = 'B';
  page.enter();
  for (const code of ['A1', 'B1', 'B1']) page.addSerial(code);
  expect(said.splice(0)).toEqual(['序列号不存在', '序列号重复']);
  expect([page.shown.length, page.allCheck, page.serialCount]).toEqual([1, true, 0.3]);
  // An error page instead of an answer.
  vi.mocked(post).mockResolvedValueOnce('Runtime Error');
  await page.confirm();
  expect(said).toEqual([]);
  answers();
  await page.confirm();
  expect(said).toEqual([{ answer: 'A2,B1' }, 'closed']);
  expect(
    String(valueOf('list'))
      .split('\u0002\u0004')
      .map((row) => row[0]),
  ).toEqual(['t', '0', '1', '1']);
});

it('a surplus gets numbers, of a shortage some are taken away, and neither is only shown', () => {
  const surplus = open(surplusPage, { value: '{"SerialNumbers":"S1"}', num: 2, pandianSatus: 1 });
  for (const number of ['S2', 'S3']) surplus.addSerial(number);
  expect(surplus.shown.map(({ canRemove }) => canRemove)).toEqual([false, true]);
  surplus.confirm();
  expect(said.splice(0)).toEqual(['序列号数量不可超过盘盈数量', { answer: 'S1,S2' }, 'closed']);

  const shortage = open(surplusPage, { value: 'S1,S2', num: -1, pandianSatus: -1 });
  shortage.toggle(0);
  shortage.confirm();
  expect(said).toEqual([{ answer: 'S2' }, 'closed']);
  const none = open(surplusPage, { value: '{"SerialNumbers":null,"Num":0}', num: 1, pandianSatus: 1 });
  expect(none.shown).toEqual([]);
  const even = open(surplusPage, { value: 'S1', num: 0, pandianSatus: 0, isEdit: true });
  expect([even.canConfirm, even.shown[0]!.canRemove]).toEqual([false, true]);
});
