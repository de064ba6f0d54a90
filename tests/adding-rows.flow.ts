import { expect } from 'vitest';
import { readList } from '../erp/framework/details.ts';
import { flow } from './harness/flow.ts';
import { until } from './harness/until.ts';

flow('goods that a customer returns come from a contract', async ({ phone }) => {
  await phone.start({ open: 'sysn/view/sales/contractth/ContractthBill.ashx' });
  await phone.tap('选择合同');
  const add = (product: string) => phone.card(product).getByRole('button', { name: '加入退货' });
  await phone.tap(add('旋转编码器'));
  await phone.isTold('加入退货成功');
  await until(() => Boolean(phone.posted.at(-1)!.values.addData));
  // What was added counts also when the server fails to make a row of it at first.
  await phone.window.route('**/ContractthBill.ashx', (route) => route.fulfill({ status: 500 }), { times: 1 });
  await phone.tap(add('对夹式蝶阀'));
  await phone.isTold('加入退货成功');
  await phone.goBack();
  await phone.sees('明细没有添加成功');
  await phone.tap('确定');

  const valve = phone.card('对夹式蝶阀');
  await phone.tap(valve.getByRole('button', { name: '增加' }));
  await phone.tap('HT0001-1');
  await phone.sees('合同查看');
  await phone.goBack();
  await phone.tap('去结算');
  await phone.isTold('保存成功');
  expect(readList(String(phone.saved.thlist)).map(({ num1 }) => Number(num1))).toEqual([1, 2]);
});
