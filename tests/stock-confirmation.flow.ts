import { expect } from 'vitest';
import { readList } from '../erp/framework/details.ts';
import { flow } from './harness/flow.ts';
import { until } from './harness/until.ts';

const open = 'sysn/view/store/kuout/KuoutExec.ashx?ord=9';

flow('goods leave the warehouse: some picked by hand, others scanned', async ({ phone }) => {
  const { page } = phone;
  await phone.start({ open, vendor: 'alps' });
  await phone.tap('确认出库');
  await phone.isTold('出库信息不能为空');

  const valve = phone.card('不锈钢球阀');
  await valve.getByRole('checkbox').tap();
  await valve.getByLabel('数量').fill('3000');
  await phone.tap('确认出库');
  await phone.sees('库存不足：不锈钢球阀');
  await valve.getByLabel('数量').fill('30');
  await phone.sees('合计30个');

  // The line takes its goods from two batches.
  await phone.tap(valve.getByText('请选择', { exact: true }));
  await phone.sees('出库数量: 30.00');
  await page.getByRole('textbox', { name: '指定数量' }).nth(0).fill('20');
  await page.getByRole('textbox', { name: '指定数量' }).nth(1).fill('10');
  // A tap beside the quantity ends the typing; further ones take the batch back and choose it again.
  const batch = page.getByRole('article').nth(1).locator('dl');
  for (const left of ['0.00', '10.00', '0.00']) {
    await batch.tap();
    await phone.sees(`未指定: ${left}`);
  }
  await phone.tap('批号');
  await phone.sees('未指定: 0.00');
  await phone.tap('已指定(30.00)');
  await phone.sees('已指定30.00');

  // Each tab has its own lines and ticks.
  await phone.tap('扫码出库');
  await phone.sees('合计0个');
  for (const code of ['2006800000170', '2006800000057', '2006800000057']) await phone.scan(code);
  const anchor = phone.card('膨胀锚栓');
  await anchor.getByRole('checkbox').tap();
  await phone.sees('合计2个');
  await phone.tap('手动出库');
  await phone.sees('合计30个');
  await phone.tap('扫码出库');
  await phone.tap('确认出库');
  await phone.isTold('出库成功');
  const rows = (list: string) => readList(phone.saved[list] as string);
  expect(rows('Scanflist').map((row) => [row['@allselectcol'], Number(row.num1)])).toEqual([
    ['', 1],
    ['1', 2],
  ]);
  expect(rows('kuoutlist').every((row) => !row['@allselectcol'])).toBe(true);
  // What has gone is no longer to go, though it was scanned.
  await phone.start({ open });
  expect(await anchor.getByLabel('数量').inputValue()).toBe('2.00');
});

flow('a quantity stays with the batch for which it is typed', async ({ phone }) => {
  const { page, window } = phone;
  await phone.start({ open });
  const valve = phone.card('不锈钢球阀');
  await valve.getByLabel('数量').fill('30');
  await phone.tap(valve.getByText('请选择', { exact: true }));
  await phone.sees('出库数量: 30.00');
  const names = page.getByRole('article').getByText(/^P\d+$/);
  const last = await names.last().textContent();
  await phone.tap('批号');
  /** Types for the batch at the top while the server turns their order round. */
  const typeMeanwhile = async (quantity: string) => {
    const goOn = await phone.hold('KuoutAppoint');
    const answered = window.waitForResponse(/KuoutAppoint/);
    await phone.tap('批号');
    await page.getByRole('textbox', { name: '指定数量' }).first().click();
    goOn(0);
    await (await answered).finished();
    await window.keyboard.type(quantity, { delay: 100 });
  };
  await typeMeanwhile('25');
  await page.getByRole('article').nth(1).locator('dl').tap();
  await names.first().and(page.getByText(last!)).waitFor();

  await typeMeanwhile('5');
  await phone.tap(page.getByRole('button', { name: '已指定' }));
  await phone.sees('已指定30.00');
  const rows = readList(phone.saved.ku as string).map(({ id, num1 }) => [id, Number(num1)]);
  expect(rows).toEqual([['3', 5], ['2', 0], ['1', 25]]); // prettier-ignore
});

flow('goods come in, to their places; more than usual are approved first', async ({ phone }) => {
  await phone.start({ open: 'sysn/view/store/kuin/KuinExec.ashx?ord=5' });
  await phone.scanByCamera('CK2', phone.page.getByLabel('扫一扫').first());
  await phone.sees('电气原料仓');

  const hose = phone.card('高压油管总成');
  await hose.getByRole('checkbox').tap();
  await hose.getByLabel('数量').fill('150');
  await phone.scanByCamera('KW2C03', hose.getByLabel('扫一扫'));
  await hose.getByText('电气原料仓 C03').waitFor();
  await phone.tap('确认入库');
  await phone.tap(phone.page.getByRole('radio').first());
  await phone.tap(phone.page.getByRole('dialog').getByText('确认', { exact: true }));
  await phone.isTold('入库成功');
  const rows = readList(phone.saved.kuinlist as string);
  expect(rows.map((row) => [Number(row.num1), row.WareHousePositionID])).toEqual([[150, '33']]);
});

flow('scanned goods are changed on their own page, or taken out again', async ({ phone }) => {
  const { page } = phone;
  await phone.start({ open, vendor: 'alps' });
  await phone.tap('扫码出库');
  await phone.scan('2006800000057');
  await phone.scan('2006800000170');
  const anchor = phone.card('膨胀锚栓');
  await phone.card('直流无刷电机').waitFor();
  await phone.swipe(anchor.getByRole('heading'));
  await phone.tap(anchor.getByText('编辑'));
  await phone.sees('明细编辑');
  await page.getByLabel('批号').fill('P7');
  await phone.tap(page.getByRole('button', { name: '保存' }).last());
  await phone.sees('P7');

  await phone.tap(page.getByRole('button', { name: '编辑', exact: true }).first());
  await phone.swipe(anchor.getByRole('heading'));
  await phone.tap(anchor.getByText('删除'));
  await phone.tap('确定');
  await anchor.waitFor({ state: 'detached' });
  expect(await page.getByRole('article').count()).toBe(1);
});

flow('goods that the camera has read stand under their own tab', async ({ phone }) => {
  await phone.start({ open });
  await phone.tap('扫码出库');
  await phone.tap(phone.page.getByRole('button', { name: '扫码出库' }));
  await phone.sees('扫描完毕(0)');
  await phone.scan('2006800000057');
  await phone.sees('膨胀锚栓');
  await phone.tap(phone.page.getByLabel('增加'));
  await phone.tap('扫描完毕(1)');
  const anchor = phone.card('膨胀锚栓');
  // The card has been there since the scan; what was added comes with the next refresh.
  await until(async () => expect(await anchor.getByLabel('数量').inputValue()).toBe('2.00'));

  // Whoever goes back instead finds what was scanned by then, too.
  await phone.tap(phone.page.getByRole('button', { name: '扫码出库' }));
  await phone.sees('扫描完毕(0)');
  const goOn = await phone.hold();
  await phone.scan('2006800000170');
  await phone.goBack();
  goOn(500);
  await phone.card('直流无刷电机').waitFor();
});

flow(
  'codes that are on their way when the user leaves get there; a missed one is named first',
  async ({ phone }) => {
    const { page } = phone;
    const codes = () => phone.posted.flatMap(({ values }) => (values.__currcodetext as string) ?? []);
    await phone.start({ open, vendor: 'alps' });
    await phone.tap('扫码出库');
    const goOn = await phone.hold();
    const scanned = ['2006800000057', '2006800000170', '2006800000088'];
    for (const code of scanned) await phone.scan(code);
    await phone.goBack();
    goOn(500);
    await page.locator('.home').waitFor();
    expect(codes()).toEqual(scanned);

    await phone.start({ open, vendor: 'alps' });
    await phone.tap('扫码出库');
    await phone.window.route('**/KuoutExec.ashx**', (route) => route.abort());
    await phone.scan(scanned[0]!);
    await phone.sees('扫描失败 2006800000057');
    await phone.tap(page.getByLabel('返回').first());
    await phone.sees(/是否仍要离开/);
    await phone.goBack();
    await page.locator('.home').waitFor();
  },
);
