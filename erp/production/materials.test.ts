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

type Bring = (values: Record<string, unknown>) => Promise<unknown>;

/** What a form posts once a step has brought lines into it, and these lines. */
async function withLines(page: string, bring: Bring) {
  const groups = (await client.post(page)).body.bill!.groups!;
  await bring(formValues(groups));
  const { body } = await client.post(page, { ...fetchLines, values: formValues(groups) });
  const [lines] = body.callback!.newbill!.groups!;
  const { listview } = lines!.fields.find(({ uitype }) => uitype === 'listview')!;
  return { values: formValues([groups[0]!, lines!]), list: listview! };
}

/** Saves it with someone who approves them. */
async function fill(page: string, bring: Bring): Promise<void> {
  const values = { ...(await withLines(page, bring)).values, reviewers: 1 };
  expect((await client.post(page, { command: 'SysBillSave', values })).body.callback?.scripttext).toContain(
    '成功',
  );
}

const scanOn = (page: string) => (values: Record<string, unknown>) =>
  client.post(page, {
    command: 'sys.global.pagescanfcallback',
    values: { ...values, __currcodetext: bearing.code },
  });

const requisition = 'sysn/view/produceV2/Material/MobileOrders';
const plan = 'sysn/view/produceV2/ManuPlansPre/MobileManuPlanPre';

test('what workshops take leaves the stock, and what they give back is there again', async () => {
  const before = await stock();
  await fill(`${requisition}Add.ashx`, scanOn(`${requisition}BillScan.ashx`));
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

test.each([
  ['a product to be made', requisition, 0, { num0: '7' }],
  ['its material', requisition, 1, { num1: '7' }],
  ['what is planned', plan, 0, { num1: '7', date2: '2027-01-31' }],
])('%s opens on a page of its own as its card says', async (_what, form, place, typed) => {
  const { values, list } = await withLines(`${form}Add.ashx`, scanOn(`${form}BillScan.ashx`));
  const id = list.rows[place]![list.headers.findIndex(({ dbname }) => dbname === 'id')];
  const { body } = await client.post(`${form}Add.ashx`, {
    command: 'SysBillMobileShowMoreEditPage',
    values: { formsign: values.formsign, __selectlistid: id, ...typed },
  });
  const shown = formValues(body.bill!.groups!);
  expect(Object.keys(typed).map((name) => String(shown[name]))).toEqual(Object.values(typed));
});

test('the client finds the lines of a form by a word in their title, in English too', () => {
  const titles = Object.entries({ ...bills, ...returns, ...plans, ...requisitions }).filter(([chinese]) =>
    /^[^请该]*明细(编辑)?$/.test(chinese),
  );
  expect(titles.length).toBeGreaterThan(0);
  for (const [, title] of titles) expect(title).toContain('lines');
});
