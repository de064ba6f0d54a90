import { beforeEach, expect, test, vi } from 'vitest';
import { DECLINED, postAndAsk, postWithoutAsking } from './consent';
import { openFakePage } from './fake-page';
import { post } from './requests';

vi.mock('./requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
const posted = vi.mocked(post);

const question = (sign: string) =>
  `<ajaxscript>var breakcallbacksign='${sign}';var result=(window.confirm("继续吗？")?1:0);</ajaxscript>`;
const consent = (sign: string) => ({ id: `sysbreakscriptitem_${sign}`, val: '1' });

beforeEach(() => {
  openFakePage();
  posted.mockReset();
});

test.each([
  ['the text of an envelope', '{"model":"bill","datas":[{"id":"a","val":0}]}', [{ id: 'a', val: 0 }]],
  ['an envelope', { model: 'bill', datas: [{ id: 'a', val: 0 }] }, [{ id: 'a', val: 0 }]],
  ['a command without values', { model: 'bill', action: undefined }, []],
  ['a command whose values are null', '{"model":"bill","datas":null}', []],
])('each question is asked, and its consent goes alone with %s', async (_name, envelope, datas) => {
  const ask = vi.spyOn(ui, 'confirm').mockResolvedValue('confirm');
  posted.mockResolvedValueOnce(question('s1')).mockResolvedValueOnce(question('s2')).mockResolvedValue('x');
  expect(await postAndAsk('u', envelope, { unguarded: true })).toBe('x');
  expect(ask.mock.calls.map(([text]) => text)).toEqual(['继续吗？', '继续吗？']);
  const [first, ...agreed] = posted.mock.calls;
  expect(first).toEqual(['u', envelope, { unguarded: true }]);
  expect(agreed.map(([url, body, options]) => [url, JSON.parse(body as string), options])).toEqual(
    ['s1', 's2'].map((sign) => [
      'u',
      { model: 'bill', datas: [...datas, consent(sign)] },
      { unguarded: true },
    ]),
  );
});

test('who says no has refused the post; what only reads asks nothing', async () => {
  const ask = vi.spyOn(ui, 'confirm').mockResolvedValue('cancel');
  posted.mockResolvedValue(question('s1'));
  await expect(postAndAsk('u', {})).rejects.toBe(DECLINED);
  expect(await postWithoutAsking('u', {})).toBe(question('s1'));
  expect([posted.mock.calls.length, ask.mock.calls.length]).toEqual([2, 1]);
});
