import type { Locator } from 'playwright-core';
import { expect } from 'vitest';
import { flow } from './harness/flow.ts';
import type { Phone } from './harness/phone.ts';

const samples = 'sysn/view/samples/Fields.ashx';

/** By the label of a field: its name, what is typed, and what the field makes of it. */
const typed: Record<string, [name: string, text: string, held?: string]> = {
  单行文本: ['textbox', '托盘 3 号 & 配件'],
  手机: ['mobile', '+86 139-0000-2003', '13900002003'],
  邮箱: ['emailtext', 'a.b-c@example.com'],
  多行文本: ['textarea', '第一行\n第二行'],
  数量: ['numberbox', '1,234.5', '1234.50'],
  整数: ['intbox', '48'],
  步进数量: ['changenum', '7', '7.00'],
  金额: ['moneybox', '￥99.9', '99.90'],
  百分比: ['ratebitbox', '6.5', '6.50'],
  姓名: ['person', '陈建'],
  收货人: ['receiverName', '周敏'],
};

/** Chooses on a sheet or a page that a field opens. */
async function choose(phone: Phone, label: string, option: string): Promise<void> {
  await phone.tap(phone.field(label).getByText('请选择'));
  await phone.tap(phone.page.locator('.sheet, .tree').getByText(option, { exact: true }));
  await phone.field(label).getByText(option).waitFor();
}

async function pickDate(phone: Phone, place: Locator, date: string): Promise<void> {
  await phone.tap(place);
  await phone.display.locator('input[type=date]').fill(date);
  await phone.display.getByRole('button', { name: '确定' }).click();
}

flow('what is entered is saved, and there when the form is opened again', async ({ phone }) => {
  await phone.start({ open: samples });
  const { page } = phone;
  // Fields with others inside load late.
  await phone.sees('收货信息');
  for (const [label, [, text]] of Object.entries(typed)) {
    await page.getByLabel(label, { exact: true }).last().fill(text);
  }
  await phone.tap(phone.field('步进数量：2').getByLabel('增加'));
  await choose(phone, '单选', '项目采购');
  await choose(phone, '送货地点', '临港工厂');
  await pickDate(phone, phone.field('日期').getByText('请选择'), '2026-02-28');
  await pickDate(phone, phone.field('日期范围').getByText('开始时间'), '2026-03-01');
  await phone.tap(phone.field('地址').getByLabel('选择地址'));
  await phone.display.getByText('星湖街328号').click();
  // The card of an address is changed on the page of its hidden field.
  const card = page.locator('.address-box');
  await card.getByText('陈建国').waitFor();
  await phone.tap(card);
  await phone.tap('临港工厂');
  await card.getByText('林晓燕').waitFor();
  await phone.tap('费用属于多个期间');
  await phone.tap(phone.field('序列号').getByText('请选择序列号'));
  for (const number of ['A-01', 'A-02']) {
    await page.getByLabel('序列号').fill(number);
    await phone.tap('添加');
  }
  await phone.tap(page.getByLabel('确定'));
  await phone.field('序列号').getByText('A-01,A-02').waitFor();
  await phone.tap(phone.field('出库序列号').getByText('请选择序列号'));
  for (const [part, number] of [
    ['00', 'QC26-0074'],
    ['22', 'QC26-0222'],
  ]) {
    // prettier-ignore
    await page.getByLabel('序列号').fill(part);
    await phone.tap('检索');
    await phone.tap(number);
  }
  await phone.tap('确认');
  await phone.sees('QC26-0074,QC26-0222');

  await phone.tap('保存');
  await phone.isTold('保存成功');
  const entered = Object.values(typed).map(([name, text, held = text]) => [name, held]);
  expect(phone.saved).toMatchObject({
    ...Object.fromEntries(entered),
    changenum2: '4',
    selectbox: '3',
    place: '2',
    datebox: '2026-02-28',
    rangefield: '2026-03-01,',
    address: '江苏省苏州市工业园区星湖街328号',
    Latitude: '31.2645',
    addressID: '2',
    pym: 'chenjian',
    xlh: 'A-01,A-02',
    FeeDate: '',
    IsMultiplePeriods: '1',
  });

  await phone.start({ open: samples.replace('Fields', 'FieldsRead') });
  for (const [label, [, text, held = text]] of Object.entries(typed)) {
    await phone.field(label).getByText(held).waitFor();
  }
  await phone.field('单选').getByText('项目采购').waitFor();
  await phone.field('送货地点').getByText('临港工厂').waitFor();
  await phone.field('日期').getByText('2026-02-28').waitFor();
  await card.getByText('林晓燕').waitFor();
});

flow('a button goes on from the quantity that is being typed', async ({ phone }) => {
  await phone.start({ open: samples });
  const quantity = phone.field('步进数量：2');
  await quantity.getByRole('textbox').fill('100');
  await phone.tap(quantity.getByLabel('减少'));
  await phone.holds('步进数量：2', '99');
});
