import { beforeEach, expect, test, vi } from 'vitest';
import { openFakePage } from '@/shell/fake-page';
import { lastRequest } from '@/shell/fake-post';
import type { Field } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { PhaseEditor } from './phase-editor';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
const posted = vi.mocked(post);
const [toast, close, send] = [vi.fn(), vi.fn(), vi.fn()];

const answer = (json: unknown) => posted.mockResolvedValue({ header: {}, body: { json } });

async function open(phases: unknown, dot = {}): Promise<PhaseEditor> {
  const phaseObj = JSON.stringify({ ProcId: '7&8', eventName: 'saved' });
  openFakePage({ phaseObj } as never, { hosturl: 'http://erp/sysa', session: 's1' });
  window.Bill = { dot } as typeof Bill;
  window.commitBillVeriffields = () => true;
  Object.assign(ui, { toast, close });
  app.sendMessage = send;
  answer(phases);
  const page = new PhaseEditor();
  page.onPageLoad();
  await vi.waitFor(() => expect(page.loading.isWaiting).toBe(false));
  return page;
}

beforeEach(() => void vi.resetAllMocks());

const choice = (value: string, defvalue?: string | number): Field => ({
  dbname: 'choice',
  uitype: 'select',
  value,
  text: '',
  defvalue,
});
const saved = () => JSON.parse(lastRequest().pairs[0]![1] as string) as object[];

test.each([
  ['1=甲|2=乙', '2', '乙', '2', '2'],
  ['1=甲|2=乙', 0, '甲', '1', '1'],
  ['1=甲|2=乙', undefined, '甲', '1', '1'],
  ['1=甲|2=乙', 5, '', '1=甲|2=乙', 5],
  ['3=丙', '', '丙', '3', '3'],
  ['|3=丙|4=丁', '', '丙|4', '|3', '|3'],
])('the options %s with the default %s', async (value, defvalue, text, chosen, posts) => {
  const page = await open([[choice(value, defvalue)]]);
  expect(page.groups[0]![0]).toMatchObject({ text, value: chosen });
  answer('ok');
  await page.cfmBtnEvent();
  expect(saved()).toEqual([{ choice: posts }]);
});

const phase = (Name: string, ...below: Field[][]): Field[] => [
  { dbname: 'Name', value: Name, notnull: 'true' as never, visible: 'false' as never },
  { dbname: 'Timeproject', value: 0 },
  { dbname: 'below', uitype: 'list', value: below as never },
];

test('phases open with those below them, and are saved in their order', async () => {
  const page = await open([phase('a', phase('a1').slice(0, 2), phase('a2').slice(0, 2)), phase('b')], {
    number: 0,
  });
  const [first, second] = page.groups;
  expect([first!.isExpand, second!.isExpand]).toEqual([true, false]);
  expect(first![0]).toMatchObject({ notnull: true, visible: false });
  const [[, time]] = first![2]!.value as unknown as [Field[]];
  expect([first![1]!.numbit, time!.numbit]).toEqual([0, 8]);
  page.isExpand(0, true);
  page.isExpand(1, false);
  expect([first!.isExpand, second!.isExpand]).toEqual([false, false]);

  answer('超出预算');
  await page.cfmBtnEvent();
  expect(toast).toHaveBeenLastCalledWith('超出预算');
  expect(send).not.toHaveBeenCalled();
  answer('OK');
  await page.cfmBtnEvent();
  expect(posted.mock.lastCall![0]).toBe(
    'http://erp/sysn/uview/sales/Pages/Chance/ProcNodesBakHandle.ashx?__msgid=SaveProcNodesData&ProcId=7%268',
  );
  expect(saved()).toEqual(['a', 'a1', 'a2', 'b'].map((Name) => ({ Name, Timeproject: 0 })));
  expect([send.mock.calls, close.mock.calls.length]).toEqual([[['saved']], 1]);
});

test('without its phases, nothing is saved; they can be asked for again', async () => {
  const page = await open({});
  expect([page.loading.hasFailed, toast.mock.calls.length]).toEqual([true, 1]);
  await page.cfmBtnEvent();
  expect(posted).toHaveBeenCalledTimes(1);
  answer([phase('a')]);
  await page.loading.retry();
  expect(page.groups.length).toBe(1);
});
