import { afterAll, beforeAll, expect, test } from 'vitest';
import type { ListView } from '../../src/shell/page-document.ts';
import { formValues, TestClient } from '../test-client.ts';
import { english as bills } from './material-bills.ts';
import { english as returns } from './material-returns.ts';
import { english as plans } from './pre-plans.ts';
import { english as requisitions } from './requisitions.ts';

const client = new TestClient();
beforeAll(() => client.start());
afterAll(() => client.stop());

const bearing = { id: 7, code: '2006800000071' };

async function stock(): Promise<number> {
  const page = `sysn/view/sales/ladderPrice/MobileProduct.ashx?inventoryUnits=${bearing.id}:1`;
  const { body } = await client.post(page);
  return (JSON.parse((body as { json: string }).json) as { unitQuantity: number }[])[0]!.unitQuantity;
}

const fetchLines = { command: 'SYSBillFieldCallBack', event: 'OnScanfChildrenRefresh' };

/** Saves a form with the lines that a step has brought into it, and with someone who approves them. */
async function fill(
  page: string,
  bring: (values: Record<string, unknown>) => Promise<unknown>,
): Promise<void> {
  const groups = (await client.post(page)).body.bill!.groups!;
  await bring(formValues(groups));
  const { body } = await client.post(page, { ...fetchLines, values: formValues(groups) });
  const [lines] = body.callback!.newbill!.groups!;
  const values = { ...formValues([groups[0]!, lines!]), reviewers: 1 };
  expect((await client.post(page, { command: 'SysBillSave', values })).body.callback?.scripttext).toContain(
    '成功',
  );
}

test('what workshops take leaves the stock, and what they give back is there again', async () => {
  const before = await stock();
  await fill('sysn/view/produceV2/Material/MobileOrdersAdd.ashx', (values) =>
    client.post('sysn/view/produceV2/Material/MobileOrdersBillScan.ashx', {
      command: 'sys.global.pagescanfcallback',
      values: { ...values, __currcodetext: bearing.code },
    }),
  );
  expect(await stock()).toBe(before - 1);

  const folder = 'sysn/uview/produce/Pages/Material/';
  const surplus = `${folder}MobileSurplusNumber.ashx`;
  await fill(`${folder}MobileReturnMaterialAdd.ashx`, async (values) => {
    await client.post(surplus, { values });
    const { rows } = await client.post<ListView>(surplus, { command: 'ReportCallBack' });
    const [{ url }] = JSON.parse(String(rows.at(-1)!.at(-1))) as [{ url: string }];
    await client.post(folder + url);
  });
  expect(await stock()).toBe(before);
});

test('the client finds the lines of a form by a word in their title, in English too', () => {
  const titles = Object.entries({ ...bills, ...returns, ...plans, ...requisitions }).filter(([chinese]) =>
    /^[^请该]*明细(编辑)?$/.test(chinese),
  );
  expect(titles.length).toBeGreaterThan(0);
  for (const [, title] of titles) expect(title).toContain('lines');
});
