/*
 * Sends the form to a small local server, which hands out three prepared answers in turn: an
 * error, a blank one and a good one. The addresses it is asked for are recorded, to check how the
 * entries were written.
 */
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { expect, test, vi } from 'vitest';
import { FeedbackForm } from './feedback-form';
import { product } from './product';

test('suggestions go out escaped; a failure or an empty answer brings the entries back', async () => {
  const alert = vi.spyOn(window, 'alert').mockReturnValue();
  const asked: string[] = [];
  const answers: [number, string][] = [
    [500, 'x'],
    [200, ' '],
    [200, '<p onclick="x()">谢谢</p>'],
  ];
  const site = createServer((request, response) => {
    asked.push(request.url!);
    const [status, text] = answers.shift()!;
    // The page and the server differ in origin, so without this header the request couldn't read
    // the answer.
    response.writeHead(status, { 'Access-Control-Allow-Origin': '*' }).end(text);
  });
  // Port 0 lets the system choose a free one.
  await new Promise((resolve) => site.listen(0, () => resolve(0)));
  product.feedbackHandler = `http://localhost:${(site.address() as AddressInfo).port}/send`;

  const form = new FeedbackForm();
  // The request reports to this window member; without it the state would stay "writing".
  window.updatePage_buy = () => form.updatePage_buy();
  form.buy();
  form.name = '张三';
  form.buy();
  expect(alert.mock.calls.flat()).toEqual(['请填写您的姓名！', '请填写联系电话！']);
  Object.assign(form, { phone: '1 2', hope: 'a+b&c', uid: 'u', sort1: 's' });
  // The two checks above have alerted already, so the failures are the third and fourth alert.
  for (const failures of [3, 4]) {
    form.buy();
    expect(form.state).toBe('sending');
    await vi.waitFor(() => expect(form.state).toBe('writing'));
    expect([form.hope, alert.mock.calls.length]).toEqual(['a+b&c', failures]);
  }
  form.buy();
  await vi.waitFor(() => expect(form.state).toBe('answered'));
  expect(form.answer).toBe('<p>谢谢</p>');
  expect(asked[0]).toMatch(
    /^\/send\?uid=u&name=%u5F20%u4E09&company=&phone=1%202&email=&hope=a\+b%26c&sort1=s&sort2=&timestamp=\d+&date1=\d+$/,
  );
  form.clear();
  expect([form.name, form.hope, form.uid, form.sort1]).toEqual(['', '', 'u', 's']);
  site.close();
});
