import { beforeEach, describe, expect, test } from 'vitest';
import type { InsertRequest } from './editor-functions';
import { type FakePage, openFakePage } from './fake-page';
import { toPost, toShow } from './rich-markup';
import { RichText } from './rich-text';

// The editor looks where its cursor is, to bring it into view.
Range.prototype.getBoundingClientRect = () => new DOMRect();

const server = 'http://erp.example:81';
let page: FakePage;

beforeEach(() => {
  page = openFakePage({}, { hosturl: `${server}/sysa` });
});

/** An editor with the id 1, which isn't focused. */
function edit(html = ''): RichText {
  const area = document.createElement('div');
  document.body.append(area);
  const editor = (window.editorMap[1] = new RichText(area));
  window.insertHTML({ type: 'html', html }, 1, true, true);
  return editor;
}

const select = (index: number, length = 0) => {
  const [text] = document.querySelector('.ql-editor')!.querySelector('p')!.childNodes;
  document.querySelector<HTMLElement>('.ql-editor')!.focus();
  getSelection()!.setBaseAndExtent(text!, index, text!, index + length);
};

const contents = () => window.getEditorContents(1);

test.each([
  ['<img src="upload/a.png">', `<img src="${server}/upload/a.png">`, '<img src="/upload/a.png">'],
  [`<a href="/f/it's.doc">'"//x"</a>`, `<a href="${server}/f/it's.doc">'"//x"</a>`, undefined],
  ['<a href="http://x.example/a">a</a><a href="#b">b</a>', undefined, undefined],
  ['a & b\nc', 'a &amp; b<br>c', 'a &amp; b<br>c'],
  ['<p class="ql-align-center">a</p>', '<p class="ql-align-center" style="text-align: center; ">a</p>', null],
  ['<p>a<span class="ql-cursor">??</span></p><p><br></p><p></p>', null, '<p>a</p>'],
  ['<br>', undefined, ''],
])('%s is shown and posted with the right addresses', (markup, shown = markup, posted = markup) => {
  if (shown !== null) expect(toShow(markup)).toBe(shown);
  if (posted !== null) expect(toPost(toShow(markup))).toBe(posted);
});

test('a text that is only looked at stays as it was written; a change keeps the formats around it', () => {
  const text =
    '<h3>a</h3><div>b <b>c</b> d</div><ul><li>e<ol><li>f</li></ol></li></ul>' +
    '<p style="text-align: center;"><span style="font-size: 18px;">g</span></p>';
  const editor = edit(text);
  expect(contents()).toBe(text);
  editor.insert('!', 0);
  expect(contents()).toBe(
    text.replace('a', '!a').replace(/div/g, 'p').replace('<b>', '<strong>').replace('</b>', '</strong>'),
  );
});

test('a change keeps the colours and sizes of texts from older editors', () => {
  edit('<p><font color="red" size="5">a</font></p>').insert('!', 1);
  expect(contents()).toBe('<p><span style="font-size: x-large; color: red;">a</span>!</p>');
});

test('nothing in a text runs, and pictures of other hosts stay without being fetched', () => {
  const editor = edit(
    '<p onclick="x()">a<img src="http://other.example/a.png" onerror="x()"><script>x()</script></p>',
  );
  expect(document.querySelector('.ql-editor')!.innerHTML).toBe(
    '<p>a<img data-address="http://other.example/a.png"></p>',
  );
  editor.insert('b', 0);
  expect(contents()).toBe('<p>ba<img src="http://other.example/a.png"></p>');
});

test.each([
  '<p>a</p>',
  '<ul><li>a</li></ul>',
  '<blockquote>a</blockquote>',
  '<table><tbody><tr><td>a</td><td>b</td></tr></tbody></table>',
])('the Tab key leads out of %s, forwards and backwards, and changes nothing', (text) => {
  document.body.innerHTML = '';
  edit(text);
  const area = document.querySelector<HTMLElement>('.ql-editor')!;
  area.focus();
  getSelection()!.selectAllChildren(area);
  for (const shiftKey of [false, true]) {
    const press = new KeyboardEvent('keydown', { key: 'Tab', shiftKey, bubbles: true, cancelable: true });
    area.dispatchEvent(press);
    expect([press.defaultPrevented, contents()]).toEqual([false, text]);
  }
});

const insert = (request: InsertRequest, canInsert?: boolean) => window.insertHTML(request, 1, canInsert);

describe('the host', () => {
  test('formats what is selected, and nothing while the editor isn’t focused', () => {
    edit('<p>abc</p>');
    window.setBold(true, 1);
    expect(contents()).toBe('<p>abc</p>');
    select(1, 1);
    window.setBold(true, 1);
    window.setFontSize('large', 1);
    expect(contents()).toBe('<p>a<strong style="font-size: large;">b</strong>c</p>');
  });

  test('inserts at the cursor, or one thing after the other where it last was', () => {
    edit('<p>abc</p>');
    insert({ type: 'text', html: '!' });
    expect(contents()).toBe('<p>abc</p>');
    page.store.editorindex = '2';
    insert({ type: 'img', html: null }, true);
    insert({ type: 'img', html: "<img src='upload/1.png'>" }, true);
    insert({ type: 'text', html: '说' }, true);
    expect(contents()).toBe('<p>ab<img src="/upload/1.png">说c</p>');
    select(1);
    insert({ type: 'file', html: '<a href="f.doc">f</a>' });
    expect(contents()).toMatch(/^<p>a<a href="\/f.doc"[^>]*>f<\/a>b/);
  });

  test('inserts one thing after the other at the cursor, which then stands behind them', () => {
    const editor = edit('<p>abc</p>');
    select(3);
    for (const html of ['1', '2', '3']) insert({ type: 'text', html });
    expect([contents(), editor.selection]).toEqual(['<p>abc123</p>', { index: 6, length: 0 }]);
  });

  test('may replace all by a plain text', () => {
    edit('<p>abc</p>');
    window.setEditorHTML('<b>a</b>', 1);
    expect(contents()).toBe('<p>&lt;b&gt;a&lt;/b&gt;</p>');
  });
});
