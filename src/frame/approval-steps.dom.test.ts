import { expect, test } from 'vitest';
import type { Cell, Field, Group } from '@/shell/page-document';
import { openFakePage } from '@/shell/fake-page';
import { approvalSteps } from './approval-steps';

const columns: Record<string, string> = {
  date1: '审批时间',
  name: '审批人员',
  sp: '审批阶段',
  intro: '审批意见',
  money1: '审批金额',
  status: '审批结果',
  signid: '签名',
};
const names = Object.keys(columns);
const row = (result: string, sign = ''): Cell[] => ['06-07', '王芳', '初审', '好', 9, result, sign];

const table = (rows: Cell[][] | null, text = '{@money1}'): Field => ({
  source: {
    table: { cols: names.map((id) => ({ id })), rows: rows as Cell[][], layout: { fields: [{ text }] } },
  },
});
const list = (rows: Cell[][] | null): Field => ({
  uitype: 'listview',
  listview: {
    headers: [],
    rows: rows as Cell[][],
    vheaders: [names.map((name, colindex) => ({ text: columns[name], colindex }))],
  },
});

const steps = (pageType: string, field: Field) => {
  const group: Group = { title: '审批记录', fields: [field] };
  openFakePage({}, { hosturl: 'http://erp/sysa' });
  return approvalSteps({ pageType }, group);
};

test.each([
  ['listview', list],
  ['source', table],
])('the approvals of a bill are steps (%s)', (version, field) => {
  expect(steps(version, field([row('已通过', 'sign.png')]))).toEqual([
    {
      id: 1,
      handleUser: '初审(王芳)',
      handleTime: '06-07',
      handleResult: '已通过   ¥9',
      handleOpinion: '好',
      type: 1,
      sign: 'http://erp/sysa/sign.png',
    },
  ]);
  const types = ['未通过', '不同意', '退回', '同意', '审批中'].map((result) => row(result));
  expect(steps(version, field(types)).map(({ type }) => type)).toEqual([0, 0, 2, 1, 3]);
});

test('a table whose layout has no amount shows none; other groups have no steps', () => {
  expect(steps('source', table([row('同意')], 'x'))[0]!.handleResult).toBe('同意');
  for (const field of [{}, table(null)]) expect(steps('source', field)).toEqual([]);
  for (const field of [{}, list(null), list([null as never])]) expect(steps('listview', field)).toEqual([]);
  const field = list([row('同意')]);
  field.listview!.vheaders = [null];
  expect(steps('listview', field)).toMatchObject([{ handleResult: '' }]);
});
