/*
 * Checks composite fields, on forms and on scanned reports, from what they draw to what they post.
 * A fake form holds the records, a mocked post plays the server, and spies on window stand for the
 * functions of the page. Answers are queued on post before the call that uses them up. The later
 * tests ask for all fields of a form and change a discount, then read the page again to see what
 * was merged, kept or put back.
 */
import { enableAutoUnmount, mount } from '@vue/test-utils';
import { h } from 'vue';
import { afterEach, describe, expect, it, vi } from 'vitest';
import type { Field } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { currentWindow, type PageWindow } from '@/shell/surface';
import HtmlBox, { HtmlControl } from './composite-control';
import { changeDiscount, discountFields } from './discount-box';
import { edit, openFakeForm } from './fake-form';
import { field } from './field';
import InputText from './InputText.vue';
import { IntegerControl } from './integer-control';
import { NumberControl } from './number-control';
import { RadioControl } from './radio-control';
import ScanHtmlBox, { ScanHtmlControl } from './scan-composite-control';
import { showAll, showsAll, toggleMore } from './show-more';
import { TextControl } from './text-control';

enableAutoUnmount(afterEach);
// Only post is replaced; the module's other exports stay real. Vitest moves this call above the
// imports, so the modules under test get the mock too.
vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

const texts = (...titles: string[]): Field[] =>
  titles.map((title) => ({ uitype: 'text', title, dbname: title }));

/** What the page draws of a composite field. */
function draw(datas: Field, isScan = false) {
  openFakeForm({}, { bill: { groups: [{ fields: [datas] }] } });
  const component = isScan ? ScanHtmlBox : HtmlBox;
  // The one kind of field registered here, so it is the only one that can be drawn inside the
  // composite.
  const components = { 'input-text': field(TextControl, InputText) };
  return mount(() => h(component, { datas }), { global: { components }, attachTo: document.body });
}

/**
 * The labels in the order drawn, without empty ones, and the number of textareas, which is the
 * number of text inputs.
 */
const shown = (datas: Field) => {
  const view = draw(datas);
  const labels = view.findAll('label').map((label) => label.text());
  return [labels.filter(Boolean), view.findAll('textarea').length];
};

describe('a composite field shows', () => {
  // The first look that applies decides. A nameless, visible 考勤时间 is markup and a menu is nothing,
  // although both have a child, because their looks come before the general one for fields.
  it.each<[what: string, field: Field, labels: string[], inputs: number]>([
    ['its fields', { title: '周期', children: texts('a', 'b') }, ['周期', 'a', 'b'], 2],
    ['some the other way round', { dbname: 'salediv', children: texts('a', 'b') }, ['b', 'a'], 2],
    ['no kinds that it does not know', { children: [{ uitype: 'textlabel', title: 'a' }] }, [], 0],
    ['markup without a name', { visible: true, title: '考勤时间', children: texts('a') }, ['考勤时间'], 0],
    ['nothing for a menu', { dbname: 'handlemenuButton', children: texts('a') }, [], 0],
  ])('%s', (_, datas, labels, inputs) => {
    expect(shown(datas)).toEqual([labels, inputs]);
  });

  it('values in its markup, which stay what they are', () => {
    const options = [{ n: 'A', v: 1 }];
    // The name jtimebar is one of those whose markup is filled from the children before it is
    // drawn.
    const view = draw({
      dbname: 'jtimebar',
      visible: true,
      formathtml: '<b>@from</b> @to @kind @other<img src=x onerror="alert(1)">',
      children: [
        { dbname: 'from', value: '<i>1</i>' },
        { dbname: 'to', defvalue: '$&' },
        { dbname: 'kind', value: 1, source: { options } },
        { dbname: 'other', value: 2, source: { options } },
      ],
    });
    expect(view.get('b').text()).toBe('<i>1</i>');
    // The value of from is escaped and shows as typed. The default $& survives because the
    // replacement is a function, so it isn't read as a pattern. 1 is an option and appears as its
    // value, not as its name A; 2 is none and leaves nothing.
    expect(view.text()).toBe('<i>1</i> $& 1');
    expect(view.html()).not.toContain('onerror');
  });

  it('a picture large, and drawings in the viewer of the host', async () => {
    const text = draw({ formathtml: 'x <img src="/a.png">' });
    const preview = (window.previewImg = vi.fn());
    await text.get('img').trigger('click');
    expect(preview).toHaveBeenCalledWith(expect.stringContaining('/a.png'));
    // Under this name formathtml is a JSON list of drawings instead of markup.
    const view = draw({
      dbname: 'MobileDrawingImages',
      formathtml: '[{"Title":"A.ZIP","ImageSrc":"http://a"}]',
    });
    // The extension counts in capitals too: A.ZIP gets the rar sign in front of its title.
    expect(view.get('.file').text()).toBe('rarA.ZIP');
    // A list that can't be parsed draws no files and throws nothing.
    expect(draw({ dbname: 'MobileDrawingImages', formathtml: '{' }).findAll('.file').length).toBe(0);
  });

  it('the link that adds a scanned report to the summary', async () => {
    const save = (window.handleSaveOnce = vi.fn());
    // Drawn as a scan, since only the looks for scans know this name.
    const view = draw({ dbname: 'btnSaveSum' }, true);
    await view.get('button').trigger('click');
    expect(save).toHaveBeenCalledWith(view.get('button').element);
  });
});

it('only a customer is asked for by the composite field itself', () => {
  const { show } = openFakeForm();
  const problem = (datas: Field) => show(HtmlControl, { notnull: 1, ...datas }).problem();
  // A blank counts as no customer. 周期 is mandatory as well, but leaves the check to the fields
  // inside it.
  expect(problem({ title: '关联客户', text: ' ' })).toBe('关联客户不可为空');
  expect(problem({ title: '周期', text: '' })).toBe('');
  const { isChecked } = new ScanHtmlControl({});
  expect(isChecked).toBe(false);
});

it('a report that is scanned hides what its server doesn’t want shown, and takes only documents', async () => {
  const loadRefreshData1 = vi.fn();
  const { show } = openFakeForm({}, { loadRefreshData1 });
  const isHidden = (nshow?: unknown) => show(ScanHtmlControl, { nshow } as Field).hidden;
  // Only a value that was sent and means no hides the report; null and undefined count as not
  // sent.
  expect([false, 0, '0', '', null, undefined, 1].map(isHidden)).toEqual([
    true,
    true,
    true,
    true,
    false,
    false,
    false,
  ]);
  // The server has answered with a script alone.
  vi.mocked(post).mockResolvedValueOnce(undefined);
  // With no document in the answer there is nothing to merge, so the page must not be refreshed.
  await showAll(show(ScanHtmlControl, { dbname: 'setmore' }));
  expect(loadRefreshData1).not.toHaveBeenCalled();
});

// Guards against 0 being taken for empty on its way from the controls to the posted values,
// whether it was typed as text or chosen as the number of an option.
it('a 0 that is typed or chosen inside a composite field is posted', () => {
  const options = [{ n: '否', v: 0 }];
  const children: Field[] = [
    { dbname: 'days', value: 3 },
    { dbname: 'isTaxed', value: 1, text: '是', source: { options } },
    { dbname: 'hours', value: 8 },
  ];
  const form = openFakeForm({}, { bill: { groups: [{ fields: [{ children }] }] } });
  const [days, isTaxed, hours] = newApp!.bill!.groups![0]!.fields[0]!.children!;
  edit(form.show(IntegerControl, days!), '0');
  edit(form.show(NumberControl, hours!), '0');
  form.show(RadioControl, isTaxed!).choose(options[0]!);
  const values = Bill.NetVerGetBillCBParams();
  expect(['days', 'isTaxed', 'hours'].map((name) => values.get(name))).toEqual(['0', '0', '0']);
});

/**
 * Looks the record up anew at each call, so that a check after an answer sees what the page holds
 * by then.
 */
const at = (place: number) => newApp!.bill!.groups![0]!.fields[place]!;
const answer = (value: string) => ({
  header: {},
  body: { callback: { newbill: { groups: [{ fields: [{ dbname: 'a', value }] }] } } },
});

describe('a form asked for all its fields', () => {
  const toggle: Field = { dbname: 'setmore', formathtml: '<div ismore="0"></div>' };

  function open(url: string, ...fields: Field[]) {
    // The toggle is copied for each form, because what a test changes on it would otherwise carry
    // over to the next. It stands last, which is why it is found at fields.length.
    const form = openFakeForm(
      {},
      { bill: { groups: [{ fields: [...fields, { ...toggle }] }] }, hasAddress: true },
    );
    (currentWindow() as PageWindow).url = url;
    window.getvirurl = (address) => address!;
    const getParams = (window.getParams = vi.fn(() => ''));
    const control = form.show(HtmlControl, at(fields.length));
    // Leaves out the first three arguments and reads the last call only when asked, after the
    // request was made.
    return { control, asked: () => (getParams.mock.lastCall as unknown[] | undefined)!.slice(3) };
  }

  it('shows them, new ones with their texts, and keeps the rows of its list', async () => {
    const rows = { headers: [], rows: [['1']] };
    const { control, asked } = open(
      'http://erp/sysn/a.ashx',
      { dbname: 'a', visible: false },
      { dbname: 'addressID', visible: false },
      { dbname: 'bz', uitype: 'selectbox' },
      { dbname: 'lines', uitype: 'listview', listview: rows },
      { title: '考勤时间', formathtml: '8' },
    );
    const options = [{ n: 'EUR', v: 2 }];
    const fields: Field[] = [
      { dbname: 'bz', uitype: 'selectbox', defvalue: '2', source: { options } },
      { dbname: 'lines', uitype: 'listview', listview: { headers: [], rows: [] } },
      { title: '考勤时间', formathtml: '9' },
      { title: '备注' },
    ];
    const layout = ['a', 'addressID'].map((dbname) => ({ dbname, nshow: true }));
    // The second layout has no fields, which the merge has to bear.
    const callback = { layouts: [{ fields: layout }, {}], newbill: { groups: [{ fields }] } };
    vi.mocked(post).mockResolvedValueOnce({ header: {}, body: { callback } });
    await toggleMore(control);
    expect(asked()).toEqual(['SYSBillFieldCallBack', 'ShowBillMoreFields']);
    // The layout asks for both, yet addressID stays hidden.
    expect([at(0).visible, at(1).visible]).toEqual([true, false]);
    // The default is the text 2 and the option holds the number 2. They match, and the record
    // takes the option's number and name.
    expect(at(2)).toMatchObject({ text: 'EUR', value: 2 });
    // The answer brings the list without rows; the row that was there is kept.
    expect(at(3).listview!.rows).toEqual([['1']]);
    expect(at(4)).toMatchObject({ title: '考勤时间', formathtml: '9' });
    expect(showsAll(control)).toBe(true);
  });

  it('asks again when something was typed meanwhile, and stays as it is when the server fails', async () => {
    const { control } = open('http://erp/produce/a.ashx', { dbname: 'a', value: '1' });
    // The reset empties the count and the queue left by the test before, so that the 2 below
    // counts this test's requests alone.
    vi.mocked(post)
      .mockReset()
      .mockImplementationOnce(async () => {
        // Changes the record while the request is under way. The answer for 1 is then out of date,
        // and a second request is made instead of overwriting 12.
        at(0).value = '12';
        return answer('1');
      })
      .mockResolvedValueOnce(answer('12'));
    await toggleMore(control);
    expect([at(0).value, vi.mocked(post).mock.calls.length]).toEqual(['12', 2]);

    vi.mocked(post).mockRejectedValueOnce(new Error('offline'));
    // The failure may reach the caller and is dropped here; what matters is that the form still
    // shows all its fields.
    await toggleMore(control).catch(() => {});
    expect(showsAll(control)).toBe(true);
  });
});

const children = (kind: string) => [
  { dbname: 'c_yhtype', value: kind },
  { dbname: 'c_yhmoney' },
  { dbname: 'c_zk' },
];

describe('a discount', () => {
  // The kind picks the input: none set gives the amount, 1 the rate, 2 neither. Without the field
  // for the kind, as after slice(1), nothing is entered at all.
  it.each([
    ['', ['c_yhtype', 'c_yhmoney']],
    ['1', ['c_yhtype', 'c_zk']],
    ['2', ['c_yhtype']],
  ])('of the kind "%s" is entered in %j', (kind, names) => {
    expect(discountFields({ children: children(kind) }).map(({ dbname }) => dbname)).toEqual(names);
    expect(discountFields({ children: children(kind).slice(1) })).toEqual([]);
  });

  it('is no more than the total, and changes what depends on it', () => {
    // A discount of 100 has been taken off 300 already.
    const { toasts } = openFakeForm({}, { bottomTools: { info: { price: 200 }, btns: [] } });
    // Plays the page's recalculation, which brings the price back to 300. That is the limit the
    // discount is held to, not the 200 shown before.
    window.dealListview = (page) => void (page.bottomTools!.info.price = 300);
    const inBar = (window.HandleFieldFormulSales = vi.fn());
    const inSheet = (window.HandleYHDivFormul = vi.fn());
    const callback = [{ procname: "client:HandleFieldFormul('c_yhmoney',2)" }];
    const amount: Field = { dbname: 'c_yhmoney', value: '500', callback };
    changeDiscount(amount);
    expect([amount.value, toasts()]).toEqual([300, ['不可超过上限：300']]);
    // 500 is cut to 300, and the name and the 2 come out of the text of procname.
    expect(inBar.mock.calls).toEqual([[300, 'c_yhmoney', 2]]);
    const rate: Field = { dbname: 'zk', value: '1.5' };
    changeDiscount(rate, 2);
    // A rate is capped at 1, so 1.5 becomes 1, and the second argument is handed on.
    expect(inSheet.mock.calls).toEqual([[{ ...rate, value: 1 }, 2]]);
    changeDiscount({ ...amount, callback: [{ procname: 'client:alert(1)' }] });
    // A procname with another function calls nothing: the count stays at the one call from before.
    expect(inBar).toHaveBeenCalledOnce();
    // The recalculation was only for finding the limit; the price is back at 200.
    expect(window.newApp!.bottomTools!.info.price).toBe(200);
    delete window.dealListview;
  });
});
