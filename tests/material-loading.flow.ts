import { expect } from 'vitest';
import { flow } from './harness/flow.ts';

const open = 'sysn/view/produce/pages/MaterialUse/MobileMaterialUseEdit.ashx';

flow(
  'material is loaded by scanning, and from the workshop; what was wrong is deleted, and what is too much confirmed',
  async ({ phone }) => {
    await phone.start({ open });
    await phone.sees('PG00001 三相异步电动机');
    await phone.scan('2006800000552');
    await phone.sees('不是该派工单的物料');
    await phone.tap('忽略');
    await phone.tap('紧固件');
    await phone.scan('2006800000019');
    await phone.scan('2006800000033');
    await phone.sees('弹簧垫圈');

    await phone.swipe(phone.card('弹簧垫圈').getByRole('heading'));
    await phone.tap(phone.card('弹簧垫圈').getByText('删除'));
    await phone.sees('您确定要删除此行数据吗？');
    await phone.tap('确定');
    await phone.page.getByText('弹簧垫圈').waitFor({ state: 'detached' });

    await phone.tap('+车间余料');
    await phone.tap(phone.card('内六角圆柱头螺栓'));
    await phone.tap('选好了');
    await phone.sees('PHYX-10001B');

    // All classes are saved, whichever is shown.
    await phone.tap('轴承');
    await phone.sees('暂无数据');
    await phone.sees('PG00001 三相异步电动机');
    await phone.tap('保存');
    await phone.sees('存在如下异常情况，是否确定上料?');
    await phone.tap('确定');
    await phone.isTold('上料成功');
    expect(phone.saved).toMatchObject({ SavePoint: 1 });
  },
);

flow('a line that is deleted while another class is on its way is not saved', async ({ phone }) => {
  await phone.start({ open, vendor: 'alps' });
  await phone.scannerIsReady();
  await phone.tap('紧固件');
  for (const [code, title] of [
    ['2006800000019', '内六角圆柱头螺栓'],
    ['2006800000033', '弹簧垫圈'],
  ] as const) {
    await phone.scan(code);
    await phone.sees(title);
  }
  const washer = phone.card('弹簧垫圈');
  await phone.swipe(washer.getByRole('heading'));
  const goOn = await phone.hold('MobileMaterialUseEdit');
  await phone.tap('轴承');
  await phone.tap(washer.getByText('删除'));
  await phone.tap('确定');
  await phone.tap('保存');
  goOn();
  await phone.isTold('上料成功');
  const deleted = phone.posted.filter(({ values }) => values.EditingDelCacheID);
  expect(deleted).toMatchObject([{ values: { EditingDelCacheID: '5', MaterialUseClassValues: '轴承' } }]);
  expect(phone.posted.indexOf(deleted[0]!)).toBeLessThan(
    phone.posted.findIndex(({ cmdkey }) => cmdkey === 'SysBillSave'),
  );
});
