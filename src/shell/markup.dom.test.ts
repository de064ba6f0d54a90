/*
 * Runs markup through the cleaner, the display of texts and the tap handler in a DOM, and checks
 * what is left, how it is labelled and what a tap sets off. The tap tests depend on an order: the
 * cleaner first turns links into data attributes, the result goes into the body, and a click that
 * bubbles to a listener there lets `tapMarkup` find the link. `app` and `ui` are shared globals
 * whose members are replaced by fakes, so a new page is opened before each test.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { openFakePage } from './fake-page';
import { showText } from './formatted-text';
import { cleanMarkup, tapMarkup } from './markup';
import { OWN_LINK } from './written-links';

// `void` drops the page that is returned, as the test runner would take a returned function for a
// cleanup.
beforeEach(() => void openFakePage({}, {}));

test('markup from outside loses everything that runs', () => {
  const clean = cleanMarkup(
    `<b style="color:red" onclick="alert(1)">a</b><img src="x" onerror="alert(1)"><script>alert(1)</script>
     <iframe src="x"></iframe><form action="x"></form><a href="javascript:alert(1)">b</a><style>*{}</style>`,
  );
  expect(clean).toContain('<b style="color:red">a</b><img src="x">');
  // `style>` with its bracket matches the end of a style element but not the style attribute,
  // which stays on the first tag.
  expect(clean).not.toMatch(/alert|iframe|form|style>/);
});

// In the second row, `\75` is the CSS escape for "u", so `\75 rl(` names a file without the word
// url; the cleaner drops values with any backslash. The last row brings the cleaner's own data
// attributes along, which are removed before it writes any itself.
test.each([
  [
    'its place',
    '<b url=http://evil.test style="position:fixed;top:0;left:0;z-index:9;transform:scale(9);color:#f00">急</b>',
    '<b style="color:#f00">急</b>',
  ],
  [
    'the company',
    `<img src=//evil.test/a.png alt=a><u url="\\\\evil.test/a">b</u>
     <p style="background:url(//evil.test/a);border-image:\\75 rl(//evil.test/a);margin:0">c</p>`,
    `<img alt="a"><u>b</u>
     <p style="margin:0">c</p>`,
  ],
  [
    'what it is',
    '<b id=sumDateData>a</b><img name=checkNum><a id=dealPageData>b</a>',
    '<b>a</b><img><a>b</a>',
  ],
  [
    'what it may call',
    `<b data-command="ui.close()" data-link="x">a</b><i onclick="ui.close()">b</i>`,
    '<b>a</b><i>b</i>',
  ],
])('markup from outside never leaves %s', (_, markup, clean) => {
  // Both texts are parsed and compared as nodes, so the quotes and the order of attributes don't
  // count.
  const [shown, expected] = [markup, clean].map(() => document.createElement('p'));
  shown!.innerHTML = cleanMarkup(markup);
  expected!.innerHTML = clean;
  expect(shown!.isEqualNode(expected!), shown!.innerHTML).toBe(true);
});

test('where a page says so, pictures of other hosts are shown, which learn nothing of it', () => {
  const shown = document.createElement('p');
  const picture = '<img src="//other.test/a.png" crossorigin="use-credentials" referrerpolicy="unsafe-url">';
  shown.innerHTML = cleanMarkup(`${picture}<img src="/b.png"><img src="javascript:x">`, true);
  // The sender's `referrerpolicy` is replaced, not kept. The company's own picture gets none, and
  // an address that names no host loses its `src` even in this mode.
  expect(shown.innerHTML).toBe(
    '<img src="//other.test/a.png" referrerpolicy="no-referrer"><img src="/b.png"><img>',
  );
});

test('a picture is fetched only where that changes nothing', () => {
  const shown = ['/a.png?x=1', '/delete.gif', '/a.ashx?__msgid=sys.fields.getbarcodeimage&code=1'];
  // An ending like .png is not enough: a script may stand earlier in the path, and a command may
  // stand in the query.
  const others = [
    '/a.asp?ord=1&__msgid=delete',
    '/delete.asp?ord=1',
    '/delete.asp/a.png',
    '/a.png?__cmdtag=x',
  ];
  const sources = (anyPictures: boolean) => {
    const element = document.createElement('p');
    element.innerHTML = cleanMarkup(
      [...shown, ...others].map((source) => `<img src="${source}">`).join(''),
      anyPictures,
    );
    // Only pictures that kept their address match, in document order, so one comparison shows both
    // what stayed and what went.
    return Array.from(element.querySelectorAll('[src]'), (picture) => picture.getAttribute('src'));
  };
  // Allowing other hosts must not loosen the rule for the company's own addresses, so both modes
  // give the same list.
  expect([sources(false), sources(true)]).toEqual([shown, shown]);
});

test('formatted content stays as the server sent it', () => {
  // Attribute values are compared letter by letter, so the styles are written as the cleaner joins
  // them: no space after the colon, no semicolon at the end. The picture's width of 50 stays below
  // the 300 from which a height of auto is added.
  const markup =
    '<table class="grid" border="1" cellpadding="4" width="100%" style="border-collapse:collapse"><tbody><tr>' +
    '<td nowrap="" width="120" style="border:1px solid rgb(204, 0, 0);padding:4px 8px;line-height:1.8">a</td></tr></tbody></table>' +
    '<input type="hidden" value="6901"><img isclick="false" noscale="1" src="/a.png" width="50" height="8">';
  const [shown, sent] = [cleanMarkup(markup), markup].map((text) => {
    const element = document.createElement('div');
    element.innerHTML = text;
    return element;
  });
  expect(shown!.isEqualNode(sent!), shown!.innerHTML).toBe(true);
});

/**
 * Gives undefined for a text that was shown plainly, as nothing then sets `data-markup`.
 */
function boxOf(text: string): string | undefined {
  const element = document.createElement('span');
  showText(element, text);
  return element.dataset.markup;
}

test('what does more than format words has a box of its own', () => {
  const texts = [
    '<b style="color:red">a</b>',
    '<b class="msg-mask">a</b>',
    '<i style="font-size:99vw">a</i>',
    '<p>a</p>',
    'a',
  ];
  // A class makes a box of what would be words, and so does 99vw, because only size words and px
  // or pt below forty count as word sizes. The paragraph has lines of its own and is named for
  // them.
  expect(texts.map(boxOf)).toEqual(['words', 'box', 'box', 'lines', undefined]);
});

function isSized(text: string): boolean {
  const element = document.createElement('span');
  showText(element, text);
  // Both attributes are asked for, so that a size mark counts only on an element that shows
  // markup.
  return element.matches('[data-markup][data-sized]');
}

test('a text with sizes of its own is known by them', () => {
  const sized = [
    '<div style="height:9px">a</div>',
    '<i style="width:1px">a</i>',
    '<i style="font:99px serif">a</i>',
    '<table height="9"><tr><td>a</td></tr></table>',
    'a<hr size="9">',
    '<img border="9" src="/a.png">',
    '<big><big>a</big></big>',
  ];
  // Near misses: `margin:0` has no digit from 1 to 9, and names with weight or color are no sizes
  // although they begin with font or border.
  const others = [
    '<p style="margin:0;font-weight:700;border-color:#111">a</p>',
    '<b style="color:#999">a</b><br>',
    'a',
  ];
  // Filtering instead of counting makes a failure name the texts that were misjudged.
  expect(sized.filter((text) => !isSized(text))).toEqual([]);
  expect(others.filter(isSized)).toEqual([]);
});

test('a link opens outside the pages of the client', () => {
  const page = openFakePage({ url: 'http://erp/sysn/view/a.ashx' }, { hosturl: 'http://erp/sysa' });
  const links = ['http://other.test/x?a=1', '#', 'sysn/view/b.htm', 'ftp://other.test/x/y'];
  const markup = links.map((link) => `<a href="${link}"><b>x</b></a>`).join('');
  // Texts of records name their links as those of pages.
  document.body.innerHTML = cleanMarkup(`${markup}<a url="ftp://other.test/z"><b>x</b></a>`);
  document.body.addEventListener('click', tapMarkup);
  expect(document.querySelector('[href]')).toBeNull();
  // The result is dropped on purpose: the list below is about the taps alone.
  page.asked();
  ui.toast = vi.fn();
  // The clicks land on the inner element, so the handler has to climb to the link. The one with
  // `#` has no address left and does nothing, while the two ftp links, one from `href` and one
  // from `url`, each bring a toast.
  for (const element of document.querySelectorAll('b')) element.click();
  // New content in the body doesn't remove its listeners, so this one would answer the clicks of
  // later tests, too.
  document.body.removeEventListener('click', tapMarkup);
  expect(page.asked()).toEqual([
    ['openWebVC', 'http://other.test/x?a=1'],
    ['openWebVC', 'http://erp/sysn/view/b.htm'],
  ]);
  expect(vi.mocked(ui.toast).mock.calls).toEqual([['链接无法打开'], ['链接无法打开']]);
});

test('a tap runs the known command of a link, or opens the page of an element', () => {
  const [openUrl, openPage] = [vi.fn(), vi.fn()];
  app.OpenUrl = openUrl;
  ui.CQVMLPage = openPage;
  // The second link's script does more than open a page; only the `app.OpenUrl` call is cut out of
  // it and kept.
  document.body.innerHTML = cleanMarkup(
    `<a href="javascript:app.OpenUrl('a.ashx')"><i>1</i></a><a onclick="window.event.stopPropagation();app.OpenUrl('b.ashx')">2</a><u url="c">3</u>`,
  );
  document.body.addEventListener('click', tapMarkup, { once: false });
  for (const selector of ['i', 'a + a', 'u']) document.querySelector<HTMLElement>(selector)!.click();
  document.body.removeEventListener('click', tapMarkup);
  expect(openUrl.mock.calls).toEqual([['a.ashx'], ['b.ashx']]);
  expect(openPage).toHaveBeenCalledWith(document.querySelector('u'));
});

/** Taps the first element of a text, and gives what the user was asked and what opened. */
function tapText(markup: string, answer: string) {
  const opened: string[] = [];
  app.OpenUrl = (url) => void opened.push(url);
  ui.CQVMLPage = (element) => void opened.push(element.getAttribute('url')!);
  ui.confirm = vi.fn(() => Promise.resolve(answer)) as never;
  document.body.innerHTML = cleanMarkup(markup);
  document.body.addEventListener('click', tapMarkup, { once: true });
  (document.body.firstElementChild as HTMLElement).click();
  // `opened` is the live array and may still grow after the return, while `asked` is counted now,
  // so the question must have come during the click itself.
  return { opened, asked: vi.mocked(ui.confirm).mock.calls.length };
}

test.each([
  `<b onclick="app.OpenUrl('add.asp?__msgid=delete&amp;ord=2')">a</b>`,
  `<b onclick="app.OpenUrl('a.asp?ord=2&amp;\\u005f_MsgID=x')">a</b>`,
  '<b url="a.asp?ord=2&amp;%5F_sys_msgid=sdk_sys_ApproveCallBack">a</b>',
  '<b url="a.asp?__cmd&#10;tag=x">a</b>',
  '<b url="a.asp?__m%sgid=x">a</b>',
  '<b url="../Notice/%u0044elete.asp?ord=2">a</b>',
  '<b url="a.asp?isDelete=1">a</b>',
])('the user is asked before a link in a text does something: %s', async (markup) => {
  const refused = tapText(markup, 'cancel');
  // Lets the answered promise run on first; an empty list straight after the click would prove
  // nothing.
  await new Promise(setImmediate);
  expect(refused).toEqual({ opened: [], asked: 1 });
  const agreed = tapText(markup, 'confirm');
  await vi.waitFor(() => expect(agreed.opened).toHaveLength(1));
});

// Here the telling words stand inside a value or within a longer name, or the link carries the
// mark of the page's own links.
test.each([
  `<b onclick="app.OpenUrl('a.asp?ord=2&amp;back=x%3F__msgid%3Ddelete')">a</b>`,
  '<b url="a.asp?name=delete&amp;my__msgid=1">a</b>',
  `<b url="a.asp?__msgid=x" ${OWN_LINK}>a</b>`,
])('any other link opens in the same tap: %s', (markup) => {
  // With "cancel" as the answer, a question would have kept the link shut.
  const { opened, asked } = tapText(markup, 'cancel');
  expect([opened.length, asked]).toEqual([1, 0]);
});

// Columns are the text, the words seen and the white space. A `<br>` makes the line break after it
// meaningless, hence "normal"; a script leaves nothing once cleaned, so its source is shown as
// plain text.
test.each([
  ['a < b & c\nd', 'a < b & c\nd', 'pre-line'],
  ['a<br>\nb', 'a\nb', 'normal'],
  ['<b>a</b>\nb', 'a\nb', 'pre-line'],
  ['<无>', '<无>', 'pre-line'],
  ['钢管<DN50>厚', '钢管<DN50>厚', 'pre-line'],
  ['a<b and c>d<p5>', 'a<b and c>d<p5>', 'pre-line'],
  ['a<br/>b', 'ab', 'normal'],
  ['<font color=red>a', 'a', 'pre-line'],
  ['5m&sup2;', '5m²', 'pre-line'],
  ['&nbsp;', '\u00a0', 'pre-line'],
  ['<script>alert("没有权限")</script>', '<script>alert("没有权限")</script>', 'pre-line'],
])('%j is shown as %j', (text, shown, whiteSpace) => {
  const element = document.createElement('p');
  showText(element, text);
  expect([element.textContent, element.style.whiteSpace]).toEqual([shown, whiteSpace]);
});
