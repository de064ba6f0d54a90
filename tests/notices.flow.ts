import { expect } from 'vitest';
import type { ListPage } from '../src/list/list-page.ts';
import { flow } from './harness/flow.ts';
import { loseAnswer } from './harness/phone.ts';

const add = 'sysa/mobilephone/officeManage/notice/add.asp';

flow('a notice is written for some colleagues', async ({ phone }) => {
  const { page } = phone;
  await phone.start({ open: add });
  await phone.tap(page.getByText('请选择'));
  await phone.tap('制度');
  await page.getByLabel('公告主题').fill('叉车使用规定');
  await page.locator('.ql-editor').fill('持证上岗');
  await phone.tap(page.getByRole('radio', { name: '部分' }));
  const colleague = page.getByRole('checkbox', { name: '孙海川' });
  const department = async () => {
    for (const name of ['采购部', '物料采购组']) await phone.tap(name);
  };
  await department();
  await phone.tap(colleague);
  await phone.tap('确定');
  await phone.sees('部分可见');
  await phone.tap(page.getByRole('radio', { name: '部分' }));
  await department();
  expect(await colleague.isChecked()).toBe(true);
  await phone.tap('确定');
  await phone.tap(page.getByRole('button', { name: '发布' }).last());
  await phone.isTold('保存成功');
  const { title, intro, share, member } = phone.posted.findLast(({ values }) => 'intro' in values)!.values;
  expect([title, intro, member]).toEqual(['叉车使用规定', '持证上岗', 1]);
  expect(share).toMatch(/^0\|\|\d+$/);
});

const board = 'sysa/mobilephone/officeManage/notice/list.asp';

flow(
  'sorted and searched, the board has each notice once, also after an answer got lost',
  async ({ phone }) => {
    const { page } = phone;
    const search = async (keyword: string) => {
      await phone.tap(page.getByPlaceholder('搜索内容'));
      await page.getByPlaceholder('搜索', { exact: true }).fill(keyword);
      await page.getByPlaceholder('搜索', { exact: true }).press('Enter');
    };
    await phone.start({ open: board });
    await phone.tap(page.getByRole('button', { name: '时间' }));
    // All notices have one, so only the answer tells that it was looked for.
    const found = phone.window.waitForResponse((answer) =>
      /searchKey/.test(answer.request().postData() ?? ''),
    );
    await search('。');
    await found;
    await phone.window.route('**/notice/list**', loseAnswer, { times: 1 });
    await search('货架');
    await phone.isTold('网络连接失败');
    await phone.scrollTo('没有更多数据了~');
    const ords = await page
      .locator('body')
      .evaluate(() => (window.newApp as ListPage).list.map(({ sourceData: { row } }) => row[0]));
    expect([ords.length, new Set(ords).size]).toEqual([26, 26]);
  },
);

flow(
  'the notice board is searched, an unread notice read, and one is corrected and deleted',
  async ({ phone }) => {
    const { page } = phone;
    await phone.start({ open: board });
    await phone.sees('共26条');
    await phone.tap(page.getByPlaceholder('搜索内容'));
    await page.getByPlaceholder('搜索', { exact: true }).fill('货架');
    await page.getByPlaceholder('搜索', { exact: true }).press('Enter');
    await phone.sees('共5条');
    await phone.tap(page.getByLabel('清空'));
    await phone.sees('共26条');

    await phone.tap('未读公告');
    await phone.tap('装配车间获评年度优秀班组');
    await phone.sees('公告详情');
    await phone.tap(page.getByRole('button', { name: '公告查看' }));
    await phone.tap('已读');
    await phone.sees('王若溪');
    await phone.tap('关闭');
    await phone.goBack();
    await phone.hasPages(2);

    // A notice of one's own has buttons behind it.
    await phone.swipe(page.getByRole('heading', { name: '月底盘点安排', exact: true }));
    await phone.tap(page.getByRole('button', { name: '编辑' }));
    await page.getByLabel('公告主题').fill('年中盘点安排');
    await phone.tap(page.getByRole('button', { name: '发布' }).last());
    await phone.isTold('保存成功');
    await phone.tap('年中盘点安排');
    await phone.tap(page.getByRole('button', { name: '更多' }));
    await phone.tap('删除');
    await phone.tap('确定');
    await phone.sees('共25条');
    await phone.tap('全部公告');
    await phone.swipe(page.getByRole('heading', { name: '新到货架的承重标准', exact: true }));
    await phone.tap(page.getByRole('button', { name: '删除' }).first());
    await phone.tap('确定');
    await phone.isTold('删除成功');
    await phone.sees('共24条');
  },
);
