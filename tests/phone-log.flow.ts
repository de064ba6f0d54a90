import { flow } from './harness/flow.ts';
import type { Phone } from './harness/phone.ts';

const record = 'sysn/view/sales/customer/CustomerTalks.ashx?ord=3';

/** Opens an import as the sheet of a customer's phone number does. */
async function open(phone: Phone, page: 'calllog' | 'smslog'): Promise<void> {
  await phone.sees('往来记录');
  await phone.page.locator('body').evaluate((_, page) => {
    const extras = { PhoneNumber: '13900002001', Remark: 'callbox=t,ord=3' };
    window.host!.webview.create(`${page}.html`, page, { height: '100%' }, extras);
  }, page);
}

const button = (phone: Phone, name: RegExp) => phone.page.getByRole('button', { name });

flow("calls and messages of the phone come into a customer's record", async ({ phone }) => {
  await phone.start({ open: record });
  await open(phone, 'calllog');
  await phone.sees('126秒');
  await phone.tap(button(phone, /全.+选/));
  await phone.trouble({ fail: 'refuse', times: 1 });
  await phone.tap(button(phone, /导.+入/));
  await phone.isTold('服务器繁忙，请稍后再试');
  await phone.tap(phone.page.getByText('48秒'));
  await phone.tap(button(phone, /导.+入/));
  await phone.isTold('导入成功');

  await open(phone, 'calllog');
  await phone.sees('48秒');
  await phone.page.getByText('126秒').waitFor({ state: 'hidden' });
  await phone.goBack();

  await open(phone, 'smslog');
  await phone.tap('合同已收到，周五前付款。');
  await phone.tap(button(phone, /导.+入/));
  await phone.isTold('导入成功');

  await phone.start({ open: record });
  await phone.card('合同已收到').getByText('收到短信').waitFor();
  await phone.card('通话126秒').getByText('来电').waitFor();
  await phone.card('未接通').waitFor();
});
