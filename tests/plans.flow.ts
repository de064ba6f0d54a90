import { expect } from 'vitest';
import { flow } from './harness/flow.ts';

const folder = 'sysa/mobilephone/officemanage/plan/';

flow('a day plan is written, opened later, changed and deleted', async ({ phone }) => {
  const { page } = phone;
  await phone.start({ open: `${folder}add.asp` });
  await phone.tap('提交');
  await phone.isTold('请填写计划内容');
  await page.locator('.ql-editor').fill('拜访两家新供应商');
  await phone.tap('提交');
  await phone.sees('采购单');
  expect(phone.posted.findLast(({ values }) => 'cateid' in values)?.values.cateid).toMatch(/^\|\|\d+$/);

  await phone.start({ open: `${folder}content.asp?ord=1001` });
  await phone.sees('拜访两家新供应商');
  await phone.tap(page.getByLabel('更多'));
  await phone.tap('修改');
  await page.locator('.ql-editor').fill('拜访三家新供应商');
  await phone.tap('提交');
  await phone.sees('拜访三家新供应商');
  await phone.tap(page.getByLabel('更多'));
  await phone.tap('删除');
  await phone.tap('确定');
  await phone.isTold('删除成功');
  await phone.sees('采购单');
});

flow('a month plan is written, though the user leaves at once, and summed up', async ({ phone }) => {
  const { page } = phone;
  await phone.start({ open: `${folder}add_week_month.asp?sort=2` });
  await phone.field('计划内容').getByRole('textbox').fill('库存周转提高一成');
  await phone.tapAndLeave('提交');
  await phone.sees('采购单');
  await phone.start({ open: `${folder}content.asp?ord=1001` });
  await phone.sees('库存周转提高一成');
  await phone.tap(page.getByLabel('更多'));
  await phone.tap('修改');
  await phone.tap('未完成');
  await phone.tap('已完成');
  await phone.tap('提交');
  await phone.sees('已完成');
});

flow('a review is there again when it could not be saved', async ({ phone }) => {
  const { page } = phone;
  await phone.start({ open: `${folder}content.asp?ord=2` });
  await phone.tap('点评');
  await phone.tap('保存');
  await phone.sees('内容不能为空');
  await phone.tap('请补充数据');
  const text = page.getByPlaceholder('请输入内容');
  await text.fill('请补充报价数据');
  await phone.trouble({ fail: 'refuse', times: 1 });
  await phone.tap('保存');
  await phone.isTold('服务器繁忙，请稍后再试');
  expect(await text.inputValue()).toBe('请补充报价数据');
  await phone.tap('保存');
  await phone.sees('领导评定');
  await phone.sees('请补充报价数据');
});
