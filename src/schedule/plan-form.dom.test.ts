import { beforeEach, expect, test, vi } from 'vitest';
import { lastRequest } from '@/shell/fake-post';
import type { Field, PageDocument } from '@/shell/page-document';
import { host, openPlan, posted } from './fake-plan';
import { PlanForm, planForms } from './plan-form';
import PlanFormView from './PlanFormView.vue';

vi.mock('@/shell/requests', async (load) => ({ ...(await load<object>()), post: vi.fn() }));
beforeEach(() => void posted.mockReset());

const fields = (): Field[] => [
  { id: 'cateid', uitype: 'hiddenbox', value: 12 },
  { id: 'intro', uitype: 'textbox', text: '盘点' },
  { id: 'odd', uitype: 'unknown', value: 0 },
];

function open(kind: keyof typeof planForms) {
  const groups = [
    { visible: false, title: '计划', fields: fields() },
    { visible: true, title: '更多', fields: [{ id: 'more', title: '备注', uitype: 'textbox', value: 'x' }] },
  ];
  const bill = { caption: '计划添加', tools: [{ url: 'add.asp' }], groups };
  const opened = openPlan(new PlanForm(planForms[kind]), PlanFormView, bill);
  ui.close = vi.fn();
  return opened;
}

const answer = (message: object) =>
  posted.mockResolvedValueOnce({ header: {}, body: { message } } as PageDocument);

const own = [['intro', undefined], ['odd', 0], ['ClientHostUrl', `${host}/`]]; // prettier-ignore
const button = '{"TagName":"BUTTON","ID":"","Name":"","InnerText":"","Value":"","Ico":"sure"}';

test.each([
  ['day', '计划添加 备注 提交', [['cateid', '||12'], ...own]],
  ['longer', '计划添加 备注 提交', [['cateid', 12], ...own, ['__RealDomJSON', button]]],
  ['summary', '计划添加 更多 备注', [['cateid', 12], ...own]],
] as const)('the form "%s" posts its first group, as often as it takes', async (kind, shown, pairs) => {
  const { page, text, told, sent } = open(kind);
  expect(await text()).toBe(shown);
  answer({ text: '保存成功' });
  await page.rightBtn();
  const request = { url: `${host}/add.asp`, model: 'bill', action: 'init', session: 's1', pairs };
  expect(lastRequest()).toEqual({ ...request, values: expect.anything() });
  expect(await told()).toBe('保存成功');
  posted.mockRejectedValueOnce(new Error('offline'));
  await page.rightBtn();
  expect([sent(), await told()]).toEqual([[], undefined]);
  expect(ui.close).not.toHaveBeenCalled();

  answer({ text: '保存成功', target: 'close' });
  await Promise.all([page.rightBtn(), page.rightBtn()]);
  expect(lastRequest()).toMatchObject(request);
  expect([posted.mock.calls.length, sent(), await told()]).toEqual([3, ['refreshPlan'], undefined]);
  expect(ui.close).toHaveBeenCalledTimes(1);
});
