import { expect } from 'vitest';
import { flow } from './harness/flow.ts';
import type { Phone } from './harness/phone.ts';
import { until } from './harness/until.ts';

const older = 'sysa/mobilephone/financeManage/';
const expenses = 'sysn/view/finace/pages/expenses/';

/** Waits until as many records are there, and all of them hold the text. */
const finds = async ({ page }: Phone, count: number, text = '') => {
  await page.getByText(`共${count}条`).last().waitFor();
  await until(async () => {
    const cards = await page.getByRole('article').allTextContents();
    expect(cards.filter((card) => !card.includes(text))).toEqual([]);
  });
};

const search = async (phone: Phone, keyword: string) => {
  await phone.tap(phone.page.getByPlaceholder('搜索内容'));
  const box = phone.page.getByPlaceholder('搜索', { exact: true });
  await box.fill(keyword);
  await box.press('Enter');
};

flow('claims are found by status, searched, filtered and sorted, down to the last one', async ({ phone }) => {
  const { page } = phone;
  const cards = page.getByRole('article');
  await phone.start({ open: `${older}expenditurelist.asp` });
  await finds(phone, 46);
  await phone.tap(page.getByRole('button', { name: '金额' }));
  await cards.first().getByText('￥ 180.00').waitFor();
  // What is lost on its way is asked for again, and nothing is left out.
  await phone.trouble({ fail: 'status', times: 1, page: 'expenditurelist' });
  await phone.scrollTo('加载失败，点击重试');
  await phone.tap('加载失败，点击重试');
  await phone.scrollTo('￥ 2805.00');
  await phone.scrollTo('￥ 4275.00');

  await phone.tap('待审批');
  await finds(phone, 12, '待审批');
  await phone.tap('全部');
  await search(phone, '市内交通');
  await finds(phone, 11, '市内交通');
  await phone.tap('筛选');
  await phone.tap(page.getByRole('checkbox', { name: '审批通过' }));
  await phone.tap(page.getByRole('dialog').getByRole('button', { name: '确定' }));
  await finds(phone, 23, '审批通过');
  await search(phone, '苏州');
  await finds(phone, 2, '苏州');
  await phone.tap(cards.first());
  await phone.sees('费用详情');
});

flow('an application is approved on its card, once the user is sure', async ({ phone }) => {
  await phone.start({ open: `${expenses}expenseapply/ExpenseApplyList.ashx` });
  const card = phone.card('杭州供应商走访');
  for (const answer of ['取消', '确定']) {
    await phone.tap(card.getByText('审批', { exact: true }));
    await phone.sees('审批后不能再修改，是否继续？');
    await phone.tap(answer);
  }
  await phone.isTold('审批成功');
  await card.getByText('审批通过').waitFor();
  await phone.tap(card.getByText('查看'));
  await phone.sees('费用详情');
});

flow('a payment is approved, and leaves the list of those that wait', async ({ phone }) => {
  await phone.start({ open: 'sysn/view/payoutsure/MobilePayoutSureList.ashx' });
  await finds(phone, 2);
  await phone.tap(phone.card('杭州五金件货款').getByText('审批', { exact: true }));
  await phone.isTold('审批成功');
  await finds(phone, 1, '苏州五金件货款');
});

flow('a claim that is handed in waits at the top of its list', async ({ phone }) => {
  const { page } = phone;
  await phone.start({
    open: 'sysn/uview/finace/Pages/MobilePhone/Expenses/Reimbursement/List.ashx',
  });
  await phone.tap(page.getByRole('button', { name: '添加' }).first());
  await phone.tap('下一步');
  await phone.tap(page.getByLabel('更多'));
  await phone.tap('提交');
  await phone.isTold('提交成功');
  await page
    .getByRole('article')
    .first()
    .getByText(/^\d+月费用报销/)
    .waitFor();
});
