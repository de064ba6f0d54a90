import { expect } from 'vitest';
import { flow } from './harness/flow.ts';

const claim = 'sysn/uview/finace/Pages/MobilePhone/Expenses/Reimbursement/DetailInfoAdd.ashx';

flow('a claim is filed: its lines change, its total follows, and its cost is shared', async ({ phone }) => {
  const { page } = phone;
  await phone.start({ open: claim });
  await phone.sees('￥ 1500.50');
  await phone.tap('手动添加');
  await phone.tap('请选择');
  await phone.tap('交通费');
  await page.getByLabel('报销金额').fill('88.8');
  await phone.tap(page.getByRole('button', { name: '生成单据' }).last());
  await phone.sees('￥ 1589.30');

  await phone.swipe(phone.card('交通费').getByRole('heading'));
  await phone.tap(phone.card('交通费').getByText('编辑'));
  await page.getByLabel('报销金额').fill('1000');
  await phone.tap(page.getByRole('button', { name: '保存' }).last());
  await phone.sees('￥ 2500.50');

  await phone.swipe(phone.card('差旅费').getByRole('heading'));
  await phone.tap(phone.card('差旅费').getByText('删除'));
  await phone.tap('确定');
  await phone.sees('￥ 1300.00');

  await phone.tap(page.getByLabel('更多'));
  await phone.tap('费用分摊');
  await phone.sees('交通费(合计:1,000.00)');
  const ratios = page.getByLabel('分摊比例');
  const amounts = page.getByLabel('分摊金额');
  await ratios.nth(2).fill('25');
  expect(await amounts.nth(2).inputValue()).toBe('250.00');
  await phone.tap(page.getByRole('button', { name: '保存' }).last());
  await phone.isTold('分摊金额与报销金额不符：交通费');
  await amounts.nth(3).fill('750');
  expect(await ratios.nth(3).inputValue()).toBe('75.00');
  await phone.tap(page.getByRole('button', { name: '保存' }).last());
  await phone.isTold('保存成功');

  // What is left is shared anew.
  await phone.sees('费用报销添加');
  await phone.swipe(phone.card('招待费').getByRole('heading'));
  await phone.tap(phone.card('招待费').getByText('删除'));
  await phone.tap('确定');
  await phone.sees('￥ 1000.00');
  await phone.tap(page.getByLabel('更多'));
  await phone.tap('费用分摊');
  await phone.sees('交通费(合计:1,000.00)');
  expect(await ratios.count()).toBe(2);
  await phone.goBack();

  await phone.sees('费用报销添加');
  await phone.tap(page.getByLabel('更多'));
  await phone.tap('提交');
  await phone.isTold('提交成功');
});

flow('an employee applies for a loan, and returns a part of it', async ({ phone }) => {
  const { page } = phone;
  const folder = 'sysa/mobilephone/financeManage/';
  const save = () => phone.tap(page.getByRole('button', { name: '保存' }).last());
  await phone.start({ open: `${folder}borrowadd.asp` });
  await page.getByLabel('借款主题').fill('出差备用金');
  await page.getByLabel('借款金额').fill('800');
  await save();
  await phone.isTold('保存成功');

  await phone.start({ open: `${folder}reimburseadd.asp` });
  await phone.tap('请选择');
  await phone.tap('出差备用金');
  await phone.sees('人民币');
  expect(await page.getByLabel('返还金额').inputValue()).toBe('800');
  await page.getByLabel('返还金额').fill('900');
  await save();
  await phone.isTold('返还金额不能超过未还金额');
  await page.getByLabel('返还金额').fill('300');
  await save();
  await phone.isTold('保存成功');
});

flow('what a colleague typed neither acts by itself nor hides the rest of the list', async ({ phone }) => {
  const { page } = phone;
  const deletes = 'sysa/mobilephone/officemanage/notice/add.asp?__msgid=delete&ord=2';
  await phone.start({ open: 'sysa/mobilephone/financeManage/borrowadd.asp' });
  await page
    .getByLabel('借款主题')
    .fill(`<b onclick=app.OpenUrl('${deletes}')>差</b><p style="height:90000px">`);
  await page.getByLabel('借款金额').fill('800');
  await phone.tap(page.getByRole('button', { name: '保存' }).last());
  await phone.isTold('保存成功');

  await phone.start({ open: 'sysn/view/finace/pages/expenses/loan/LoanList.ashx' });
  await phone.tap('差');
  await phone.sees('此链接可能会更改或删除数据，确定打开吗？');
  await phone.tap('取消');
  expect(phone.posted.map(({ page }) => page)).not.toContain('add');
  expect((await phone.card('差').boundingBox())!.height).toBeLessThan(700);
});
