import { expect } from 'vitest';
import { flow } from './harness/flow.ts';
import type { Phone } from './harness/phone.ts';

const folder = 'sysn/uview/finace/Pages/MobilePhone/NoteFolder/List.ashx';

/** Does what asks for a picture, and hands one over. */
async function photograph(phone: Phone, ask: () => Promise<void>): Promise<void> {
  const chooser = phone.window.waitForEvent('filechooser');
  await ask();
  const svg = '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 9 9"><path d="M0 0h9v9z"/></svg>';
  await (await chooser).setFiles({ name: '发票.svg', mimeType: 'image/svg+xml', buffer: Buffer.from(svg) });
  await phone.sees('选择发票类型');
}

flow('invoices are photographed into the folder, and claimed together', async ({ phone }) => {
  const { page } = phone;
  await phone.start({ open: folder });
  await phone.card('湖滨商务酒店').getByText('待报销').waitFor();
  await phone.tap(page.getByLabel('添加'));
  await photograph(phone, () => phone.tap('拍照'));

  // The picture is there, whatever becomes of the request that reads it.
  await phone.tap('其他票据');
  await phone.isTold('未能识别该票据，请更换发票类型');
  await phone.trouble({ fail: 'status', times: 1 });
  const kind = page.getByRole('dialog').getByText('增值税普通发票');
  await phone.tap(kind);
  await phone.isTold('访问不太顺畅，请稍后再试');
  await phone.tap(kind);
  await phone.isTold('识别成功，请检查修正');
  await phone.holds('销售方', '北站停车服务有限公司');
  await phone.field('销售方').getByRole('textbox').fill('北站停车场');
  await photograph(phone, () => phone.tap('保存并继续'));
  expect(phone.saved).toMatchObject({ fromDeviceType: '0', iscontinue: '1' });

  await phone.tap('取消');
  await phone.card('北站停车场').getByText('待报销').waitFor();
  await phone.tap('批量报销');
  await phone.tap('报销');
  await phone.isTold('请选择票据');
  await phone.tap(page.getByLabel('北站停车场'));
  await phone.tap('办公');
  await phone.tap(page.getByLabel('明信办公用品商行'));
  await phone.sees('(2)合计284.80');
  await phone.tap('报销');

  await phone.sees('发票报销');
  await phone.holds('备注', '北站停车场');
  await phone.tap('保存，下一张');
  await phone.holds('备注', '明信办公用品商行');
  await phone.tap(page.getByRole('button', { name: '保存' }).last());
  await phone.sees('￥ 1785.30');
  await phone.tap(page.getByLabel('更多'));
  await phone.tap('提交');
  await phone.isTold('提交成功');

  // What has been claimed loses its tick as soon as the list shows it.
  await phone.sees('(1)合计154.90');
  await phone.tap('全部');
  await phone.sees('(0)合计0.00');
  await phone.tap('批量报销');
  await phone.card('明信办公用品商行').getByText('已报销').waitFor();
});

flow('invoices are entered by hand, and filed in folders that come and go', async ({ phone }) => {
  const { page } = phone;
  const choose = async (entry: string) => {
    await phone.tap(page.getByLabel('添加'));
    await phone.tap(page.getByRole('button', { name: entry }));
  };
  await phone.start({ open: folder });
  for (const name of ['会务', '车辆']) {
    await choose('票夹添加');
    await page.getByLabel('发票夹名称').fill(name);
    await phone.tap('保存');
    await phone.isTold('保存成功');
    await phone.tap(name);
  }

  await choose('手动录入');
  for (const number of ['26990001', '26990002']) {
    await page.getByLabel('发票号码').fill(number);
    await page.getByLabel('销售方').fill(`商户${number}`);
    await page.getByLabel('发票总额').fill('113');
    await phone.tap(phone.field('税率'));
    await phone.tap('13%');
    await phone.field('税额').getByText('13.00').waitFor();
    await phone.tap('保存并继续');
    await phone.isTold('保存成功');
    await phone.holds('发票号码', '');
  }
  await page.getByLabel('发票号码').fill('26990001');
  await page.getByLabel('销售方').fill('商户');
  await page.getByLabel('发票总额').fill('1');
  await phone.tap('保存');
  await phone.sees('该发票已录入');
  await phone.goBack();

  await choose('票夹管理');
  await phone.tap(phone.card('会务').getByLabel('删除'));
  await phone.tap('确定');
  await phone.card('会务').waitFor({ state: 'detached' });
  await phone.goBack();
  await phone.sees('没有信息');
  await page.getByRole('button', { name: '会务' }).waitFor({ state: 'detached' });
  expect(await page.getByRole('button', { name: '车辆' }).getAttribute('aria-pressed')).toBe('true');
  await phone.tap('全部');
  await phone.sees('商户26990002');
});
