/*
 * Checks how a post deals with answers in which the server asks for confirmation. The network call
 * is replaced by queued answers, and the user's reply by a spy on ui.confirm. The tests then
 * compare which posts went out and how often the user was asked.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { DECLINED, postAndAsk, postWithoutAsking } from './consent';
import { openFakePage } from './fake-page';
import { allRequests } from './fake-post';
import { post } from './requests';

// Only post is replaced; the rest of the module stays real.
vi.mock('./requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
const posted = vi.mocked(post);

const question = (sign: string) =>
  `<ajaxscript>var breakcallbacksign='${sign}';var result=(window.confirm("继续吗？")?1:0);</ajaxscript>`;

// The reset also drops queued answers that a test didn't use.
beforeEach(() => {
  openFakePage();
  posted.mockReset();
});

// The value 0 must survive into the consent post.
test.each([
  ['the text of an envelope', '{"model":"bill","datas":[{"id":"a","val":0}]}', [['a', 0]]],
  ['an envelope', { model: 'bill', datas: [{ id: 'a', val: 0 }] }, [['a', 0]]],
  ['a command without values', { model: 'bill', action: undefined }, []],
  ['a command whose values are null', '{"model":"bill","datas":null}', []],
])('each question is asked, and its consent goes alone with %s', async (_name, envelope, pairs) => {
  const ask = vi.spyOn(ui, 'confirm').mockResolvedValue('confirm');
  // Two questions, then the result: three posts in all, and each consent carries its own sign
  // only.
  posted.mockResolvedValueOnce(question('s1')).mockResolvedValueOnce(question('s2')).mockResolvedValue('x');
  expect(await postAndAsk('u', envelope, { unguarded: true })).toBe('x');
  expect(ask.mock.calls.map(([text]) => text)).toEqual(['继续吗？', '继续吗？']);
  expect(posted.mock.calls[0]).toEqual(['u', envelope, { unguarded: true }]);
  expect(allRequests().slice(1)).toEqual(
    ['s1', 's2'].map((sign) => ({
      url: 'u',
      options: { unguarded: true },
      model: 'bill',
      pairs: [...pairs, [`sysbreakscriptitem_${sign}`, '1']],
      values: expect.anything(),
    })),
  );
});

// Two posts, one for each call, and a single question: refusing sends nothing further.
test('who says no has refused the post; what only reads asks nothing', async () => {
  const ask = vi.spyOn(ui, 'confirm').mockResolvedValue('cancel');
  posted.mockResolvedValue(question('s1'));
  await expect(postAndAsk('u', {})).rejects.toBe(DECLINED);
  expect(await postWithoutAsking('u', {})).toBe(question('s1'));
  expect([posted.mock.calls.length, ask.mock.calls.length]).toEqual([2, 1]);
});
