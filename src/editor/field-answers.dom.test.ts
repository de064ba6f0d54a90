import { beforeEach, expect, test, vi } from 'vitest';
import { toRaw } from 'vue';
import type { CallbackRecord, PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { detailGroup, openEditor } from './fake-editor';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

beforeEach(() => {
  vi.unstubAllGlobals();
  vi.mocked(post).mockReset();
});

const open = () =>
  openEditor({
    groups: [
      { dbname: 'base', fields: [{ dbname: 'company', value: 3 }, { dbname: 'phone' }] },
      detailGroup({ title: {} }, [['a']]),
    ],
  });
const phone = (value: string): PageDocument => {
  const callback: CallbackRecord = {
    newbill: { groups: [{ dbname: 'base', fields: [{ dbname: 'phone', value, text: value }] }] },
  };
  return { header: {}, body: { callback } };
};
const choice = { dbname: 'company', callback: [{ procname: 'CompanyChange' }] };

test('a choice is told to the server, and changes what depends on it', async () => {
  const page = open();
  vi.mocked(post).mockResolvedValue(phone('138'));
  await page.listCallback({ title: '供应商', src: choice });
  const [url, envelope] = vi.mocked(post).mock.lastCall!;
  const { datas, ...command } = JSON.parse(envelope as string);
  expect([url, command]).toEqual([
    'http://erp/page.ashx',
    { model: 'Bill', action: 'init', session: null, cmdkey: 'SYSBillFieldCallBack', cmdtxt: 'CompanyChange' },
  ]);
  expect(datas).toContainEqual({ id: 'company', val: '3' });
  expect(page.bill.groups![0]!.fields[1]!.value).toBe('138');
  expect(page.detailList).toHaveLength(1);
});

test('an answer that a newer one has overtaken is dropped', async () => {
  const page = open();
  let answerFirst: ((answer: PageDocument) => void) | undefined;
  vi.mocked(post)
    .mockReturnValueOnce(new Promise((resolve) => (answerFirst = resolve as typeof answerFirst)))
    .mockResolvedValueOnce(phone('new'));
  const first = page.applyCallback(choice);
  await page.applyCallback(choice);
  answerFirst!(phone('old'));
  await first;
  expect(page.bill.groups![0]!.fields[1]!.value).toBe('new');
});

test('a script may take choices over; without an event nothing is posted', async () => {
  const page = open();
  await page.listCallback({ dbname: 'sort' });
  const listCallback = vi.fn();
  vi.stubGlobal('listCallback', listCallback);
  await page.listCallback(choice);
  expect(listCallback).toHaveBeenCalledWith(page, choice);
  expect(post).not.toHaveBeenCalled();
  vi.mocked(post).mockResolvedValue(phone('1'));
  await page.listCallback(choice, 1);
  expect(post).toHaveBeenCalledOnce();
});

test('an answer that would undo what was entered meanwhile is asked for again', async () => {
  const page = open();
  const entered = page.bill.groups![0]!.fields[1]!;
  vi.mocked(post)
    .mockImplementationOnce(async () => {
      entered.value = entered.text = '139';
      return phone('');
    })
    .mockImplementationOnce(async (_url, envelope) => {
      const { datas } = JSON.parse(envelope as string) as { datas: { id: string; val: string }[] };
      return phone(datas.find(({ id }) => id === 'phone')!.val);
    });
  await page.listCallback(choice);
  expect(entered.value).toBe('139');
  // The field keeps its record, and with it its component and the focus.
  expect(toRaw(page.bill.groups![0]!.fields[1])).toBe(toRaw(entered));
});
