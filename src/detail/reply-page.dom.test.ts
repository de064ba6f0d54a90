import { beforeEach, expect, test, vi } from 'vitest';
import { installDocumentHelpers } from '@/document/document';
import { question } from '@/frame/fake-bill';
import { openFakePage } from '@/shell/fake-page';
import { allRequests } from '@/shell/fake-post';
import type { Field, PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { type ReplyPage, startReply } from './reply-page';

vi.mock('@/shell/requests', async (load) => ({ ...(await load<object>()), post: vi.fn() }));
const posted = vi.mocked(post);

const templates = ['A', 'B'].map((n, v) => ({ n, v }));
const reply = (more: Partial<Field> = {}): Field => ({
  dbname: 'intro',
  id: 'intro',
  uitype: 'reply',
  visible: true,
  source: { options: templates },
  ...more,
});
const plan: Field = {
  id: 'plantype1',
  type: 'radiolink',
  value: 1,
  visible: true,
  source: { options: [{ n: '添加新日程', v: 1 }] },
};

/** The page with a reply, a choice about the schedule, and the entry that belongs to it. */
function openReply(...fields: Field[]) {
  document.body.innerHTML = '<div id="app"></div>';
  const bill = {
    ui: { title: 'x' },
    groups: [
      { dbname: 'g', id: 'g', visible: true, fields: [...fields, { ...plan }] },
      { id: 'plantype1_1', fields: [{ id: '@title1', uitype: 'textbox', value: 'server', visible: true }] },
      { id: 'plantype1_2', visible: true, fields: [{ dbname: 'b', defvalue: 5 }] },
    ],
    tools: [{ title: '保存', cmdkey: 'bill.dosave', url: 'save.ashx' }],
  };
  const qvml: PageDocument = { header: {}, body: { model: 'bill', action: 'init', bill } };
  const url = 'http://erp/sysn/view/reply.ashx';
  const phone = openFakePage({ qvml, url }, { hosturl: 'http://erp/sysa' });
  installDocumentHelpers();
  ui.toast = vi.fn();
  startReply();
  const page = window.newApp as ReplyPage;
  return {
    ...phone,
    page,
    field: page.bill.groups![0]!.fields[0]!,
    schedule: page.bill.groups![1]!.fields[0]!,
    save: () => page.topBarClick(page.topbar.tools![0]),
    tap: async (text: string) => {
      const buttons = Array.from(document.querySelectorAll('button'));
      buttons.find(({ textContent }) => textContent!.trim() === text)!.click();
      await new Promise((resolve) => setTimeout(resolve));
    },
  };
}

beforeEach(() => void posted.mockReset());

test('template and own text stay while the other is shown; the choice of a schedule shows its fields', async () => {
  const { page, field, schedule, tap, save } = openReply(reply());
  await tap('B');
  await tap('自由填写');
  expect(field.value).toBe('');
  await save();
  expect(ui.toast).toHaveBeenCalledWith('自由填写不可为空');
  const input = document.querySelector<HTMLTextAreaElement>('.reply-text textarea')!;
  input.value = 'own';
  input.dispatchEvent(new Event('input'));
  expect(schedule.value).toBe('own');
  await tap('选择模板');
  expect([field.value, schedule.value]).toEqual(['B', 'B']);
  await tap('自由填写');
  expect(field.value).toBe('own');

  const [, first, second] = page.bill.groups!;
  expect([page.fieldIndex[0]!.caption, page.fieldIndex[0]!.source!.options![0]!.n]).toEqual([
    '生成新日程',
    '添加',
  ]);
  expect([first!, second!].map((group) => page.showGroup(group))).toEqual([true, false]);
  page.fieldIndex[0]!.value = 2;
  expect([first!, second!].map((group) => page.showGroup(group))).toEqual([false, true]);
});

test('a reply is posted with its values first, again when the server asks, and its templates are renewed', async () => {
  const { page, field, save } = openReply(reply());
  ui.confirm = vi.fn().mockResolvedValue('confirm');
  const options = [{ n: 'C', v: 3 }];
  posted
    .mockResolvedValueOnce(question('?', 's'))
    .mockResolvedValueOnce({ header: {}, body: { model: 'source', source: { options } } });
  app.sendMessage = vi.fn();
  await save();
  const [first, second] = allRequests();
  expect(first).toMatchObject({ url: 'http://erp/sysn/view/save.ashx', cmdkey: 'SysBillSave' });
  expect(first!.pairs.slice(1)).toEqual([
    ['intro', 'A'],
    ['plantype1', 1],
    ['@title1', 'A'],
    ['b', 5],
    ['__uilayout', expect.anything()],
    ['__billuiinfo', '{"title":"x"}'],
  ]);
  expect(second!.values.sysbreakscriptitem_s).toBe('1');
  const [name, answer] = vi.mocked(app.sendMessage).mock.lastCall!;
  expect(name).toBe('onRefreshBillOptions');
  page.takeTemplates(answer as PageDocument);
  expect([field.source!.options, field.value]).toEqual([options, 'A']);
});

test.each<[given: string, field: Partial<Field>, value: unknown, isWritten: boolean, scheduled: string]>([
  ['nothing', {}, 'A', false, 'A'],
  ['a template', { value: 'B' }, 'B', false, 'B'],
  ['a text', { value: 'x' }, 'x', true, 'x'],
  ['no templates', { source: { options: [] } }, undefined, true, 'server'],
])('a reply starts with %s; the schedule says the same', (_, given, value, isWritten, scheduled) => {
  const { field, schedule } = openReply(reply(given));
  expect([field.value, schedule.value]).toEqual([value, scheduled]);
  expect(Boolean(document.querySelector('.reply-text textarea'))).toBe(isWritten);
});
