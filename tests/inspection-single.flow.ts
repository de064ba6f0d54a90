import { expect } from 'vitest';
import { flow } from './harness/flow.ts';

const open = 'SYSN/view/store/caigouQC/caigouQCMobileSingleSummaryAdd.ashx';

flow('one product is inspected: some of it fails, and is taken with consent', async ({ phone }) => {
  const { page } = phone;
  await phone.start({ open });
  await phone.tap('开始质检');
  await phone.isTold('质检产品不可为空');
  await phone.tap(phone.field('质检产品').getByText('请选择'));
  await phone.tap(phone.card('交流伺服电机'));
  await phone.sees('6.00');
  await phone.tap('开始质检');

  // Four have passed, two have not.
  await phone.tap('添加明细');
  await page.getByLabel('质检数量').nth(1).fill('4');
  await page.getByLabel('质检数量').nth(2).fill('1');
  await phone.tap('下一步(5.00)');
  await phone.isTold('明细质检数量不等于本次质检数量，请检查');
  await page.getByLabel('质检数量').nth(2).fill('2');
  await phone.tap(page.getByRole('radio', { name: '不合格' }).nth(1));
  await phone.tap('下一步(6.00)');
  await phone.isTold('处理结果不可为空');
  await phone.tap(phone.field('处理结果').getByText('请选择'));
  // The page has been scrolled down to the field, and its title stays at the top.
  const title = page.getByRole('heading', { name: '产品质检明细' });
  expect((await title.boundingBox())!.y).toBeGreaterThan((await phone.display.boundingBox())!.y);
  await phone.tap('让步接收');
  await phone.tap('下一步(6.00)');

  await phone.sees('33.33');
  await phone.tap('保存');
  await phone.isTold('请编辑不合格明细');
  await phone.tap(phone.field('不合格').getByLabel('编辑'));
  await phone.tap('添加明细');
  await page.getByLabel('不合格', { exact: true }).first().fill('1.2');
  await page.getByLabel('不合格', { exact: true }).last().fill('0.7');
  await phone.tap('保存');
  await phone.isTold('本页不合格数量合计不等于产品不合格数量');
  await page.getByLabel('不合格', { exact: true }).last().fill('0.8');
  const judged = [['外观划伤', '让步接收'], ['包装破损', '退货']]; // prettier-ignore
  for (const [place, [reason, handling]] of judged.entries()) {
    const card = page.locator('[data-group]').nth(place);
    await phone.tap(card.locator('.field').filter({ hasText: '不合格原因' }).getByText('请选择'));
    await phone.tap(reason!);
    await phone.tap('确定');
    await phone.tap(card.locator('.field').filter({ hasText: '处理结果' }).getByText('请选择'));
    await phone.tap(handling!);
  }
  await phone.tap('保存');

  await phone.sees('33.33');
  await phone.tap('保存');
  await phone.sees('不合格率超过20%，是否继续？');
  await phone.tap('确定');
  await phone.tap('杨语晨（质检部）');
  await phone.tap('确认');
  await phone.isTold('质检成功');
  const parts = JSON.parse(String(phone.saved.FailJson)) as { NumQC: string; SpResultText: string }[];
  expect(parts.map(({ NumQC, SpResultText }) => [NumQC, SpResultText])).toEqual([
    ['1.20', '让步接收'],
    ['0.80', '退货'],
  ]);
});
