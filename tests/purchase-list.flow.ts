import { expect } from 'vitest';
import { flow } from './harness/flow.ts';
import type { Phone } from './harness/phone.ts';
import { until } from './harness/until.ts';

/** The requests for rows; the first request of a list only brings its document. */
const rowRequests = ({ posted }: Phone) => posted.filter(({ values }) => values.__ListViewPageInfo);

flow('the purchase orders come page by page, down to the last', async ({ phone }) => {
  await phone.start();
  await phone.tap('采购单');
  await phone.sees('共300条');
  await phone.scrollTo('没有更多数据了~');
  expect(rowRequests(phone)).toHaveLength(15);
});

flow('a list that is pulled down comes anew', async ({ phone }) => {
  await phone.start({ open: 'sysn/view/store/caigou/CaiGouList.ashx?state=草稿' });
  await phone.sees('共7条');
  await phone.swipe(phone.page.getByRole('article').first(), 'down');
  await until(() => expect(rowRequests(phone)).toHaveLength(2));
  await phone.tap(phone.page.getByRole('article').first());
  await phone.sees('采购添加');
});

flow('rows that did not come can be asked for again', async ({ phone }) => {
  await phone.window.route('**/CaiGouList.ashx', (route) =>
    rowRequests(phone).length === 1 ? route.abort() : route.fallback(),
  );
  await phone.start();
  await phone.tap('采购单');
  await phone.isTold('网络连接失败，请稍候重试');
  await phone.tap('重试');
  await phone.sees('共300条');
});

async function approve(phone: Phone, order: string): Promise<void> {
  await phone.tap(phone.card(order).getByText('审批', { exact: true }));
  await phone.tap('同意');
  await phone.tap('确认');
  await phone.isTold('审批成功');
}

flow('an order that is approved on its card leaves the list of those that wait', async ({ phone }) => {
  await phone.start({ open: 'sysn/view/store/caigou/CaiGouList.ashx?state=待审批' });
  await approve(phone, '工具生产采购');
  await phone.sees('共17条');
  expect(await phone.card('工具生产采购').count()).toBe(0);
});

flow('after an approval far down the list, the list begins anew', async ({ phone }) => {
  await phone.start();
  await phone.tap('采购单');
  await phone.scrollTo('云苓自动化有限公司');
  await approve(phone, '云苓自动化有限公司');
  const starts = () =>
    rowRequests(phone).filter(({ values }) => /"pageindex":1\b/.test(String(values.__ListViewPageInfo)));
  await until(() => expect(starts()).toHaveLength(2));
  await phone.sees('共300条');
});
