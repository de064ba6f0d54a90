import { expect } from 'vitest';
import { readList } from '../erp/framework/details.ts';
import { flow } from './harness/flow.ts';
import type { Phone } from './harness/phone.ts';

/** Enters an item: what is checked, and what must be mended where it hasn't passed. */
async function enter(phone: Phone, item: string, content: string, mending?: string): Promise<void> {
  const card = phone.card(item);
  await card.getByLabel('检查内容').fill(content);
  if (mending === undefined) return;
  await phone.tap(card.getByText('不通过'));
  await phone.tap(card.getByText('是', { exact: true }));
  await card.getByLabel('整改要求').fill(mending);
}

const posted = (phone: Phone, list: string, ...columns: string[]) =>
  readList(String(phone.saved[list])).map((row) => columns.map((column) => row[column]));

flow('work is accepted item by item, with what must be mended', async ({ phone }) => {
  await phone.start({ open: 'sysn/view/sales/construction/QualityAcceptance.ashx' });
  await enter(phone, '验收项1', '桥架接地', '补装跨接线');
  await phone.tap('添加明细');
  await phone.tap('添加明细');
  await enter(phone, '验收项3', '基础标高');
  await phone.tap(phone.card('验收项3').getByText('施工任务'));
  await phone.tap('基础施工');
  await phone.card('验收项3').getByText('基础施工').waitFor();

  // Another kind of acceptance would begin anew.
  await phone.tap('验收类型');
  await phone.tap('整体验收');
  await phone.sees('更换验收类型会清空验收项，是否继续？');
  await phone.tap('取消');
  await phone.field('验收类型').getByText('按任务验收').waitFor();

  await phone.tap(phone.card('验收项2').getByLabel('删除'));
  await phone.tap('确定');
  await phone.page.getByText('验收项3').waitFor({ state: 'detached' });
  await phone.tap('保存');
  await phone.isTold('整改要求已发出');
  const columns = ['Content', 'AcceptanceItemResult', 'RectificationConent', 'ConstructionPlanId'];
  expect(posted(phone, 'QualityAcceptanceList', ...columns)).toEqual([
    ['桥架接地', '0', '补装跨接线', ''],
    ['基础标高', '1', '', '3'],
  ]);
  const folder = 'sysn/view/sales/construction/';
  await phone.start({ open: `${folder}QualityAcceptanceList.ashx` });
  await phone.card('2 项').getByText('不合格').waitFor();
  await phone.start({ open: `${folder}IssuesList.ashx` });
  await phone.card('补装跨接线').getByText('未整改').waitFor();
});

flow('another kind of acceptance begins anew, whichever answers are lost', async ({ phone }) => {
  await phone.start({ open: 'sysn/view/sales/construction/QualityAcceptance.ashx?ord=1' });
  await phone.card('验收项3').waitFor();
  await phone.trouble({ fail: 'status', times: 1 });
  await phone.tap('验收类型');
  await phone.tap('按任务验收');
  await phone.isTold('访问不太顺畅');
  await phone.tap('保存');
  await phone.sees('更换验收类型会清空验收项，是否继续？');
  await phone.trouble({ fail: 'status', times: 1 });
  await phone.tap('确定');
  await phone.isTold('访问不太顺畅');
  // The items go while the form is being saved; nobody has filled in the new one yet.
  await phone.tap('保存');
  await phone.isTold('检查内容不可为空');
  await phone.page.getByText('验收项2').waitFor({ state: 'detached' });
  await enter(phone, '验收项1', '整体外观');
  await phone.tap('保存');
  await phone.isTold('验收成功');
});

flow('a safety check is recorded, and stands in the list', async ({ phone }) => {
  await phone.start({
    open: 'sysn/view/sales/pages/EngineeringProjects/Construction/SecurityCheckList.ashx',
  });
  await phone.tap(phone.page.getByRole('button', { name: '添加' }));
  await phone.page.getByLabel('主题').fill('脚手架检查');
  await enter(phone, '安检项1', '连墙件', '');
  await phone.tap('保存');
  await phone.isTold('整改要求不可为空');
  await phone.card('安检项1').getByLabel('整改要求').fill('补装连墙件');
  await phone.tap('保存');
  await phone.isTold('保存成功');
  await phone.tap('脚手架检查');
  await phone.holds('整改要求', '补装连墙件');
});
