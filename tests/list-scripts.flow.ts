import { expect } from 'vitest';
import { flow } from './harness/flow.ts';
import { until } from './harness/until.ts';

flow('goods on their way are taken in on the card of their move', async ({ phone }) => {
  const loaded: string[] = [];
  phone.window.on('request', (request) => loaded.push(request.url()));
  await phone.start();
  await phone.tap('库存');
  await phone.tap('库存调拨');
  const move = phone.card('调拨中');
  const title = (await move.getByRole('heading').textContent())!;
  expect(await move.getByText('调入日期').count()).toBe(0);
  await phone.tap(move.getByText('调拨入库'));
  await phone.isTold('调拨入库成功');
  await phone.card(title).getByText('已调入').waitFor();
  await phone.card(title).getByText('调入日期').waitFor();
  // Lists and their scripts do without the code of forms.
  expect(loaded.some((url) => url.includes('kumovelist.js'))).toBe(true);
  expect(loaded.filter((url) => /rooms\/[\w-]*editor-/.test(url))).toEqual([]);
});

flow('purchase management shows orders as its address says', async ({ phone }) => {
  await phone.start({ open: 'sysa/mobilephone/storemanage/caigou/list.asp?stype=1' });
  await phone.sees('共18条');
  const order = phone.card('当前审批人');
  await phone.tap(order.getByText('审批', { exact: true }));
  await phone.tap('同意');
  await phone.tap('确认');
  await phone.isTold('审批成功');
  await phone.sees('共17条');

  await phone.start({ open: 'sysa/mobilephone/storemanage/caigou/list.asp?stype=0' });
  await phone.sees('共257条');
  await phone.card('急').waitFor();
});

flow('a scanned code opens the one document of the store that it belongs to', async ({ phone }) => {
  await phone.start({ open: 'sysa/mobilephone/storeManage/kuout/list.asp' });
  const [code] = /CK\d+/.exec((await phone.card('出库').getByRole('heading').textContent())!)!;
  await phone.scanByCamera(code);
  await phone.sees('出库确认');
  await phone.sees(code);
});

flow('the list of the stock shows what is set for it', async ({ phone }) => {
  await phone.start();
  await phone.tap('库存');
  await phone.tap('库存查看');
  await phone.sees('共58条');
  await phone.tap('显示设置');
  const empty = phone.page.getByRole('switch', { name: '显示库存为零的产品' });
  await empty.waitFor();
  await phone.trouble({ fail: 'refuse', times: 1, page: 'StoreListSet' });
  await phone.tap(empty);
  await phone.isTold('服务器繁忙，请稍后再试');
  await empty.and(phone.page.locator('[aria-checked=false]')).waitFor();
  await phone.tap(empty);
  await phone.tap(phone.page.getByRole('switch', { name: '显示从未入库的产品' }));
  await until(() => phone.posted.some(({ values }) => Number(values.storelist_warning) === 1));
  await phone.goBack();
  await phone.sees('共60条');
});

flow('inspections and packages are found in their lists, and dealt with there', async ({ phone }) => {
  await phone.start();
  await phone.tap('质检');
  await phone.tap('来料质检单');
  await phone.tap(phone.card('待审批').getByText('审批', { exact: true }));
  await phone.tap('同意');
  await phone.tap('确认');
  await phone.isTold('审批成功');
  await phone.card('待审批').waitFor({ state: 'detached' });
  await phone.goBack();

  await phone.tap('质检任务');
  const task = phone.card('待质检');
  const title = (await task.getByRole('heading').textContent())!;
  await phone.tap(task.getByText('质检', { exact: true }));
  await phone.sees('质检总数');
  await phone.tap('保存');
  await phone.sees('申请明细入库');
  await phone.start({ open: 'SYSN/view/store/caigouQC/CaigouQCMobileList.ashx' });
  await phone.tap(phone.card(`${title}来料质检`));
  await phone.sees('质检详情');

  await phone.start({ open: 'sysn/uview/stock/Pages/OutPackManage/PackList.ashx' });
  await phone.tap(phone.card('待出库').getByRole('button', { name: '出库' }));
  await phone.sees('出库确认');
});
