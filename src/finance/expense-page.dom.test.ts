import { mount } from '@vue/test-utils';
import { expect, it, vi } from 'vitest';

import { ExpensePage } from './expense-page';
import { detailGroup, openEditor } from '@/editor/fake-editor';
import type { CardField } from '@/document/detail-rows';
import type { EditorPage } from '@/editor/editor-page';
import GroupSection from '@/editor/GroupSection.vue';
import { fieldComponents } from '@/fields/components';
import type { Group } from '@/shell/page-document';

const readonly = { display: 'readonly', uitype: 'textbox' };

function openApproval(url = 'http://erp/approve.ashx') {
  const columns = { asked: readonly, money: { ...readonly, dbtype: 'money', title: '审批金额', max: 500 } };
  const rows = [
    [100, 100],
    [200, 200],
  ];
  const group = detailGroup(columns, rows, { dbname: 'appPaylist', nshow: true });
  return openEditor(
    { caption: '审批执行', groups: [group] },
    { url, page: new ExpensePage() },
  ) as ExpensePage;
}

it.each([
  ['312.5', '312.5', '312.50'],
  // Too many decimals, and more than the most: the amount stays as it was.
  ['312.555', '200.00', '200.00'],
  ['501', '200.00', '200.00'],
  ['-5', '0', '0.00'],
  ['abc', '0', '0.00'],
])('an approver enters %s', (entry, row, shown) => {
  const page = openApproval();
  ui.toast = vi.fn();
  const [, money] = page.detailList[1]!.infos.pInfos;
  page.editMoney(money!, 1);
  page.approvedAmount.text = entry;
  page.validateEdit();
  page.formatEdit();
  page.editDialogSure();
  expect(page.approvedAmount.isOpen).toBe(false);
  expect(page.lvwData.listview!.rows.map((cells) => [...cells])).toEqual([
    [100, 100],
    [200, row],
  ]);
  expect(money!.value).toBe(shown);
});

it('claims may also give money back', () => {
  const page = openApproval('http://erp/Expenses/Reimbursement/Detail.ashx');
  page.editMoney(page.detailList[0]!.infos.pInfos[1]!, 0);
  page.approvedAmount.text = '-5';
  page.editDialogSure();
  expect([...page.lvwData.listview!.rows[0]!]).toEqual([100, '-5']);
});

it('a choice of the form shows its second group', () => {
  const page = openEditor({ groups: [{ fields: [] }, { visible: false, fields: [] }] });
  for (const [n, isShown] of [
    ['是', true],
    ['否', false],
  ] as const) {
    page.shareChange({ n, v: 1 });
    expect(page.bill.groups![1]!.visible).toBe(isShown);
  }
  openEditor({ groups: [] }).shareChange({ n: '是', v: 1 });
});

it('the approval of expenses shows a table of templates', () => {
  const table = {
    cols: [{ id: 'id' }, { id: 'title' }, { id: 'money' }],
    rows: [[5, '差旅', 80]],
    layout: {
      fields: [
        { dbname: 'title', text: '{@title}' },
        { dbname: 'pay', caption: '审批金额', text: '{@money}', maxv: '{@money}' },
      ],
    },
  };
  const field = { type: 'listview', uitype: 'bill.listinfo.hidden.paybxlist', source: { table } };
  const bill = { caption: '费用报销审批', groups: [{ caption: '报销明细', fields: [field] }] };
  const [card] = openEditor(bill, { page: new ExpensePage() }).detailList;
  expect(card!.infos.pInfos[0]).toMatchObject({ title: '主题', value: '差旅' });
  expect(card!.details[0]).toMatchObject({ title: '审批金额', value: '80', max: '80' });
  expect(card!.timeStamp).toBe('5');
  table.rows = null as never;
  expect(openEditor(bill, { page: new ExpensePage() }).detailList).toEqual([]);
});

function draw(page: EditorPage) {
  vi.stubGlobal('ResizeObserver', class { observe() {} disconnect() {} }); // prettier-ignore
  const props = { page, group: page.bill.groups![0]! };
  return mount(GroupSection, { props, global: { components: fieldComponents } });
}

const claims = [
  [5, 80],
  [6, 20],
];
function olderList(group: string, uitype: string, amount: object): Group {
  const table = {
    cols: [{ id: 'id' }, { id: 'money' }],
    rows: claims,
    layout: { fields: [{ text: '{@money}', ...amount }] },
  };
  return { caption: group, visible: true, fields: [{ type: 'listview', uitype, source: { table } }] };
}
const approvals: Record<string, (kind: object) => Group> = {
  费用报销审批: (kind) =>
    olderList('报销明细', 'bill.listinfo.hidden.paybxlist', { caption: '审批金额', ...kind }),
  报销出账: (kind) => olderList('抵扣详情', 'bill.list.hidden.payjk', { caption: '使用金额', ...kind }),
  审批执行: (kind) =>
    detailGroup({ id: {}, money: { exectitle: '审批金额', ...kind } as CardField }, claims, {
      dbname: 'bxlist',
    }),
};

it.each(Object.keys(approvals))('what is approved on the cards of %s changes the total', async (caption) => {
  for (const kind of [
    { dbtype: 'money' },
    { uitype: 'moneybox' },
    { dbtype: 'money', uitype: 'textlabel' },
    { dbtype: 'number', uitype: 'moneybox' },
  ]) {
    const total = { id: '@__sp_money', value: '100.00' };
    const groups = [approvals[caption]!(kind), { fields: [total] }];
    const view = draw(openEditor({ caption, groups }, { page: new ExpensePage() }));
    await view.find('input').setValue('50');
    expect(Bill.NetVerGetBillCBParams().get('@__sp_money')).toBe('70.00');
    expect(view.text()).not.toMatch(/编辑|删除/);
  }
});

it('a script that shares costs out hears on which card a ratio has changed', async () => {
  const ratio = { display: 'editable', uitype: 'numberbox' };
  const group = detailGroup({ Ratio: ratio }, [[50]], { dbname: 'DetailSharingList', nshow: true });
  const page = openEditor({ groups: [group] }, { page: new ExpensePage() });
  window.updateFtData = vi.fn();
  await draw(page).find('input').setValue('30');
  expect(window.updateFtData).toHaveBeenCalledWith(expect.objectContaining({ value: '30' }), 0, 0);
});
