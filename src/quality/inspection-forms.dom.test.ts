import { shallowMount } from '@vue/test-utils';
import { beforeEach, expect, test, vi } from 'vitest';
import type { EditorPage } from '@/editor/editor-page';
import { detailGroup, openEditor } from '@/editor/fake-editor';
import GroupSection from '@/editor/GroupSection.vue';
import { NumberTextControl } from '@/fields/detailed-number';
import { enterPage } from '@/fields/present-fields';
import { answerWith, field, lastCommand, posted, question, scriptAnswer } from '@/frame/fake-bill';
import type { ApproverChoice } from '@/frame/approver-layer';
import type { BillRecord, Field, Group } from '@/shell/page-document';
import { BatchForm } from './batch-form';
import { ProductForm } from './product-form';
import { ResultForm } from './result-form';
import { ResultSplit, type SplitEntry, type SplitRequest } from './result-split';
import { SingleForm } from './single-form';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
beforeEach(() => void posted.mockReset());

const group = (...fields: Field[]): Group => ({
  dbname: 'base',
  visible: true,
  fields: fields.map((one) => ({ visible: true, title: one.dbname, ...one })),
});

/** Opens a form, and notes what it tells the user and other pages. */
function open<Page extends EditorPage>(page: Page, bill: BillRecord) {
  const form = openEditor(bill, { page, header: { ratebit: 2 }, url: 'http://erp/sysn/buy/qc.ashx' }) as Page;
  form.qvml.body.model = 'bill';
  const told: unknown[] = [];
  ui.toast = ui.success = (text) => void told.push(text);
  ui.close = () => void told.push('closed');
  ui.CQVMLPageHandle = async (_, url) => told.push(url) > 0;
  app.sendMessage = (name, data) => void told.push(data === undefined ? name : [name, data]);
  const valueOf = (name: string) =>
    form.bill.groups!.flatMap(({ fields }) => fields).find(({ dbname }) => dbname === name)?.value;
  return { form, told: () => told.splice(0), valueOf };
}

test('a picked product changes the head; what has only just been uploaded stays', async () => {
  const { form, valueOf } = open(new SingleForm(), {
    groups: [
      group(
        field('product', 7, { callback: [{ procname: 'ProductChange' }] }),
        field('Company', 'old', { text: 'old' }),
        field('title', '', { title: '质检主题' }),
        field('oldtitle', ''),
        field('FileID', 'report.pdf'),
        field('failed', 3),
      ),
    ],
  });
  const renewed = group(
    field('title', '轴承质检', { title: '质检主题' }),
    field('FileID', ''),
    field('failed', '', { defvalue: 0 }),
  );
  posted.mockResolvedValueOnce(answerWith({ callback: { newbill: { groups: [renewed] } } }));
  const src = form.bill.groups![0]!.fields[0]!;
  await form.listCallback({ ord: 7, COMPANY: '砚北厂', src });
  expect(lastCommand()).toMatchObject({
    cmdtxt: 'ProductChange',
    values: { product: '7', Company: '砚北厂', __billbackevent: 'ProductChange' },
  });
  expect(['Company', 'title', 'oldtitle', 'FileID', 'failed'].map(valueOf)).toEqual([
    'old',
    '轴承质检',
    '轴承质检',
    'report.pdf',
    0,
  ]);
});

test.each([
  [
    String.raw`var __js_v_vr1="check\/next.ashx?a=1&b=2";;app.OpenUrl(__js_v_vr1)`,
    'http://erp/sysn/buy/check/next.ashx?a=1&b=2',
  ],
  ['"step.ashx"', 'http://erp/sysn/buy/step.ashx'],
  [undefined, 'http://erp/sysn/buy/qc.ashx'],
])('a save that is answered with %s goes on to %s', async (scripttext, address) => {
  const { form, told } = open(new SingleForm(), { groups: [group(field('a', 'b'))] });
  const page = answerWith({ model: 'bill' });
  posted.mockResolvedValueOnce(answerWith({ callback: { scripttext } })).mockResolvedValueOnce(page);
  await form.startQuality();
  expect(posted.mock.lastCall![0]).toBe(address);
  expect(told()).toEqual([address]);
});

test.each([
  ['one product', SingleForm],
  ['many products', BatchForm],
  ['a result', ResultForm],
])('on the form for %s, each group has its title above it', (_, Page) => {
  const base = { ...group(field('a', '')), title: '基本信息', ui: { titlebarvisible: false } };
  const { form: page } = open(new Page(), { groups: [base] });
  const view = shallowMount(GroupSection, { props: { page, group: page.bill.groups![0]! } });
  expect(view.find('h2').text()).toBe('基本信息');
});

const inspections = () => {
  const lines = detailGroup(
    {
      '-ProductID': { cansave: 1 },
      title: {},
      LineTag: { display: 'readonly', cansave: 1 },
      NumQC: { title: '数量', uitype: 'numberbox', display: 'editable', notnull: 1, cansave: 1 },
      Result: { uitype: 'radioboxs', display: 'editable', cansave: 1 },
      SpResult: { title: '处理结果', uitype: 'selectbox', display: 'editable', notnull: 1, cansave: 1 },
      xlh: { display: 'disedit', cansave: 1 },
    },
    [[9, '轴承', '质检明细1', '0.1', 1, '', 'S1']],
    { dbname: 'QcInfoDetailsListView' },
  );
  // What the user doesn't see can't keep him from going on.
  const unseen = { ...group(field('note', '', { notnull: 1 })), visible: false };
  return open(new ProductForm(), {
    groups: [group(field('recnum', '0.30')), { ...lines, ui: { titlebarvisible: 0 } }, unseen],
  });
};

test('the inspections of a product make up its quantity; what failed needs a decision', async () => {
  const { form, told } = inspections();
  form.addDetials();
  const [first, second] = form.detailList;
  const set = (name: string, value: Field['value']) =>
    Object.assign(
      second!.details.find(({ dbname }) => dbname === name)!,
      { value, text: value },
    );
  expect(form.nextText).toBe('下一步');
  set('NumQC', 0.1);
  await form.next();
  set('NumQC', 0.2);
  set('Result', 0);
  await form.next();
  set('Result', 1);
  first!.details.find(({ dbname }) => dbname === 'xlh')!.value = '';
  posted.mockResolvedValueOnce(scriptAnswer('ui.toast("保存成功")'));
  await form.next();
  expect(form.nextText).toBe('下一步(0.30)');
  expect(form.bill.groups!.map(({ ui }) => ui?.titlebarvisible)).toEqual([0, 1, 0]);
  expect(told()).toEqual([
    '明细质检数量不等于本次质检数量，请检查',
    '处理结果不可为空',
    'onRefreshMessage',
    '保存成功',
  ]);
  const [, ...rows] = String(lastCommand().values.QcInfoDetailsListView).split('\u0002\u0004');
  expect(rows.map((row) => row.split('\u0001\u0003').join())).toEqual([
    '9,质检明细1,0.1,1,,',
    '9,质检明细2,0.2,1,,',
  ]);
  form.details.tickAll(true);
  form.deleteDetail();
  expect(form.detailList).toHaveLength(1);
});

test('the private script of that page starts when the inspections are there', () => {
  const lines = detailGroup({ title: {} }, [['轴承'], ['电机']], { dbname: 'QcInfoDetailsListView' });
  const found: unknown[] = [];
  const script = () =>
    void (window.loadScript = () => void found.push(window.newApp?.detailList?.length, document.title));
  openEditor({ caption: '产品质检明细', groups: [group(), lines] }, { page: new ProductForm(), script });
  expect(found).toEqual([2, '产品质检明细']);
});

const approvers = { dbname: 'reviewers', uitype: 'checkboxs' };
const button = { dbname: 'bill.dosave', title: '提交' };

test('a result is saved with the consent and the approvers that the server wants', async () => {
  const { form, told } = open(new ResultForm(), {
    cbName: 'linkEvent_1',
    groups: [group(field('FailNum', 0), field('OkNum', '5'))],
  } as BillRecord);
  ui.confirm = async () => 'confirm';
  const layers = [{ groups: [{ fields: [approvers, field('level', 2)] }], commandbuttons: [button] }];
  posted
    .mockResolvedValueOnce(question('继续吗？') as never)
    .mockResolvedValueOnce(answerWith({ callback: { newbill: { layers } } }))
    .mockResolvedValueOnce(scriptAnswer('ui.toast("成功")'));
  await form.save();
  expect(lastCommand().values).toEqual({ FailNum: '0', OkNum: '5', sysbreakscriptitem_a1b2: '1' });
  expect(form.showSpLayer).toBe(true);
  const selectData = [{ n: '甲', v: 3 }, { n: '乙', v: 5 }]; // prettier-ignore
  await form.confirmSp({ selectData, datas: form.layerData } as ApproverChoice);
  expect(lastCommand().values).toMatchObject({ FailNum: '0', reviewers: '3,5', level: 2 });
  expect(told()).toEqual([['linkEvent_1', 'refresh'], 'onRefreshMessage', '成功']);
});

test('looking into a number changes no other, whatever was rounded; the same number counts once it is typed', () => {
  const numbers = { Recnum: 579, NumQC: 232, QTRate: 40.07, OkNum: 230, FailNum: 2 };
  const counted = Object.entries(numbers).map(([name, value]) =>
    field(name, value, { callback: [{ procname: `client:HandleFieldFormul("${name}",1,2)` }] }),
  );
  const { form, valueOf } = open(new ResultForm(), { groups: [group(...counted)] });
  const all = () => Object.keys(numbers).map((name) => Number(valueOf(name)));
  const fields = form.bill.groups![0]!.fields;
  const leave = fields.map((datas) => {
    const control = new NumberTextControl(datas, {}, (_event, told) => form.inputTextChange(told as Field));
    control.created();
    return { control, gone: enterPage(control) };
  });
  const type = (place: number, ...texts: string[]) => {
    const { control } = leave[place]!;
    control.focus();
    for (const text of texts) control.typed = text;
    control.format();
    return all();
  };
  const before = Object.values(numbers);
  for (const place of fields.keys()) expect(type(place)).toEqual(before);
  // What was typed and deleted again leaves the number as it was, and the others follow that.
  expect(type(1, '7', '')).toEqual(before);
  expect(type(2, '40.07')).toEqual([579, 232.01, 40.07, 230.01, 2]);
  expect(type(2, '50')).toEqual([579, 289.5, 50, 287.5, 2]);
  leave.forEach(({ gone }) => gone());
});

const dates = (from: string, to: string): Field[] => [
  field('StartDate', from, { title: '开始', uitype: 'datebox', notnull: 1 }),
  field('EndDate', to, { title: '结束', uitype: 'datebox', notnull: 1 }),
];

test.each([
  ['2026-05-02', '2026-05-01', '开始不能大于结束'],
  ['2026-05-01', '2026-05-02', '结论不可为空'],
])('from %s to %s, and without a conclusion: %s', (from, to, problem) => {
  const conclusion = field('intro', '', { title: '结论', uitype: 'textarea', notnull: 1 });
  const { form, told } = open(new ResultForm(), { groups: [group(...dates(from, to), conclusion)] });
  expect(form.commitBillVeriffields()).toBe(false);
  expect(told()).toEqual([problem]);
});

test('what failed is split up exactly, each part with as many serial numbers as it has pieces', () => {
  const request: Partial<SplitRequest> = { type: 0, num: 3.3, title: '不合格', numbit: 2, cbName: 'split_1' };
  const JSONData = { ...request, okorfailjson: '' };
  const { form, told } = open(new ResultSplit(), { JSONData } as BillRecord);
  const part = (place: number, name: string) =>
    form.cards[place]!.fields.find(({ dbname }) => dbname === name)!;
  expect(part(0, 'number').value).toBe(3.3);
  form.addDetials();
  form.save();
  part(0, 'number').value = '1.1';
  part(1, 'number').value = '2.1';
  form.save();
  part(1, 'number').value = '2.20';
  part(1, 'serial').value = 'S1,S2';
  form.save();
  part(1, 'serial').value = '';
  Object.assign(part(1, 'reason'), { value: '1,2', text: '划伤,破损' });
  Object.assign(part(1, 'result'), { value: 0, text: '报废' });
  form.save();
  const [, , , answer, end] = told();
  expect(end).toBe('closed');
  const [name, entries] = answer as [string, SplitEntry[]];
  expect(name).toBe('split_1');
  expect(entries).toMatchObject([
    { Id: 0, NumQC: '1.10', Xlh: { SerialNumbers: '', Num: 0 } },
    { Id: 1, NumQC: '2.20', FailOpinion: '1,2', FailOpinionText: '划伤,破损', SpResult: 0 },
  ]);

  // The next time, the parts are there again.
  const stored = entries.map((entry) => ({ ...entry, Xlh: JSON.stringify(entry.Xlh) }));
  const again = open(new ResultSplit(), {
    JSONData: { ...request, okorfailjson: JSON.stringify(stored) },
  } as BillRecord);
  expect(again.form.cards.map(({ isDelete }) => isDelete)).toEqual([false, true]);
  expect(again.form.total).toBe('不合格数量：3.30');
});
