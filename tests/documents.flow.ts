import { expect } from 'vitest';
import { flow } from './harness/flow.ts';

flow('a document is filed, shared with colleagues, found again and approved', async ({ phone }) => {
  const { page } = phone;
  await phone.start();
  await phone.tap('办公');
  await phone.tap('文档');
  await phone.sees('共6条');
  await phone.tap(page.getByRole('button', { name: '添加', exact: true }));
  await phone.tap('#技术资料#');
  expect(await page.getByRole('main').getByRole('heading').allTextContents()).toEqual(['附件']);
  await phone.field('文档标题').getByRole('textbox').fill('焊接工艺卡');
  await phone.tap(phone.field('共享人员').getByRole('button'));
  for (const name of ['秦子墨', '王若溪']) await phone.tap(page.getByRole('checkbox', { name }));
  await phone.tap('已选 2 个');
  const rights = page.getByRole('listitem').filter({ hasText: '王若溪' }).last();
  await phone.tap(rights.getByLabel('下载'));
  await phone.tap(page.getByRole('dialog').getByRole('button', { name: '确定' }));
  await phone.tap('确定');
  await phone.field('共享人员').getByText('秦子墨,王若溪').waitFor();
  const paper = { name: '工艺卡.txt', mimeType: 'text/plain', buffer: Buffer.from('电流 120 A') };
  for (const [place, file] of [paper, { ...paper, name: '附图.txt' }].entries()) {
    await phone.field('附件').locator('input').setInputFiles(file);
    await phone.field('附件').getByText(/KB/).nth(place).waitFor();
  }

  const save = page.getByRole('button', { name: '保存' });
  await phone.tap('限期');
  await phone.tap(save);
  await phone.isTold('有效时间不可为空');
  await phone.tap('长期');

  await phone.trouble({ fail: 'status', times: 1, page: 'addDocument' });
  await phone.tap(save);
  await phone.isTold('访问不太顺畅');
  await phone.tap(save);
  await phone.tap('王若溪');
  await phone.tap('确认');
  await phone.isTold('保存成功');
  expect(phone.saved).toMatchObject({ filecategory: '2', title: '焊接工艺卡', share1: '2,5', share2: '2' });

  await phone.sees('共7条');
  await phone.tap(page.getByPlaceholder('搜索内容'));
  await page.getByPlaceholder('搜索', { exact: true }).fill('焊接');
  await page.getByPlaceholder('搜索', { exact: true }).press('Enter');
  await phone.sees('共1条');
  await phone.tap(phone.card('未审批').getByText('焊接工艺卡'));
  await phone.sees('秦子墨 王若溪');
  await phone.tap('工艺卡.txt');
  await phone.display.getByRole('dialog').getByText('电流 120 A').waitFor();
  await phone.goBack();

  await phone.tap(page.getByRole('button', { name: '更多' }));
  await phone.tap('审批');
  await phone.tap(page.getByRole('radio', { name: '通过', exact: true }));
  await phone.tap(page.getByRole('button', { name: '保存' }).last());
  await phone.isTold('审批完成');
  await phone.sees('WD0007');
  await phone.sees('通过');
  await phone.goBack();
  await phone.card('审批通过').getByText('焊接工艺卡').waitFor();
});

flow(
  'a colleague is found by letter, by department and by name, and becomes a contact',
  async ({ phone }) => {
    const { page } = phone;
    await phone.start();
    await phone.tap('办公');
    await phone.tap('通讯录');
    const entry = (name: string) => page.getByRole('listitem').filter({ hasText: name }).first();
    // The letters are there before the staff.
    await page.getByRole('listitem').first().waitFor();
    await phone.tap(page.getByRole('button', { name: 'Z', exact: true }));
    expect(await entry('周子墨').getByRole('link').getAttribute('href')).toBe('tel:19900001003');
    await phone.tap(entry('周子墨').getByText('周子墨'));
    await phone.sees('YG0003');
    await phone.goBack();

    await phone.tap('组织架构');
    await phone.tap(page.getByRole('button', { name: /仓储部/ }));
    await phone.tap(page.getByRole('button', { name: /发货组/ }));
    await entry('主管').waitFor();
    await phone.tap('远岫精工制造有限公司');
    await phone.tap('人员列表');

    await phone.tap(page.getByRole('button', { name: '添加' }));
    await phone.sees('联系人列表');
    await page.getByRole('searchbox').fill('王若溪');
    await page.getByRole('searchbox').press('Enter');
    await phone.trouble({ fail: 'status', times: 1, page: 'AddressBook.ashx' });
    await phone.tap(entry('王若溪').getByRole('button', { name: '添加' }));
    await phone.isTold('访问不太顺畅');
    const answerWith = (body: string) =>
      phone.window.route('**/AddressBook.ashx', (route) => route.fulfill({ body }), { times: 1 });
    await answerWith('添加失败：最多20人');
    await phone.tap(entry('王若溪').getByRole('button', { name: '添加' }));
    await phone.sees('添加失败：最多20人');
    await phone.tap('确定');
    await answerWith('操作成功');
    await phone.tap(entry('王若溪').getByRole('button', { name: '添加' }));
    await entry('王若溪').getByRole('button', { name: '移除' }).waitFor();
    expect(await page.getByText('操作成功').count()).toBe(0);
    await phone.tap(entry('王若溪').getByRole('button', { name: '移除' }));
    // Who goes back at once finds the contact there, too.
    await phone.tapAndLeave(entry('王若溪').getByRole('button', { name: '添加' }));
    await phone.tap(page.locator('.contacts').getByText('王若溪'));
    await phone.sees('个人基本信息');
  },
);
