import { beforeEach, expect, test, vi } from 'vitest';
import { openFakePage } from './fake-page';
import { cleanMarkup, showText, tapMarkup } from './markup';

beforeEach(() => void openFakePage({}, {}));

test('markup from outside loses everything that runs', () => {
  const clean = cleanMarkup(
    `<b style="color:red" onclick="alert(1)">a</b><img src="x" onerror="alert(1)"><script>alert(1)</script>
     <iframe src="x"></iframe><form action="x"></form><a href="javascript:alert(1)">b</a><style>*{}</style>`,
  );
  expect(clean).toContain('<b style="color:red">a</b><img src="x">');
  expect(clean).not.toMatch(/alert|iframe|form|style>/);
});

test('a tap runs the known command of a link, or opens the page of an element', () => {
  const [openUrl, openPage] = [vi.fn(), vi.fn()];
  app.OpenUrl = openUrl;
  ui.CQVMLPage = openPage;
  document.body.innerHTML = cleanMarkup(
    `<a href="javascript:app.OpenUrl('a.ashx')"><i>1</i></a><a onclick="return app.OpenUrl('b.ashx')">2</a><u url="c">3</u>`,
  );
  document.body.addEventListener('click', tapMarkup, { once: false });
  for (const selector of ['i', 'a + a', 'u']) document.querySelector<HTMLElement>(selector)!.click();
  document.body.removeEventListener('click', tapMarkup);
  expect(openUrl.mock.calls).toEqual([['a.ashx'], ['b.ashx']]);
  expect(openPage).toHaveBeenCalledWith(document.querySelector('u'));
});

test.each([
  ['a < b & c\nd', 'a < b & c\nd', 'pre-line'],
  ['a<br>\nb', 'a\nb', 'normal'],
  ['<b>a</b>\nb', 'a\nb', 'pre-line'],
  ['<无>', '<无>', 'pre-line'],
  ['<script>alert("没有权限")</script>', '<script>alert("没有权限")</script>', 'pre-line'],
])('%j is shown as %j', (text, shown, whiteSpace) => {
  const element = document.createElement('p');
  showText(element, text);
  expect([element.textContent, element.style.whiteSpace]).toEqual([shown, whiteSpace]);
});
