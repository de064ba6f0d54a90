import { expect } from 'vitest';
import { flow } from './harness/flow.ts';

const finance = 'sysa/mobilephone/financeManage/';

flow('a claim that exceeds its budget is approved by the one who is chosen', async ({ phone }) => {
  const { page } = phone;
  await phone.start({ open: `${finance}expenditure/add.asp` });
  await phone.sees('交通费');
  await phone.tap('手动添加');
  await phone.tap('请选择');
  await phone.tap('招待费');
  await phone.tap('保存');
  await phone.isTold('金额必须大于0');
  await page.getByLabel('金额').fill('500');
  await phone.tap('保存并继续');
  await phone.isTold('保存成功');
  await phone.tap('请选择');
  await phone.tap('办公费');
  await page.getByLabel('金额').fill('10');
  await phone.tap('保存');
  await phone.isTold('保存成功');

  // The form has the line, its totals, and what is left for it.
  await phone.sees('费用报销单');
  await phone.sees('1754.50');
  await phone.sees('(剩余预算：人民币 -200.00)');
  await phone.tap('提交');
  await phone.sees('确认后将进入超额预算审批');
  await phone.tap('取消');
  await phone.tap('提交');
  await phone.tap('确定');
  await phone.sees('审批人');
  await phone.tap('确认');
  await phone.isTold('请选择');
  await phone.tap(page.getByRole('radio').first());
  await phone.tap('确认');
  await phone.isTold('提交成功');
  const saves = phone.posted.filter(({ values }) => 'sptype' in values);
  expect(saves.map(({ values }) => values.sptype)).toEqual(['1']);
});

flow('expenses are applied for: lines are added, and ticked to be deleted', async ({ phone }) => {
  const { page } = phone;
  const add = async (kind: string, reason: string) => {
    await phone.tap('请选择');
    await phone.tap(kind);
    await page.getByLabel('用途').fill(reason);
    await page.getByLabel('申请金额').fill('120');
  };
  await phone.start({ open: 'sysn/view/finace/pages/expenses/expenseapply/ExpenseApply.ashx' });
  await phone.tap('添加明细');
  await add('交通费', '送样品到客户');
  await phone.tap('继续添加');
  await phone.isTold('保存成功');
  await phone.sees('请选择');
  await add('招待费', '客户来访');
  await phone.tap('生成单据');
  await phone.sees('送样品到客户');
  await phone.sees('客户来访');

  await phone.tap('编辑');
  for (const kind of ['差旅费', '交通费']) await phone.tap(phone.card(kind).getByRole('checkbox'));
  await phone.tap('删除');
  await phone.tap('取消');
  await phone.tap('删除');
  await phone.tap('确定');
  await phone.card('送样品到客户').waitFor({ state: 'detached' });
  expect(await page.getByRole('article').count()).toBe(2);
  await phone.tap('取消编辑');
  await phone.tap(page.getByRole('button', { name: '提交' }).last());
  await phone.tap(page.getByRole('checkbox').first());
  await phone.tap('确认');
  await phone.isTold('提交成功');
});

flow('a large loan needs an approver', async ({ phone }) => {
  const { page } = phone;
  await phone.start({ open: `${finance}borrowadd.asp` });
  await phone.tap('保存');
  await phone.isTold('借款主题不可为空');
  await page.getByLabel('借款主题').fill('展会搭建');
  await page.getByLabel('借款金额').fill('5000');
  await phone.tap('保存');
  await phone.tap(page.getByRole('radio').first());
  await phone.tap('确认');
  await phone.isTold('保存成功');
});

flow('a repair is handled, and passed on to the next step', async ({ phone }) => {
  const { page } = phone;
  await phone.start({ open: 'sysa/mobilephone/salesManage/repair/deallist.asp' });
  await phone.tap(phone.card('待处理').getByRole('heading'));
  await phone.sees('密封圈');
  await phone.tap('保存');
  await phone.isTold('处理结果不可为空');
  await page.getByLabel('处理结果').fill('轴承磨损，需更换');
  await phone.tap(phone.field('下级节点').getByText('请选择'));
  await phone.tap('更换配件');
  await phone.tap('确定');
  await phone.tap(phone.field('下级处理人').getByText('请选择'));
  await phone.tap(page.getByRole('radio').first());
  await phone.tap('保存');
  await phone.isTold('保存成功');
  await phone.sees('维修中');
});
