import { mount } from '@vue/test-utils';
import { beforeEach, expect, test, vi } from 'vitest';
import { openFakePage } from '@/shell/fake-page';
import { blankCard, type CardItem, type ListCard } from './card';
import type { CardHost } from './card-host';
import ReportCard from './ReportCard.vue';

beforeEach(() => void openFakePage({}, { hosturl: 'http://erp/sysa' }));

const cardWith = (more: Partial<ListCard>) => ({ ...blankCard({ cols: [], row: [] }), ...more });

function show(card: Partial<ListCard>, more: Partial<CardHost> = {}) {
  const [liClick, toOtherPage] = [vi.fn(), vi.fn()];
  const page: CardHost = { list: [], testStatus: String, liClick, toOtherPage, ...more };
  return {
    page,
    liClick,
    toOtherPage,
    view: mount(ReportCard, { props: { page, card: cardWith(card), position: 0 } }),
  };
}

test.each<[string, CardItem, string, string]>([
  ['a phone number', { dbname: '{@mobile}', text: '138' }, 'a[href="tel:138"]', '138'],
  ['a price', { type: 'productPrice', value: 3, text: { 1: 3 } }, '.card-value', '3'],
  [
    'a coloured value with its unit',
    { type: 'textColor', textColor: 'red', text: 5, unit: '件' },
    '[style="color: red;"]',
    '5件',
  ],
  ['a link', { url: 'a', text: '<b>A</b>' }, 'button b', 'A'],
  ['a share', { uitype: 'progressbar', text: 0.256 }, 'i[style="width: 25.6%;"]', ''],
  ['none of a share that is no number', { uitype: 'progressbar', text: '无' }, '.card-value', '0%'],
  ['a progress', { uitype: 'progress', progress: 120, text: '提前' }, 'i[style="width: 100%;"]', ''],
  [
    'a picture of another host',
    { text: '<img src="http://other/a.png">', anyPictures: true },
    '[src^="http"]',
    '',
  ],
  ['no such picture in other texts', { text: '<img src="http://other/a.png">' }, 'img:not([src])', ''],
  ['markup without its scripts', { text: '<i onclick="x()">A</i>' }, 'i:not([onclick])', 'A'],
])('a field shows %s', (_, field, selector, text) => {
  expect(
    show({ fields: [field] })
      .view.find(selector)
      .text(),
  ).toBe(text);
});

test('a tap on a control is not one on the card; one on a line says so', async () => {
  const buttons = [{ text: '审批', url: 'a' }];
  const fields = [{ text: 'A' }];
  const { view, liClick, toOtherPage } = show({ headers: [{ text: '标题', url: 'b' }], buttons, fields });
  await view.find('.card-foot button').trigger('click');
  await view.find('h2 button').trigger('click');
  expect([toOtherPage.mock.calls.length, liClick.mock.calls.length]).toEqual([2, 0]);
  for (const part of ['.card-field', '.card-fields']) await view.find(part).trigger('click');
  expect(liClick.mock.calls.map(([, line]) => line)).toEqual([fields[0], undefined]);
});

test('in a list to choose from, links are texts', () => {
  const { view } = show(
    { headers: [{ text: 'A', url: 'a' }], fields: [{ text: 'B', url: 'b' }] },
    { model: 'callback' },
  );
  expect(view.findAll('button')).toEqual([]);
});

test('there, formatted texts stay links on some lists alone', () => {
  const field = { text: '<b>B</b>', type: 'html', url: 'b' };
  const links = [false, true].map((plainWhileChoosing) => {
    const { view } = show({ fields: [field] }, { model: 'callback', plainWhileChoosing });
    return view.findAll('button').length;
  });
  expect(links).toEqual([1, 0]);
});

test('cards inside a card can be ticked and tapped on their own', async () => {
  const child = cardWith({ headers: [{ text: '子项' }], levelText: '1-1' });
  const { view, liClick, page } = show({ childs: [child], isLevel: true }, { canTick: true });
  page.checkClick = vi.fn();
  expect(view.find('.child').text()).toContain('1-1');
  await view.find('.child').trigger('click');
  await view.findAll('input')[1]!.trigger('change');
  expect([liClick.mock.calls, vi.mocked(page.checkClick).mock.calls]).toEqual([
    [[child, undefined]],
    [[child]],
  ]);
});

test('a picture that does not come, or is missing, gives way to one that stands for it', async () => {
  const { view } = show({ avatar: [{ text: 'http://p' }] });
  const source = () => view.find('img').attributes('src');
  expect(source()).toBe('http://p');
  await view.find('img').trigger('error');
  expect(source()).toBe('../assets/img/product-noimg.png');
});

test('a card of a private script may lack what is empty', () => {
  const nothing = { avatar: undefined, status: undefined, fields: undefined, buttons: undefined } as object;
  expect(show({ headers: [{ text: '标题' }], ...nothing }).view.text()).toBe('标题');
  expect(show({ fields: [{ text: 'A' }], headers: undefined } as object).view.text()).toBe('A');
});

test('a link that stood in a text asks before it does something, and alone', async () => {
  const url = 'http://erp/a.asp?__msgid=delete';
  const text = '<b url="b.asp?ord=1">B</b>';
  const { view, toOtherPage } = show({
    headers: [{ text: 'A', url, isFromText: true }],
    fields: [{ text, url }],
  });
  ui.confirm = vi.fn().mockResolvedValueOnce('cancel').mockResolvedValue('confirm');
  ui.CQVMLPage = vi.fn();
  await view.find('h2 button').trigger('click');
  await view.find('b').trigger('click');
  expect(ui.CQVMLPage).toHaveBeenCalledOnce();
  expect([vi.mocked(ui.confirm).mock.calls.length, toOtherPage.mock.calls.length]).toEqual([1, 0]);
  await view.find('h2 button').trigger('click');
  expect(toOtherPage).toHaveBeenCalledOnce();
  // The columns of the list say what other links are.
  await view.find('.card-fields button').trigger('click');
  expect([vi.mocked(ui.confirm).mock.calls.length, toOtherPage.mock.calls.length]).toEqual([2, 2]);
});

test('what has no words of its own is named after the card', () => {
  const buttons = [{ text: '&nbsp;', type: 'panel', url: 'a' }];
  const { view } = show({ headers: [{ text: '<b>螺栓</b> M8' }], buttons }, { canTick: true });
  const named = view.findAll('[aria-label]').map((element) => element.attributes('aria-label'));
  expect(named).toEqual(['螺栓 M8', '添加 螺栓 M8']);
});
