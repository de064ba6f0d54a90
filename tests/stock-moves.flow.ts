import { expect } from 'vitest';
import type { Phone } from './harness/phone.ts';
import { flow } from './harness/flow.ts';
import { until } from './harness/until.ts';

const folder = 'sysn/view/stock/Pages/KuMoveManage/';
const [bolt, nut] = ['2006800000019', '2006800000026'] as const;

/** Opens one of the forms from the list of moves. */
async function begin(phone: Phone, form: string): Promise<void> {
  await phone.tap(phone.page.getByLabel('更多').first());
  await phone.tap(form);
  await phone.sees('调拨明细');
}

flow('goods go from one place to another', async ({ phone }) => {
  const leaves = phone.field('调出仓库').getByLabel('扫一扫');
  await phone.start({ open: `${folder}KuMoveList.ashx` });
  await begin(phone, '精确调拨');
  await phone.tap('扫描添加');
  await phone.isTold('请选择调出仓库');
  await phone.scanByCamera('CK1', leaves);
  await phone.sees('五金原料仓');
  await phone.scanByCamera('CK2');
  await phone.sees('电气原料仓');

  await phone.tap('扫描添加');
  await phone.sees('扫描完毕(0)');
  for (const code of [bolt, bolt, nut]) await phone.scan(code);
  await phone.sees('扫描完毕(2)');
  await phone.tap(phone.page.getByLabel('增加'));
  await phone.sees('数量 4.00');
  await phone.tap('扫描完毕(2)');

  const line = phone.card('六角法兰面螺母');
  await phone.swipe(line.getByRole('heading'));
  await phone.tap(line.getByText('编辑'));
  await phone.sees('调拨明细编辑');
  await phone.page.getByLabel('数量').first().fill('7');
  await phone.page.getByLabel('备注').fill('加急');
  await phone.tap('保存');
  await phone.sees('加急');
  await phone.tap('选择产品');
  await phone.tap(phone.card('弹簧垫圈').getByRole('button', { name: '加入' }));
  await phone.isTold('加入成功');
  await phone.goBack();
  await phone.scrollTo('弹簧垫圈');
  await phone.tap('确认调拨');
  await phone.isTold('调拨成功');

  const arrives = phone.card('六角法兰面螺母调拨');
  await arrives.getByText('7个').waitFor();
  await phone.tap(arrives.getByRole('button', { name: '调拨入库' }));
  await phone.isTold('调拨入库成功');
  await begin(phone, '汇总调拨');
  await phone.scanByCamera('CK2', leaves);
  await phone.sees('电气原料仓');
  await phone.tap('选择产品');
  // 50 lay there before.
  await phone.card('六角法兰面螺母').getByText('57个').waitFor();
});

flow('the page of a line hands back what was scanned there last', async ({ phone }) => {
  await phone.start({ open: `${folder}KuMoveAccurateAdd.ashx` });
  await phone.scanByCamera('CK1', phone.field('调出仓库').getByLabel('扫一扫'));
  await phone.sees('五金原料仓');
  await phone.tap('选择产品');
  await phone.tap(phone.card('弹簧垫圈').getByRole('button', { name: '加入' }));
  await phone.isTold('加入成功');
  await phone.goBack();
  await phone.hasPages(2);
  const line = phone.card('弹簧垫圈');
  await phone.swipe(line.getByRole('heading'));
  await phone.tap(line.getByText('编辑'));
  await phone.sees('调拨明细编辑');
  await phone.tap(phone.page.getByLabel('扫一扫'));
  await phone.page.locator('#img-scanf').waitFor();
  await phone.trouble({ page: 'CkScan', fail: 'status', times: 2 });
  const goOn = await phone.hold('CkScan');
  await phone.scan('CK2');
  await phone.tap('保存');
  goOn();
  // It was asked for again.
  for (let times = 0; times < 2; times++) await phone.isTold('访问不太顺畅');
  await phone.sees('调拨明细编辑');
  await phone.tap('保存');
  await line.getByText('电气原料仓').waitFor();
});

flow('goods that somebody asks for are picked and scanned on a phone', async ({ phone }) => {
  await phone.start({ open: `${folder}KuMoveApplyAdd.ashx` });
  await phone.tap('手动添加');
  await phone.tap(phone.card('弹簧垫圈').getByRole('button', { name: '加入调拨' }));
  await phone.isTold('加入调拨成功');
  await phone.tap('选好了');
  await phone.card('弹簧垫圈').waitFor();
  await phone.tap('扫描添加');
  await phone.sees('扫描完毕(1)');
  await phone.scan(bolt);
  await phone.tap('扫描完毕(2)');
  await phone.card('内六角圆柱头螺栓').waitFor();
  await phone.card('弹簧垫圈').waitFor();
});

flow('a move is asked for with the terminal, and approved', async ({ phone }) => {
  await phone.start({ open: `${folder}KuMoveList.ashx`, vendor: 'alps' });
  await begin(phone, '调拨申请');
  await phone.scannerIsReady();
  await phone.tap('请选择');
  await phone.tap('成品仓');
  await phone.tap('二号成品仓');
  await phone.sees('二号成品仓');
  for (const code of [bolt, nut]) await phone.scan(code);
  const quantity = phone.card('内六角圆柱头螺栓').getByLabel('数量', { exact: true });
  await phone.card('六角法兰面螺母').waitFor();
  await quantity.fill('2');
  await phone.scan(nut);
  // The list of lines goes out with what was typed.
  await until(() => {
    const codes = phone.posted.filter(({ values }) => values.__currcodetext);
    expect(codes[2]?.values.listData).toMatch(/"Num1":"2/);
  });
  await phone.tap('提交申请');
  await phone.isTold('调拨申请已提交');

  const applied = phone.card('内六角圆柱头螺栓调拨');
  await applied.getByText('2个').waitFor();
  await phone.tap(applied.getByRole('button', { name: '审批' }));
  await phone.sees('调拨审批');
  await phone.card('六角法兰面螺母').waitFor();
  await phone.tap('同意');
  await phone.isTold('审批成功');
  await applied.getByText('调拨中').waitFor();
});
