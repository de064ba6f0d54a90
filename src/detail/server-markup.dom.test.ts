import { beforeEach, expect, test, vi } from 'vitest';
import { type FakePage, openFakePage } from '@/shell/fake-page';
import { cleanMarkup } from '@/shell/markup';
import { previewTapped } from '@/frame/previews';
import { fileRecords, openFile } from './files';
import { pageMarkup, replyMarkup } from '@/fields/server-markup';

let phone: FakePage;
beforeEach(() => {
  const url = 'http://erp/app/sysn/view/store/a.ashx';
  phone = openFakePage({ url }, { hosturl: 'http://erp/app/sysa', session: 's1' });
  info.hosturl = 'http://erp/app/sysa';
  phone.asked();
});

test.each([
  ['a < b?', 'a < b?'],
  ['<p><img src="/SYSA/a.png"></p>', '<div><p><img src="http://erp/SYSA/a.png?MobTaken=s1"></p></div>'],
  ['<img src="/up/a.png?b=1">', '<div><img src="http://erp/app/sysa/up/a.png?b=1&amp;MobTaken=s1"></div>'],
  ['<b>a</b>\nb', '<div><b>a</b><br>b</div>'],
  ['<a href="/app/a.txt">a</a>', '<div><a url="http://erp/app/a.txt?MobTaken=s1">a</a></div>'],
  [`<a href="javascript:app.OpenUrl('a')">a</a>`, `<div><a href="javascript:app.OpenUrl('a')">a</a></div>`],
  ['<img src="/sysa/a.png?MobTaken=x">', '<div><img src="http://erp/sysa/a.png?MobTaken=x"></div>'],
  [
    '<img src="data:image/png;base64,A"><a href="tel:1">1</a>',
    '<div><img src="data:image/png;base64,A"><a url="tel:1">1</a></div>',
  ],
])('%j is shown as %j', (text, shown) => expect(pageMarkup(text)).toBe(shown));

test('the session goes to no other host', () => {
  for (const address of ['//other/a.png', 'http://erp.other/a.png', 'http://other/?http://erp/']) {
    const markup = `<img src="${address}"><a href="${address}">a</a>`;
    for (const shown of [pageMarkup(markup), replyMarkup(markup)]) expect(shown).not.toContain('s1');
  }
});

test('addresses of replies begin at the host URL', () => {
  expect(replyMarkup(`<img src='/up/a.png' alt='a'><a href='b.txt?c=1'>b</a>`)).toBe(
    '<img alt="a" src="http://erp/app/sysa/up/a.png?MobTaken=s1">' +
      '<a url="http://erp/app/sysa/b.txt?c=1&amp;MobTaken=s1">b</a>',
  );
});

test('cells tell of files, of which the user may open most', () => {
  const record = { FileID: 1, FileName: 'A.DOCX', FilePath: '~/up/1.docx', Size: 9 };
  const files = fileRecords(JSON.stringify([record, { ...record, Verify: '0' }]));
  expect(files[0]).toEqual({
    filename: 'A.DOCX',
    filepath: '/up/1.docx',
    size: 9,
    type: 'doc',
    isDetailsPower: 1,
    fileUrl: 'http://erp/app/up/1.docx',
  });
  files.forEach(openFile);
  expect(phone.asked()).toEqual([['previewFile', 'http://erp/app/up/1.docx', 'A.DOCX']]);
  expect(['', '{x', undefined].map((text) => fileRecords(text))).toEqual([[], [], []]);
});

test('a file that a text names opens at once, unless its address tells the server to do something', async () => {
  ui.confirm = vi.fn(() => Promise.resolve('cancel')) as never;
  const files = ['delete.pdf', 'a.asp?__msgid=delete'].map((file) => `<a url="http://erp/${file}">a</a>`);
  document.body.innerHTML = cleanMarkup(files.join(''));
  document.querySelectorAll('a').forEach(previewTapped);
  await new Promise(setImmediate);
  expect(ui.confirm).toHaveBeenCalledOnce();
  expect(phone.asked()).toEqual([['previewFile', 'http://erp/delete.pdf', 'a']]);
});

test('a tap shows all pictures from the one that was tapped, or the file of a link', () => {
  const pictures = ['http://erp/1.png', 'http://erp/2.png', 'icon.png'].map((src) => `<img src="${src}">`);
  document.body.innerHTML = `${pictures.join('')}<i isclick="false"></i><img class="thumbnail" src="http://erp/3.png">${cleanMarkup(
    '<a href="http://erp/0.txt" url="http://erp/a.txt"><b>a</b></a><a url="http://other/b.txt">b</a><a href="#">c</a>',
  )}`;
  const tapped = Array.from(document.querySelectorAll('img, i, b, a + a')).map(previewTapped);
  expect(tapped).toEqual([true, true, false, false, true, true, true, false]);
  const all = ['http://erp/1.png', 'http://erp/2.png', 'http://erp/3.png'];
  expect(phone.asked()).toEqual([
    ['QVImageView', 0, 0, 0, 0, all[0], '', 0, all],
    ['QVImageView', 0, 0, 0, 0, all[1], '', 1, all],
    ['QVImageView', 0, 0, 0, 0, 'http://erp/3.png', '', 0, ['http://erp/3.png']],
    ['previewFile', 'http://erp/0.txt', 'a'],
    ['previewFile', 'http://erp/a.txt', 'a'],
    ['previewFile', 'http://other/b.txt', 'b'],
  ]);
});
