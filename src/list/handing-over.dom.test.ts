import { mount } from '@vue/test-utils';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { openEditor } from '@/editor/fake-editor';
import { lastRequest } from '@/shell/fake-post';
import type { BillRecord, Field } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { currentWindow } from '@/shell/surface';
import { Assignment } from './assignment';
import CheckFoot from './CheckFoot.vue';
import type { PersonForm } from './person-form';
import { Sharing } from './sharing';
import type { TreeNode } from './tree';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

let now = Date.now();
// Long after the last test, whose page may have been closing.
beforeEach(() => void vi.useFakeTimers({ now: (now += 100_000) }));
afterEach(() => void vi.useRealTimers());

const node = (text: string, value: string | number, ...nodes: TreeNode[]): TreeNode => ({
  text,
  value,
  nodes,
});
const staff = () => [node('采购部', -1, node('李娜', 1), node('王磊', '2')), node('陈晨', 3)];

const ways = [
  { n: '指派给以下用户', v: '0' },
  { n: ' 共享给以下用户 ', v: '0' },
  { n: '不共享', v: '1' },
];

function open<Page extends PersonForm>(page: Page, way: string, more: BillRecord = {}): Page {
  const persons: Field = { dbname: 'member2', value: '9', source: { trees: { nodes: staff() } } };
  const groups = [
    { dbname: 'way', visible: true, fields: [{ id: 'member1', dbname: 'member1', value: way }] },
    { id: 'member1_0', dbname: 'persons', visible: true, fields: [persons] },
  ];
  return openEditor({ groups, ...more }, { page, url: 'http://erp/share.asp?ord=1' }) as PersonForm as Page;
}

/** Saves, and gives what was posted. */
async function save(page: PersonForm, target = 'close') {
  const message = { text: '保存成功', target };
  vi.mocked(post).mockResolvedValueOnce({ header: {}, body: { message } });
  const told = vi.spyOn(ui, 'toast');
  const sent = vi.spyOn(app, 'sendMessage');
  const closed = vi.spyOn(ui, 'close').mockReturnValue(undefined);
  await page.getResult();
  await vi.advanceTimersByTimeAsync(1000);
  const { url, values } = lastRequest();
  return {
    url,
    member2: values.member2,
    layout: values.__uilayout,
    told: told.mock.calls.flat(),
    sent: sent.mock.calls.map(([name]) => name),
    closed: closed.mock.calls.length,
  };
}

test('a record goes to the person tapped last; departments only open and close', async () => {
  const page = open(new Assignment(), '0', { caption: '项目指派' });
  const [department, person] = page.tree as [TreeNode, TreeNode];
  page.checkChange(department);
  expect(department.expandNodes).toBe(true);
  page.checkChange(department.nodes[0]!);
  page.checkChange(person);
  page.checkChange(department);
  expect([department.expandNodes, page.chosen, page.topbar.topbarTitle]).toEqual([false, 3, '客户指派']);
  expect(await save(page)).toMatchObject({
    url: 'http://erp/share.asp?ord=1&__msgid=__sys_dosave',
    member2: '3',
    told: ['保存成功'],
    sent: ['onRefreshMessage'],
    closed: 1,
  });
});

test('any other way hides the persons and posts what the form holds', async () => {
  const page = open(new Assignment(), '1');
  page.checkChange(page.tree[1]!);
  page.shareChange(ways[2]!);
  const { member2, layout, ...others } = await save(page, 'self');
  expect([member2, JSON.parse(layout as string)]).toEqual([
    '9',
    [expect.objectContaining({ Visible: true }), expect.objectContaining({ Visible: false })],
  ]);
  // The server has not said that this was all.
  expect(others).toMatchObject({ told: [], sent: [], closed: 0 });
  page.shareChange(ways[0]!);
  expect(page.bill.groups![1]!.visible).toBe(true);
});

test('who goes back meanwhile stays until the record is handed over, or to read why it is not', async () => {
  const page = open(new Assignment(), '0');
  const close = vi.spyOn(currentWindow()!, 'close').mockReturnValue();
  const goBackDuring = async (answer: Promise<unknown>) => {
    vi.mocked(post).mockReturnValueOnce(answer);
    void page.getResult();
    page.back();
    expect(close).not.toHaveBeenCalled();
    await vi.advanceTimersByTimeAsync(0);
  };
  await goBackDuring(Promise.reject('请选择指派人员'));
  expect(close).not.toHaveBeenCalled();
  await goBackDuring(
    Promise.resolve({ header: {}, body: { message: { text: '指派成功', target: 'close' } } }),
  );
  expect(close).toHaveBeenCalledOnce();
});

const chosen = ({ selectData }: Sharing) => selectData.map(({ text }) => text);

test('a record is shared with those ticked, in the order of the ticks; departments follow', async () => {
  const page = open(new Sharing(), '0', { caption: '合同共享' });
  const [department, person] = page.tree as [TreeNode, TreeNode];
  page.checkChange(person);
  page.checkChange(department);
  expect([chosen(page), page.allCheck]).toEqual([['陈晨', '采购部', '李娜', '王磊'], true]);
  page.checkChange(department.nodes[0]!);
  expect([chosen(page), department.nodeChecked]).toEqual([['陈晨', '王磊'], false]);
  expect(await save(page)).toMatchObject({ member2: '0|0|0,3,2', told: ['保存成功'], sent: [], closed: 1 });
  page.allCheck = true;
  page.allCheck = false;
  vi.setSystemTime((now += 100_000));
  expect(await save(page)).toMatchObject({ member2: '0|0|0,' });
});

test('the bar for all comes with a choice of persons, and the present ones are ticked', () => {
  const page = new Sharing();
  const values = { defaultVal: [2, '3'] };
  vi.spyOn(page, 'pageReady').mockImplementation(function (this: Sharing, document) {
    Sharing.prototype.pageReady.call(this, Object.assign(document, values));
  });
  const opened = open(page, '0', { title: '客户共享' });
  expect([chosen(opened), opened.hasBottomBar, opened.topbar.topbarTitle]).toEqual([
    ['王磊', '陈晨'],
    false,
    '客户共享',
  ]);
  const shown = ways.map((way) => {
    opened.shareChange(way);
    return [opened.hasBottomBar, opened.bill.groups![1]!.visible];
  });
  expect(shown).toEqual([
    [true, true],
    [true, true],
    [false, false],
  ]);
});

test('the box for all stays empty where there is nobody to tick', async () => {
  const foot = mount(CheckFoot, { props: { areAllTicked: false, count: '' } });
  const box = foot.get('input');
  await box.setValue(true);
  expect([foot.emitted('all')?.length, box.element.checked]).toEqual([1, false]);
});
