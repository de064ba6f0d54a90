import { expect } from 'vitest';
import { readList } from '../erp/framework/details.ts';
import { flow } from './harness/flow.ts';
import type { Phone } from './harness/phone.ts';
import { until } from './harness/until.ts';

const form = 'sysn/view/store/caigou/caigoubill.ashx';

flow('fields follow the supplier, the buyer and the currency that are chosen', async ({ phone }) => {
  const { page } = phone;
  await phone.start({ open: form });
  await phone.tap('供应商');
  await phone.tap('梧溪五金工具厂');
  await phone.sees('蒋静怡');
  await phone.sees('19900003114');

  await phone.tap('采购人员');
  await phone.tap('仓储部');
  await phone.tap('钱志远');
  await phone.sees('钱志远');
  await phone.sees('仓储部');

  await phone.tap('采购日期');
  const sheet = phone.display.getByRole('dialog', { name: '采购日期' });
  await sheet.locator('input').fill('2026-05-04');
  await sheet.getByText('确定').click();
  await phone.sees('2026-05-04');

  await page.getByLabel('运费', { exact: true }).fill('100');
  await phone.tap('币种');
  await phone.tap('美元');
  await phone.sees('712.56');
});

flow(
  'currency and rate belong together, also when the currency is chosen before the supplier has come',
  async ({ phone }) => {
    await phone.start({ open: form });
    await phone.tap('供应商');
    await phone.sees('梧溪五金工具厂');
    const goOn = await phone.hold('CompanyChange');
    await phone.tap('梧溪五金工具厂');
    await phone.tap('币种');
    await phone.tap('美元');
    await phone.tap('去结算');
    goOn();
    await phone.isTold('已变更，请核对后重试');
    const isDollar = await phone.field('币种').getByText('美元').count();
    await phone.holds('汇率', isDollar ? '7.1256' : '1.0000');
  },
);

flow(
  'the rate is that of the newest choice, though the answer to an older one comes last',
  async ({ phone }) => {
    await phone.start({ open: `${form}?ord=296` });
    const goOn = await phone.hold('BzChange');
    await phone.tap('币种');
    await phone.tap('欧元');
    await phone.tap('供应商');
    await phone.tap('知砚机电设备厂');
    await phone.field('币种').getByText('人民币').waitFor();
    await phone.tap('去结算');
    goOn();
    await phone.sees('采购结算');
    expect(phone.saved).toMatchObject({ bz: '1', hl: '1.0000' });
  },
);

flow('a supplier brings his currency with its rate, also where one was typed since', async ({ phone }) => {
  // Nothing is worked out with the rate here.
  await phone.window.route('**/caigoubill.ashx**', async (route) => {
    const response = await route.fetch();
    await route.fulfill({ response, body: (await response.text()).replaceAll('"@freight*@hl"', '""') });
  });
  await phone.start({ open: `${form}?ord=296` });
  await phone.tap('币种');
  await phone.tap('欧元');
  await phone.holds('汇率', '7.8034');
  const goOn = await phone.hold('CompanyChange');
  await phone.tap('供应商');
  await phone.tap('知砚机电设备厂');
  await phone.field('供应商').getByText('知砚机电设备厂').waitFor();
  await phone.page.getByLabel('汇率').fill('7.3');
  await phone.tap('去结算');
  goOn();
  await phone.isTold('汇率 已变更，请核对后重试');
  await phone.holds('汇率', '1.0000');
  await phone.field('币种').getByText('人民币').waitFor();
});

flow('price, amount and total follow every key in a quantity, and are what is saved', async ({ phone }) => {
  await phone.start({ open: `${form}?ord=295` });
  await phone.scrollTo('直线轴承');
  const card = phone.card('直线轴承');
  await card.getByLabel('数量').selectText();
  // From 100 pieces on, one costs less.
  for (const [key, price, amount, total] of [
    ['3', '16.05', '48.15', '4131.55'],
    ['7', '16.05', '593.85', '4677.25'],
    ['0', '15.24', '5638.80', '9722.20'],
  ]) {
    await phone.window.keyboard.press(key!);
    await card.getByText(amount!).waitFor();
    expect(await card.getByLabel('含税单价').inputValue()).toBe(price);
    await phone.sees(total!);
  }
  await phone.window.keyboard.press('Enter');
  await card.locator('input:focus').and(card.getByLabel('含税单价')).waitFor();
  await phone.tap('去结算');
  await phone.page.getByText('采购结算').first().waitFor();
  await phone.sees('9722.20');
});

flow('a line is changed on its own page, another one deleted, and then all', async ({ phone }) => {
  await phone.start({ open: `${form}?ord=296` });
  await phone.swipe(phone.card('工业触摸屏').getByRole('heading'));
  await phone.tap(phone.card('工业触摸屏').getByText('编辑'));
  await phone.sees('明细编辑');
  await phone.page.getByLabel('数量').fill('10');
  await phone.tap(phone.page.getByRole('button', { name: '保存' }).last());
  await phone.sees('采购添加');
  await phone.sees('35278.20');

  await phone.swipe(phone.card('弹簧垫圈').getByRole('heading'));
  await phone.tap(phone.card('弹簧垫圈').getByText('删除'));
  await phone.sees('您确定要删除此行数据吗');
  await phone.tap('确定');
  await phone.sees('35195.40');
  expect(await phone.card('弹簧垫圈').count()).toBe(0);

  await phone.tap('清空');
  await phone.sees('确定清空采购明细吗');
  await phone.tap('确定');
  await phone.isTold('采购明细已清空');
  expect(await phone.page.getByRole('article').count()).toBe(0);
});

/** Sends the order on its way, up to the sheet that asks for an approver. */
async function settle(phone: Phone): Promise<void> {
  await phone.tap('去结算');
  await phone.sees('采购金额超过本月预算');
  await phone.tap('确定');
  await phone.tap('审批人');
  await phone.tap('李丽华（总经办）');
}

flow('an order is saved, and the pages below show its new state', async ({ phone }) => {
  await phone.start();
  await phone.tap('采购单');
  await phone.tap(phone.card('凌沣包装制品厂'));
  await phone.page.getByLabel('采购主题').fill('');
  await phone.tap('去结算');
  await phone.isTold('采购主题不可为空');
  await phone.page.getByLabel('采购主题').fill('年末备货');

  await settle(phone);
  await phone.sees('138028.48');
  await phone.tap('提交审批');
  await phone.isTold('提交成功');
  await phone.card('年末备货').getByText('待审批').waitFor();
  await phone.goBack();
  await phone.page.getByRole('button', { name: '待审批' }).getByText('19').waitFor();
});

flow('a slow server gets an order once, a failing one again', async ({ phone }) => {
  await phone.start({ open: `${form}?ord=300` });
  await settle(phone);
  const saves = () => phone.posted.filter(({ values }) => values.approver).length;
  const submit = phone.page.getByText('提交审批');

  for (const fail of ['status', 'empty', 'half'] as const) {
    await phone.trouble({ fail, times: 1 });
    await phone.tap(submit);
    await phone.isTold('访问不太顺畅，请稍后再试');
  }
  await phone.trouble({ fail: 'refuse', times: 1 });
  await phone.tap(submit);
  await phone.isTold('服务器繁忙，请稍后再试');
  expect(saves()).toBe(4);

  const goOn = await phone.hold();
  await phone.tap(submit);
  // At once, and not as soon as the page takes taps again.
  await submit.tap({ force: true });
  goOn();
  await phone.isTold('提交成功');
  expect(saves()).toBe(5);
});

flow('whoever leaves an order while it is being saved finds it saved in the list', async ({ phone }) => {
  await phone.start();
  await phone.tap('采购单');
  await phone.tap(phone.card('凌沣包装制品厂'));
  await phone.page.getByLabel('采购主题').fill('年末备货');
  await phone.tap(phone.page.getByLabel('更多'));
  const goOn = await phone.hold('OnTempSave');
  await phone.tap('暂存');
  await until(() => expect(phone.posted.at(-1)?.cmdkey).toBe('OnTempSave'));
  await phone.goBack();
  goOn(500);
  await phone.card('年末备货').waitFor();
});

flow('an ended log-in interrupts an order, and loses nothing of it', async ({ phone }) => {
  await phone.start({ open: `${form}?ord=296` });
  await phone.card('五层瓦楞纸箱').getByLabel('数量').fill('30');
  await phone.trouble({ fail: 'logout', times: 1 });
  await phone.tap('去结算');
  await phone.display.getByText('登录已失效，请重新登录').waitFor();
  await phone.display.getByText('重新登录', { exact: true }).click();
  await phone.tap('去结算');
  await phone.sees('采购结算');
  await phone.sees('34098.90');
});

flow('what is typed while the server thinks about another field stays', async ({ phone }) => {
  await phone.start({ open: `${form}?ord=296` });
  const goOn = await phone.hold('BzChange');
  await phone.tap('币种');
  await phone.tap('美元');
  await phone.page.getByLabel('备注').first().fill('急用');
  await phone.card('五层瓦楞纸箱').getByLabel('数量').fill('30');
  goOn(0);
  await phone.sees('356.28');
  await phone.sees('34098.90');
  expect(await phone.page.getByLabel('备注').first().inputValue()).toBe('急用');
});

flow('an order of a thousand lines is changed at its end and sent to several managers', async ({ phone }) => {
  await phone.start({ open: `${form}?lines=1000` });
  await phone.scrollToEnd();
  await phone.page.getByRole('article').last().getByLabel('数量').fill('77');
  await phone.tap('去结算');
  await phone.tap('确定');
  await phone.tap('审批人');
  await phone.tap('李丽华（总经办）');
  await phone.tap('提交审批');
  await phone.tap('钱志远（仓储部）');
  await phone.tap('王子墨（生产部）');
  await phone.tap('确认');
  await phone.isTold('提交成功');

  const quantities = readList(
    String(phone.posted.findLast(({ values }) => values.reviewers)!.values.caigoulist),
  );
  expect(quantities).toHaveLength(1000);
  expect(quantities.findIndex(({ num1 }) => Number(num1) === 77)).toBe(999);
});

flow('the plans for payment and invoices follow one another when an order is settled', async ({ phone }) => {
  const { page } = phone;
  const choose = async (field: string, option: string) => {
    await phone.tap(field);
    await phone.tap(page.getByRole('dialog', { name: field }).getByText(option, { exact: true }));
  };
  await phone.start({ open: `${form}?ord=295` });
  await phone.tap('去结算');
  await phone.sees('付款计划');
  expect(await page.getByText('对账生成方式').isVisible()).toBe(false);
  await choose('收票计划', '对账生成');
  await phone.sees('按采购单对账');
  await choose('对账生成方式', '按采购单对账');
  await choose('收票计划', '货到收票');
  await choose('对账生成方式', '按票到对账');
  await choose('审批人', '李丽华（总经办）');
  await phone.tap('提交审批');
  await phone.isTold('提交成功');
  expect(phone.saved).toMatchObject({
    fyhk: 6,
    PayOutReconciliationType: '8',
    invoicePlan: 1,
  });
});

flow('the plans of an order go together, whatever scripts are lost on the way', async ({ phone }) => {
  await phone.start({ open: `${form}?ord=296` });
  await phone.sees('去结算');
  await phone.window.route('**/assets/rooms/*.js', (route) => route.abort());
  await phone.tap('去结算');
  await phone.tap('收票计划');
  await phone.tap('对账生成');
  await phone.field('付款计划').getByText('对账生成').waitFor();
});
