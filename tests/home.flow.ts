import { expect } from 'vitest';
import { flow } from './harness/flow.ts';
import type { Phone } from './harness/phone.ts';
import { until } from './harness/until.ts';

const company = '远岫精工制造有限公司';

flow('the home appears within a second of its answer', async ({ phone }) => {
  // A machine that has much else to do gets more than one try.
  await until(async () => {
    await phone.start();
    await phone.sees(company);
    expect((await phone.paintedAt()) - (await phone.answeredAt('home'))).toBeLessThan(1000);
  });
});

flow('an entry of the home opens its page over the home, and back closes it', async ({ phone }) => {
  await phone.start();
  await phone.tap('客户');
  await phone.sees('凌沣轨道交通厂');
  await phone.goBack();
  await phone.sees(company);
});

flow('a page that is missing says so, and can be tried again', async ({ phone }) => {
  await phone.window.route('**/view/list.html', (route) => route.fulfill({ status: 404 }));
  await phone.start();
  await phone.tap('客户');
  await phone.sees('页面访问错误');
  await phone.goBack();
  await phone.sees(company);
});

flow('an address opens any server page, in the language asked for', async ({ phone }) => {
  await phone.start({ open: 'sysn/view/store/warehouse/WarehouseList.ashx', language: 'en' });
  await phone.sees('Warehouse');
  await phone.goBack();
  await phone.sees('Purchase orders');
});

const later = '访问不太顺畅，请稍后再试';

flow.for<[name: string, trouble: (phone: Phone) => unknown, told: string, tip: string]>([
  [
    'refuses a request',
    (phone) => phone.trouble({ fail: 'refuse', times: 1 }),
    '服务器繁忙，请稍后再试',
    later,
  ],
  ['fails', (phone) => phone.trouble({ fail: 'status', times: 1 }), later, later],
  ['takes too long', (phone) => phone.trouble({ delay: 4000, times: 1 }), '连接超时', later],
  [
    'is out of reach',
    (phone) => phone.window.route('**/*.ashx', (route) => route.abort(), { times: 1 }),
    '网络连接失败，请稍候重试',
    '网络不太顺畅,请检查网络连接',
  ],
])('a server that %s: the user is told, and can go on', async ([, trouble, told, tip], { phone }) => {
  if (told === '连接超时') await phone.hurry();
  await trouble(phone);
  await phone.start();
  await phone.isTold(told);
  await phone.page.getByRole('main').getByText(tip).waitFor();

  await phone.goBack();
  await phone.sees(company);
  await trouble(phone);
  await phone.tap('客户');
  await phone.isTold(told);
  await phone.tap('客户');
  await phone.sees('凌沣轨道交通厂');
});

flow('an answer that nobody can read is shown', async ({ phone }) => {
  await phone.trouble({ fail: 'html', times: 1 });
  await phone.start();
  await phone.sees('请求未能处理');
  await phone.tap('确定');
  await phone.sees(later);

  await phone.goBack();
  await phone.sees(company);
  await phone.trouble({ fail: 'html', times: 1 });
  await phone.tap('客户');
  await phone.sees('请求未能处理');
  await phone.tap('确定');
  await phone.tap('客户');
  await phone.sees('凌沣轨道交通厂');
});

flow('an ended log-in leads to a new one', async ({ phone }) => {
  const logInAgain = async () => {
    await phone.display.getByText('登录已失效，请重新登录').waitFor();
    await phone.display.getByText('重新登录', { exact: true }).click();
    await phone.sees(company);
  };
  await phone.trouble({ fail: 'logout', times: 1 });
  await phone.start();
  await logInAgain();
  await phone.trouble({ fail: 'logout', times: 1 });
  await phone.tap('客户');
  await logInAgain();
});

flow("a business card fills the new customer's form", async ({ phone }) => {
  await phone.start();
  await phone.tap('名片扫描');
  await phone.tap('单位名片');
  await phone.display.getByRole('dialog', { name: '拍摄名片' }).getByText('周文斌').click();
  await phone.sees('客户添加');
  const name = phone.page.getByLabel('客户名称');
  await until(async () => expect(await name.inputValue()).toBe('苏州恒达精密机械有限公司'));
});
