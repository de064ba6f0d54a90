import { expect, vi } from 'vitest';
import { createCompany } from '../erp/company/company.ts';
import { readList } from '../erp/framework/details.ts';
import { flow } from './harness/flow.ts';
import { patience } from './harness/until.ts';

const open = 'SYSN/view/store/caigouQC/caigouQCMobileBatchAdd.ashx';
const [tape, breaker, gripper] = ['2006800000538', '2006800000606', '2006800000378'] as const;

/** Their codes have the day in them. */
const [, delivery, packing] = createCompany().receipts;

flow('the products of an order are scanned one by one, each with what has passed', async ({ phone }) => {
  await phone.start({ open: `${open}?scan=1` });
  await phone.sees('请扫描采购单/质检任务码/产品码');
  await phone.scan(delivery!.lines[0]!.order.code);
  await phone.sees('气源处理三联件');

  await phone.tap('继续质检');
  await phone.page.locator('#img-scanf').waitFor();
  await phone.scan(tape);
  await phone.sees('透明封箱胶带');
  await phone.page.getByLabel('不合格', { exact: true }).first().fill('20');
  await phone.scan(breaker);
  await phone.sees('塑壳断路器');
  await phone.tap('扫码完毕');
  await phone.sees('质检总数：1251.00');
  expect(await phone.card('透明封箱胶带').getByLabel('合格数量').first().inputValue()).toBe('340.00');

  // One of another delivery ends the scan; the form takes it in.
  await phone.tap('继续质检');
  await phone.page.locator('#img-scanf').waitFor();
  await phone.scan(gripper);
  await phone.card('标准气缸').waitFor();
  await phone.tap('保存');
  await phone.sees('申请明细入库');
  const rows = readList(String(phone.saved.batchlvf));
  expect(rows.map(({ OkNum, FailNum }) => [OkNum, FailNum])).toContainEqual(['340.00', '20.00']);
  expect(rows).toHaveLength(7);
});

flow('a terminal scans into the form, whose task was scanned for its field', async ({ phone }) => {
  await phone.start({ open, vendor: 'alps' });
  await phone.scannerIsReady();
  await phone.scan(tape);
  await phone.isTold('关联采购不可为空');
  await phone.scanByCamera(packing!.code, phone.field('关联质检任务').getByLabel('扫一扫'));
  await phone.sees('珍珠棉护角');
  const first = phone.page.getByLabel('质检数量').first();
  await first.fill('5');
  const place = (await phone.page.getByText('珍珠棉护角').first().boundingBox())!;
  await phone.scan(gripper);
  // Whoever taps on meanwhile misses nothing.
  const tapOn = async () => {
    await phone.window.mouse.click(place.x, place.y);
    return phone.card('标准气缸').isVisible();
  };
  await vi.waitUntil(tapOn, { timeout: patience, interval: 0 });
  expect(await first.inputValue()).toBe('5.00');
});

flow('a product that several deliveries have leaves these to choose from', async ({ phone }) => {
  await phone.start({ open: `${open}?scan=1` });
  await phone.sees('请扫描采购单/质检任务码/产品码');
  await phone.scan(gripper);
  await phone.isTold('该产品有多个质检任务，请选择');
  await phone.tap(phone.field('关联采购').getByText('请选择'));
  await phone.sees(/^共\d\d条$/);
  await phone.tap(phone.card('液压气动备货采购'));
  await phone.card('标准气缸').waitFor();
});
