import { expect } from 'vitest';
import { flow } from './harness/flow.ts';

const open = 'SYSN/uview/buy/shouhuo/MobileGoodsAdd.ashx?GYS=25';
/** Ordered on two lines. */
const bearing = '2006800000071';

flow('goods arrive: one line is picked, another scanned; the order shows them', async ({ phone }) => {
  const { page } = phone;
  await phone.start({ open });
  await phone.tap('选择采购明细');
  const motor = phone.card('交流伺服电机');
  await phone.tap(motor.getByRole('button'));
  await phone.isTold('添加成功');
  await phone.tap('选好了');
  await phone.sees('数量 11.00');

  await phone.tap('扫描添加');
  await phone.sees('扫描完毕(0)');
  await phone.scan(bearing);
  await phone.sees('选择收货明细');
  await phone.tap(page.getByRole('checkbox', { name: /CG20\d+ 电控元件项目采购/ }));
  await phone.tap(page.getByLabel('减少').first());
  await phone.sees('已选 54 个');
  await phone.tap('确定');
  // The total has the motors, too.
  for (const [button, total] of [
    ['增加', '66.00'],
    ['减少', '65.00'],
  ] as const) {
    await phone.tap(page.getByLabel(button));
    await phone.sees(total);
  }
  await phone.tap('扫描完毕(2)');
  await phone.sees('数量 65.00');
  await phone.tap('确认收货');
  await phone.isTold('收货成功');

  await phone.start({ open: 'sysn/view/store/caigou/CaiGouList.ashx?state=部分收货' });
  await phone.tap(phone.card('云苓紧固件厂').getByText('电控元件项目采购'));
  await phone.scrollTo('深沟球轴承');
  // Half of its 110 had come before.
  await phone.card('深沟球轴承').getByText('109.00').waitFor();
});

flow('goods are asked for: from the list, by a scan, and with an approver', async ({ phone }) => {
  const { page } = phone;
  await phone.start({ open: 'SYSN/uview/buy/preorder/MobilePreOrderAdd.ashx' });
  await phone.tap('手动添加');
  await phone.tap(phone.card('弹簧垫圈').getByRole('button', { name: '加入预购' }));
  await phone.isTold('加入预购成功');
  await phone.tap('选好了');
  await phone.tap('扫描添加');
  await phone.sees('扫描完毕(0)');
  await phone.scan(bearing);
  await phone.tap('扫描完毕(1)');
  await phone.sees('数量 2.00');
  const line = phone.card('弹簧垫圈');
  await phone.swipe(line.getByRole('heading'));
  await phone.tap(line.getByText('编辑'));
  await phone.sees('预计单价');
  await page.getByLabel('数量').first().fill('12');
  await page.getByLabel('预计单价').fill('1.5');
  expect(await page.getByLabel('预计金额').inputValue()).toBe('18.00');
  await phone.tap('保存');
  await phone.sees('数量 13.00');
  await page.getByLabel('预购主题').fill('检修备件');
  await phone.tap('保存');
  await phone.tap('李丽华（总经办）');
  await phone.tap('确认');
  await phone.isTold('提交成功');
  await phone.start({ open: 'sysn/view/store/yugou/Yugoulist.ashx' });
  await phone.tap(phone.card('检修备件').getByRole('heading').first());
  await phone.sees('李丽华');
});

flow('on a terminal, what could not be sent of a choice comes again as it was', async ({ phone }) => {
  const { page } = phone;
  await phone.start({ open, vendor: 'alps' });
  await phone.scannerIsReady();
  await phone.scan(bearing);
  await phone.tap('全选');
  await phone.sees('已选 545 个');
  await phone.trouble({ fail: 'refuse', times: 1, page: 'MobileGoodsScan' });
  await phone.tap('确定');
  await phone.isTold('服务器繁忙');
  await phone.sees('已选 545 个');
  await phone.tap('确定');
  await phone.sees('数量 545.00');
  expect(await page.getByRole('article').count()).toBe(2);
});
