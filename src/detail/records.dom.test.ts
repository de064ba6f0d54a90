import { expect, test, vi } from 'vitest';
import { listField, openDetail, posted } from './fake-detail';
import { shownReplies } from './shown-cards';
import { stageSteps, workSteps } from './work-records';

vi.mock('@/shell/requests', async (load) => ({ ...(await load<object>()), post: vi.fn() }));

test('replies of older pages: when, what, and what colleagues say of it', () => {
  const comments = { source: { table: { rows: [['好', '王芳点评', '06-07']] } } };
  const fields = [
    { text: '{@time}' },
    { text: '{@name}' },
    { text: '{@intro}' },
    { text: '{@way}', caption: '方式' },
    { text: '{@add}', url: 'talk.asp?ord={@ord}', action: '{@_url}' },
    { text: '{@comments}' },
    { text: '{@ord}', caption: '数量' },
    { text: '{@ord}', caption: '赠送数量' },
  ];
  const cols = ['time', 'name', 'intro', 'way', 'add', 'comments', 'ord', '_url'].map((id) => ({ id }));
  const rows = [['06-06', '李雷', '<b>谈成</b>', '电话', '点评', JSON.stringify(comments), 7, '_url']];
  const { page } = openDetail({}, { version: '1' });
  const source = { type: 'table', table: { cols, rows, layout: { fields } } };
  const [card] = page.dealReplyMx({ source });
  expect(card).toMatchObject({
    headers: [{ text: '06-06' }, { text: '李雷' }],
    fields: [
      { caption: '洽谈内容', text: '<b>谈成</b>', type: 'html' },
      { caption: '方式', text: '电话' },
      { caption: '赠送数量', text: '7' },
    ],
    nums: { caption: '数量', text: '7' },
    buttons: [{ text: '点评', url: 'talk.asp?ord=7' }],
    replys: [{ name: '王芳', date: '06-07', intro: '好' }],
  });
  expect(shownReplies(page, { source })[0]!.childs![0]!.headers[0]!.text).toBe('王芳');
  expect(page.dealReplyMx({ source: { type: 'table' } })).toEqual([]);
});

test('replies of a list view have buttons in markup, or in the details of a column', () => {
  const { page } = openDetail({});
  const field = listField(
    ['id', 7, { title: '' }],
    ['name', '李雷', { title: '' }],
    ['intro', '<p>谈成</p>', { title: '' }],
    ['way', '电话', { title: '' }],
    ['do', '回复', { title: '', typejson: '{"url":"a.ashx?ord=@cells[id]"}' }],
    ['says', '好', { title: '' }],
    ['dpBtn', '<a url="b.ashx">点评</a>', { title: '' }],
  );
  const [card] = page.dealReplyMx(field);
  expect(card!.fields.map(({ caption }) => caption)).toEqual(['洽谈内容', '跟进方式', '点评']);
  expect(card!.buttons).toEqual([
    { text: '回复', url: 'a.ashx?ord=7' },
    { text: '点评', url: 'b.ashx' },
  ]);
});

test('two rows tell of a stage; one is started when the user agrees', async () => {
  const text = `<table>
    <tr url="a.asp"><td>1</td><td>设计</td><td>06-07</td><td>王芳</td></tr>
    <tr><td>执行中</td><td>40%</td><td> <input url="b.asp" value="启动"></td></tr><tr></tr>
    <tr><td>2</td><td>安装</td><td></td><td></td></tr></table>`;
  const [first, second] = stageSteps([{ text }]);
  const button = { url: 'b.asp', text: '启动' };
  expect(first).toEqual({
    title: '设计',
    time: '06-07',
    person: '王芳',
    url: 'a.asp',
    status: '执行中',
    progress: '40%',
    button,
  });
  expect(second).toEqual({ title: '安装', time: '', person: '', url: '' });

  const { page } = openDetail({});
  posted.mockReset();
  page.$refs.dialog = { creatDialog: vi.fn() };
  await page.toHandleUrl(button.url, button.text);
  expect(posted).not.toHaveBeenCalled();
  await page.sure();
  expect(posted.mock.lastCall![0]).toBe('http://erp/sysa/b.asp');
  expect(page.stageStartUrl).toBe('');
});

test('the last cell of a work record says how much is done', () => {
  openDetail({});
  const cells = ['1', '焊接', '进行中', '06-07', '', '王芳', '', '', '', '80%执行进度完成'];
  const field = listField(...cells.map((cell, place): [string, string] => [`c${place}`, cell]));
  expect(workSteps({ fields: [field] })).toEqual([
    { title: '焊接', time: '06-07', person: '王芳', status: '进行中', progress: '80%' },
  ]);
});
