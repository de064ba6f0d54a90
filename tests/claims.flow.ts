/*
 * Follows an expense claim from its first page through invoices, a line added by hand and the
 * sharing of cost until it is submitted, and then tries what happens when answers about an invoice
 * come late. The first flow is one long chain in which later totals depend on the amounts entered
 * earlier. The second holds answers back, enters values meanwhile and lets the answers go, to see
 * which values win.
 */
import { expect } from 'vitest';
import { flow } from './harness/flow.ts';

const folder = 'sysn/uview/finace/Pages/MobilePhone/Expenses/Reimbursement/';

flow('invoices are claimed one after the other, and their cost is shared', async ({ phone }) => {
  const { page } = phone;
  // `exact` keeps 保存 apart from 保存，下一张. Several open pages can have a button of the same name, and
  // the last in the document is taken.
  const button = (name: string) => page.getByRole('button', { name, exact: true }).last();
  // The number of pages stays at four from one invoice to the next, so moving between invoices
  // must not pile up pages.
  const invoice = async (number: string) => {
    await phone.sees(number);
    await phone.hasPages(4);
  };

  await phone.start({ open: `${folder}BaseInfoAdd.ashx` });
  await page.getByLabel('报销主题').fill('华东出差');
  await phone.tap(button('下一步'));
  await phone.sees('华东出差');
  await phone.tap('选择发票');
  await phone.tap('全选');
  await phone.tap(page.getByLabel('远山会务服务有限公司'));
  await phone.tap('确认');

  // More than the invoice says: the user is asked, and stays to mend it.
  await invoice('26310117');
  await page.getByLabel('报销金额').fill('600');
  await phone.tap(button('保存，下一张'));
  await phone.sees('报销金额超过发票金额，是否继续？');
  await phone.tap('取消');
  await page.getByLabel('报销金额').fill('553.5');
  await phone.tap(button('保存，下一张'));

  await invoice('26310234');
  await phone.tap('上一张');
  await invoice('26310117');
  await phone.tap(button('保存，下一张'));
  await invoice('26310234');
  // More than the 876.00 of this invoice. This time the question is answered with 确定, and the
  // amount stands.
  await page.getByLabel('报销金额').fill('900');
  await phone.tap(button('保存，下一张'));
  await phone.tap('确定');

  // This one isn't claimed.
  await invoice('26310351');
  await phone.tap(button('删除'));
  await phone.tap('确定');
  await invoice('26310468');
  await phone.tap(button('保存'));
  await phone.isTold('保存成功');
  // 553.50 and 900.00 were entered above, which leaves 1630.40 for the rest. With 876.00 instead
  // of the confirmed 900.00 it would be 3059.90.
  await phone.sees('￥ 3083.90');

  // Who goes back from a line is asked, also with the phone's own key.
  await phone.tap('手动添加');
  await page.getByLabel('报销金额').fill('20');
  await phone.goBack();
  await phone.tap('取消');
  await phone.tap(page.getByLabel('返回'));
  await phone.tap('确定');

  await phone.tap(page.getByLabel('更多'));
  await phone.tap('费用分摊');
  await phone.sees('办公费(合计:1,029.90)');
  // Share and amount follow each other in both directions: 10 % of 1,029.90 is 102.99, and 926.91
  // of it is 90.00 %. `inputValue` reads once without waiting for a value, so the other input must
  // be up to date right after `fill`.
  await page.getByLabel('分摊比例').nth(5).fill('10');
  expect(await page.getByLabel('分摊金额').nth(5).inputValue()).toBe('102.99');
  await page.getByLabel('分摊金额').nth(4).fill('926.91');
  expect(await page.getByLabel('分摊比例').nth(4).inputValue()).toBe('90.00');
  await phone.tap(button('保存'));
  await phone.isTold('保存成功');

  // With the claim, the form on which it began is done.
  await phone.tap(page.getByLabel('更多'));
  await phone.tap('提交');
  await phone.isTold('提交成功');
  await phone.sees('财务');
});

flow(
  'what is entered while an invoice is looked up stands, until another one is chosen',
  async ({ phone }) => {
    const { page } = phone;
    await phone.start({ open: `${folder}ListAdd.ashx` });
    await phone.sees('费用信息');
    // The answer is held before the card is tapped, so that `enter` runs while the lookup is still
    // open. `before` is what the field shows until then.
    const choose = async (number: string, before: string, enter?: () => Promise<void>) => {
      await phone.tap(phone.field('发票号码').getByText(before).first());
      await phone.sees(number);
      const goOn = await phone.hold('ListAdd');
      await phone.tap(phone.card(number));
      await phone.sees('费用信息');
      await enter?.();
      goOn(0);
    };
    const body = `<ajaxscript>var breakcallbacksign='s1';var result=(window.confirm("该发票已报销过，继续吗？")?1:0);</ajaxscript>`;
    const enterMeanwhile = async () => {
      // Answers one request with the question and is then used up, so it is set anew for the
      // second attempt.
      await phone.window.route('**/ListAdd.ashx**', (route) => route.fulfill({ body }), { times: 1 });
      await choose('26310117', '请选择', async () => {
        await page.getByLabel('报销金额').fill('88.8');
        await page.getByLabel('备注').fill('只报一半');
      });
      await phone.sees('该发票已报销过，继续吗？');
    };
    await enterMeanwhile();
    await phone.tap('取消');
    // Starts from 请选择 again, which also shows that 取消 has left the field without an invoice.
    await enterMeanwhile();
    // Held before the question is confirmed, so that the category is chosen and 继续添加 tapped before
    // the invoice's values arrive.
    const goOn = await phone.hold('InvoiceChange');
    await phone.tap('确定');
    await phone.tap(phone.field('费用分类'));
    await phone.tap('办公费');
    // The date has come with the invoice, and nobody has seen it yet.
    await phone.tap('继续添加');
    goOn();
    await phone.isTold('费用日期 已变更，请核对后重试');
    // The amount and the note entered meanwhile outlast the late answer; 88.8 is merely shown with
    // two decimals.
    await phone.holds('报销金额', '88.80');
    await phone.holds('备注', '只报一半');
    await phone.field('费用分类').getByText('办公费').waitFor();

    // Nothing is entered during this lookup, so the new invoice replaces the note and the amount
    // kept before.
    await choose('26310234', '26310117');
    await phone.holds('备注', '湖滨商务酒店');
    await phone.holds('报销金额', '876.00');
  },
);
