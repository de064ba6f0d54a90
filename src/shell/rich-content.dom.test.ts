import { beforeEach, expect, test, vi } from 'vitest';
import { type FakePage, openFakePage } from './fake-page';

const root = 'http://erp.example:8080';
let page: FakePage;

beforeEach(() => {
  page = openFakePage({}, { hosturl: `${root}/sysa`, session: 's1' });
  info.hosturl = `${root}/sysa`;
  window.host!.runtime.version = '3188.001';
  window.tool.__tmp_RootUrl = '';
});

const images = () => Array.from(document.querySelectorAll('img'));

test('addresses from the root of the server become whole, and no others', () => {
  const text = `<img src="/a.png"><a href='/b.doc'>b</a><img src="c.png"><a href="http://x.example/">x</a> src=/`;
  expect(window.tool.ConvertHtmlValueFromServer(text)).toBe(
    `<img src="${root}/a.png"><a href='${root}/b.doc'>b</a><img src="c.png"><a href="http://x.example/">x</a> src=/`,
  );
});

test('a picture is small, and a tap shows it with those beside it, once', () => {
  const outer = vi.fn();
  document.body.innerHTML = `<div id="text"><img src="/a.png" style="width:900px"><img src="${root}/b.GIF"><p><img src="${root}/c.png"></p></div><img src="icon.png">
    <img src="${root}/edit/sysimage/smile.png">`;
  document.body.addEventListener('click', outer, { once: true });
  window.tool.linkFormate();
  window.tool.linkFormate(1);
  expect(images().map((one) => one.getAttribute('style'))).toEqual([
    ...Array.from({ length: 3 }, () => 'max-width: 50px;max-height: 50px;'),
    null,
    null,
  ]);
  page.asked();
  images()[0]!.click();
  const all = [`${root}/sysa/a.png`, `${root}/c.png`];
  expect(page.asked()).toEqual([['QVImageView', 0, 0, 0, 0, all[0], '', 0, all]]);
  images()[2]!.click();
  expect(page.asked()).toEqual([['QVImageView', 0, 0, 0, 0, all[1], '', 0, [all[1]]]]);
  expect(outer).not.toHaveBeenCalled();

  // A host of that time can't show it.
  window.host!.runtime.version = '3187.999';
  images()[0]!.click();
  expect(page.asked()).toEqual([]);
  images()[1]!.click();
  expect([page.asked(), outer.mock.calls.length]).toEqual([[], 1]);
});

test.each([
  ['1', '#ffffff'],
  [0, '#7f000000'],
  [2, '#7f000000'],
])('the status bar is white for %s, or dimmed', (flag, colour) => {
  page.asked();
  window.changeStatusBar(flag);
  expect(page.asked()).toEqual([['changeStatusBar', colour]]);
});
