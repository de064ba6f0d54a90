import { mount } from '@vue/test-utils';
import { expect, test, vi } from 'vitest';
import { fieldComponents } from '@/fields/components';
import { previewTapped } from '@/frame/previews';
import { frameComponents } from '@/frame/components';
import type { Field } from '@/shell/page-document';
import DetailGroup from './DetailGroup.vue';
import { openDetail } from './fake-detail';

vi.mock('@/shell/requests', async (load) => ({ ...(await load<object>()), post: vi.fn() }));

/** A group of a bill, as it is drawn. */
function draw(title: string, fields: Field[]) {
  const group = { title, visible: true, fields: fields.map((field) => ({ ...field, visible: true })) };
  const { page, asked } = openDetail({ groups: [group] });
  asked();
  const components = { ...fieldComponents, ...frameComponents };
  return { asked, view: mount(DetailGroup, { props: { page, group }, global: { components } }) };
}

test('the result of an inspection lists all its files, and opens those that the user may see', async () => {
  const files = ['1', 0, undefined].map((isDetailsPower, place) => ({
    filename: `${place}.jpg`,
    filepath: `/up/${place}.jpg`,
    isDetailsPower,
  }));
  const { asked, view } = draw('产品质检信息', [
    { caption: '附件', dbname: 'FileID', uitype: 'uploadbox', value: '', files },
    { caption: '电话', dbname: 'tel', dbtype: 'mobile', text: '138' },
  ]);
  expect(view.findAll('.file-name').map((name) => name.text())).toEqual(['0.jpg', '1.jpg', '2.jpg']);
  for (const file of view.findAll('.file')) await file.trigger('click');
  expect(asked()).toEqual([['previewFile', 'http://erp/up/0.jpg', '0.jpg']]);
  expect(view.find('a[href="tel:138"]').text()).toBe('138');
});

test('a tap on the picture of a product opens it', () => {
  const { asked, view } = draw('基本信息', [{ dbname: 'productPhoto', value: '/a.png' }]);
  const { element } = view.find('img');
  document.body.append(element);
  expect(previewTapped(element)).toBe(true);
  const address = 'http://erp/a.png';
  expect(asked()).toEqual([['QVImageView', 0, 0, 0, 0, address, '', 0, [address]]]);
});

test('a table without rows is not there', () => {
  const listview = { headers: [], rows: null as never };
  const { view } = draw('明细', [{ istable: 1, uitype: 'listview', listview } as Field]);
  expect(view.find('table').isVisible()).toBe(false);
});

test('formatted texts show pictures of other hosts; other texts have none', () => {
  const text = '<img src="http://other/a.png">';
  const { view } = draw('基本信息', [{ text, type: 'webbox' }, { text }]);
  const [first, second] = view.findAll('img').map(({ element }) => element.outerHTML);
  expect([first, second]).toEqual(['<img src="http://other/a.png" referrerpolicy="no-referrer">', '<img>']);
});

test('only the links of columns act without a question', async () => {
  vi.stubGlobal(
    'IntersectionObserver',
    class {
      observe() {}
      disconnect() {}
    },
  );
  const address = 'a.ashx?__msgid=x&ord=2';
  const headers = [
    { dbname: 'title', formathtml: `script:app.CLinkHtml('@title','${address}',1,1)` },
    { dbname: 'note' },
  ];
  const listview = {
    headers,
    vheaders: [headers.map((_, colindex) => ({ text: `列${colindex}`, colindex }))],
    rows: [['螺栓', `<u url="${address}">差</u>`]],
  };
  const { view } = draw('采购明细', [{ uitype: 'listview', listview } as never]);
  ui.CQVMLPage = vi.fn();
  ui.confirm = vi.fn().mockResolvedValue('cancel');
  const links = view.findAll('u');
  for (const link of links) await link.trigger('click');
  expect(links.map((link) => link.text())).toEqual(['螺栓', '差']);
  expect(vi.mocked(ui.CQVMLPage).mock.calls).toEqual([[links[0]!.element]]);
  expect(ui.confirm).toHaveBeenCalledOnce();
});
