/*
 * Drives a phone through a sample form: picks options, saves, compares what was posted, and in
 * most cases opens the form again to find the choice there. Within a flow the steps build on each
 * other, since the second opening shows what the save before it has stored. Posted values are read
 * from `phone.saved` after the message 保存成功, so the message has to be awaited first. Labels on the
 * page are names, while the posted values are mostly ids.
 */
import { expect } from 'vitest';
import { flow } from './harness/flow.ts';

const samples = 'sysn/view/samples/Fields.ashx';

flow('what is chosen on a form is saved, and chosen when it is opened again', async ({ phone }) => {
  await phone.start({ open: samples });
  await phone.tap(phone.field('多选：2').getByRole('button'));
  const { page } = phone;
  await phone.tap(page.getByRole('checkbox', { name: '全选' }));
  await phone.tap('确定');
  await phone.tap(phone.field('单选按钮').getByText('项目采购'));
  await phone.tap(phone.field('两级选项').getByRole('button'));
  await phone.tap(page.getByRole('radio', { name: '华南' }));
  await phone.tap(page.getByRole('radio', { name: '深圳' }));
  await phone.tap('确定');

  await phone.tap('保存');
  await phone.isTold('保存成功');
  // Several ids are posted as one text with commas: the three ticks of 全选 become 1,2,3, and the
  // choice on two levels becomes parent and child, 2,22. Other posted fields don't matter to
  // `toMatchObject`.
  expect(phone.saved).toMatchObject({
    checkbox: '',
    checkbox2: '1,2,3',
    radioboxs: '3',
    radioboxs2: '2',
    treebox: '2,22',
  });

  // The page to read has an address of its own, FieldsRead.ashx, and shows the names that belong
  // to the saved ids.
  await phone.start({ open: samples.replace('Fields', 'FieldsRead') });
  await phone.field('多选：2').getByText('生产采购,备货采购,项目采购').waitFor();
  await phone.field('单选按钮').getByText('项目采购').waitFor();
  await phone.field('两级选项').getByText('华南,深圳').waitFor();
});

flow('one of many options and several colleagues are chosen on pages of their own', async ({ phone }) => {
  await phone.start({ open: samples });
  const { page } = phone;
  await phone.tap(phone.field('工位').getByRole('button'));
  await page.getByRole('searchbox').fill('199');
  // Searching alone chooses nothing, so saving now must be refused and the page must stay open for
  // the tap on 西区工位199.
  await phone.tap(page.getByRole('button', { name: '保存' }));
  await phone.isTold('请选择工位');
  await phone.tap('西区工位199');
  await phone.tap(page.getByRole('button', { name: '保存' }));
  await phone.field('工位').getByText('西区工位199').waitFor();

  await phone.tap(phone.field('参与同事').getByRole('button'));
  // Ticking the department takes its four colleagues at once. One is then unticked in the dialog,
  // which leaves three, posted as 2,3,4.
  await phone.tap(page.getByRole('checkbox', { name: '总经办' }));
  await phone.tap('已选择（4）');
  // Looked up inside the dialog, because the page has checkboxes of its own, such as 总经办.
  await phone.tap(page.getByRole('dialog').getByRole('checkbox').first());
  await phone.tap(page.getByRole('dialog').getByRole('button', { name: '确定' }));
  await phone.sees('已选择（3）');
  await phone.tap('确定');
  await phone.tap('保存');
  await phone.isTold('保存成功');
  expect(phone.saved).toMatchObject({
    station: '199',
    colleagues: '2,3,4',
  });

  await phone.start({ open: samples });
  await phone.tap(phone.field('参与同事').getByRole('button'));
  await phone.sees('已选择（3）');
});

flow('rows of a report and a storage location are chosen, and are found again', async ({ phone }) => {
  await phone.start({ open: samples });
  const { page } = phone;
  const search = async (keyword: string) => {
    await phone.tap(page.getByPlaceholder('搜索内容'));
    // Without `exact`, 搜索 would also match the placeholder 搜索内容, which contains it.
    await page.getByPlaceholder('搜索', { exact: true }).fill(keyword);
    await page.getByPlaceholder('搜索', { exact: true }).press('Enter');
  };
  await phone.tap(phone.field('相关调拨').getByRole('button'));
  await phone.tap(phone.card('硬质合金刀片调拨'));
  // The new search changes the list after the first card was chosen. Both names must still be in
  // the field afterwards.
  await search('DB');
  await phone.tap(phone.card('浮球液位开关调拨'));
  await phone.tap(page.getByRole('button', { name: '保存' }));
  await phone.field('相关调拨').getByText('硬质合金刀片调拨,浮球液位开关调拨').waitFor();

  await phone.tap(phone.field('存放库位').getByRole('button'));
  await phone.scanByCamera('KW2B03', page.getByRole('button', { name: '扫一扫' }));
  await phone.field('存放库位').getByText('电气原料仓 B03').waitFor();
  await phone.tap('保存');
  await phone.isTold('保存成功');

  await phone.start({ open: samples });
  await phone.tap(phone.field('相关调拨').getByRole('button'));
  await phone.sees('共46条');
  const ticks = page.getByRole('checkbox', { checked: true });
  // `count` doesn't wait, so the second tick is awaited first. The count then makes sure that
  // there isn't a third among the rows shown.
  await ticks.nth(1).waitFor();
  expect(await ticks.count()).toBe(2);
});

flow('what is chosen from a tree by searching stays chosen in the next search', async ({ phone }) => {
  await phone.start({ open: samples });
  const { page } = phone;
  await phone.tap(phone.field('可用仓库').getByRole('button'));
  await phone.tap(page.getByRole('button', { name: '展开' }));
  // The second search replaces the first, yet the tick from the first must still count: hence
  // 已选择（2） after the loop.
  for (const name of ['电气原料仓', '包材仓']) {
    await page.getByRole('searchbox').fill(name);
    await page.getByRole('searchbox').press('Enter');
    await phone.tap(page.getByRole('checkbox', { name }));
  }
  await phone.sees('已选择（2）');
  await phone.tap(page.getByRole('button', { name: '确定' }).last());
  // 包材仓 comes first although it was ticked second, so the text doesn't follow the order of
  // choosing.
  await phone.field('可用仓库').getByText('包材仓,电气原料仓').waitFor();
  await phone.tap('保存');
  await phone.isTold('保存成功');

  await phone.start({ open: samples });
  await phone.tap(phone.field('可用仓库').getByRole('button'));
  await phone.sees('已选择（2）');
  await phone.tap('原料仓');
  expect(await page.getByRole('checkbox', { name: '电气原料仓' }).isChecked()).toBe(true);
});

flow(
  'fields inside others are saved with the form, which shows all its fields when asked',
  async ({ phone }) => {
    await phone.start({ open: samples });
    const { page } = phone;
    // Fields with others inside load late.
    await phone.sees('收货信息');
    const receiver = phone.field('收货人').getByRole('textbox');
    // Emptied on purpose: the first save below has to fail on this field.
    await receiver.fill('');
    await phone.tap('费用属于多个期间');
    await phone.tap('显示全部');
    await page.getByText('备用信息', { exact: true }).waitFor();
    await phone.field('备用信息').getByRole('textbox').fill('加急');
    await phone.tap('保存');
    await phone.isTold('收货人不可为空');
    // The refused save must not lose what was entered. Only the receiver is filled in again, and
    // the second save still has to post the ticked box and 加急.
    await receiver.fill('李娜');
    await phone.tap('保存');
    await phone.isTold('保存成功');
    expect(phone.saved).toMatchObject({
      receiverName: '李娜',
      IsMultiplePeriods: '1',
      FeeDate: '',
      spare: '加急',
    });
    await phone.start({ open: samples });
    await page.getByText('费用属于多个期间').waitFor();
    expect(await page.getByLabel('费用属于多个期间').isChecked()).toBe(true);
  },
);
