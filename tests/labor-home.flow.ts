import { flow } from './harness/flow.ts';
import type { Phone } from './harness/phone.ts';

const home = 'sysn/view/sales/pages/engineeringprojects/construction/ConstructionMobileTaskList.ashx?home=1';

const label = ({ page }: Phone, text: string) => page.getByRole('radio', { name: text });

flow('a site worker finds a task, finishes it, and sees it counted', async ({ phone }) => {
  const { page } = phone;
  await phone.start({ open: home });
  await phone.sees('配电箱安装');
  await phone.tap(label(phone, '未开始 3'));
  await phone.sees('接地网焊接');

  await phone.tap(label(phone, '全部 7'));
  await phone.tap(page.getByPlaceholder('搜索内容'));
  await page.getByPlaceholder('搜索', { exact: true }).fill('桥架');
  await page.getByPlaceholder('搜索', { exact: true }).press('Enter');
  await phone.sees('共1条');
  await phone.tap('电缆桥架安装');
  await phone.sees('施工任务详情');
  await phone.goBack();

  await phone.tap(phone.card('电缆桥架安装').getByText('完成', { exact: true }));
  await phone.tap('确定');
  await phone.isTold('完成成功');
  await phone.tap(page.getByLabel('清空'));
  await phone.sees('共7条');
  await phone.tap(label(phone, '进行中'));
  await phone.sees('共2条');
  await label(phone, '进行中 2').waitFor();

  await phone.tap('我的');
  await phone.sees('199****1001');
  await phone.tap(page.getByRole('button', { name: '2 已完成' }));
  await phone.sees('空压机基础浇筑');
  await phone.sees('电缆桥架安装');
});

flow('reports under the second tab are read, and reviewed together', async ({ phone }) => {
  const { page } = phone;
  await phone.start({ open: home });
  await phone.tap('施工汇报');
  await phone.tap('镀锌钢管敷设');
  await phone.sees('施工记录详情');
  await phone.goBack();
  await phone.sees('空压机基础浇筑');

  // Private scripts of companies offer the boxes.
  await page.locator('body').evaluate(() => Object.assign(window.newApp!, { showListCheck: true }));
  await phone.tap('全选');
  await phone.sees('合计:3条');
  await phone.tap(page.getByRole('contentinfo').getByText('审核'));
  await phone.isTold('审核成功');
  await phone.card('镀锌钢管敷设').getByText('审批通过').waitFor();
  await phone.card('电缆桥架安装').getByText('审批通过').waitFor();
});
