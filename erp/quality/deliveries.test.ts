import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Group, ListView } from '../../src/shell/page-document.ts';
import { formValues, TestClient } from '../test-client.ts';

const client = new TestClient();
beforeAll(() => client.start());
afterAll(() => client.stop());

const receiving = 'SYSN/uview/buy/shouhuo/MobileGoods';
const inspecting = 'SYSN/view/store/caigouQC/caigouQCMobile';
const motor = '交流伺服电机';

const rowsOf = async (page: string) =>
  (await client.post<ListView>(page, { command: 'ReportCallBack' })).rows;

/** Opens a form, enters something, and saves it twice, like somebody who doesn't hear of the first time. */
async function save(page: string, enter: (groups: Group[]) => unknown = () => {}): Promise<string> {
  const groups = (await client.post(page)).body.bill!.groups!;
  await enter(groups);
  const ask = { command: 'SysBillSave', values: formValues(groups) };
  const { callback } = (await client.post(page, ask)).body;
  expect((await client.post(page, ask)).body.message, page).toBeDefined();
  return callback!.scripttext!;
}

async function stock(): Promise<number> {
  const page = 'sysa/mobilephone/storeManage/store/list.asp';
  const { body } = await client.post(page, { command: 'refresh', values: { searchKey: motor } });
  return parseFloat(String(body.source!.table!.rows![0]![2]));
}

test('goods reach the stock once: when they have been inspected, part by part, and are stocked in', async () => {
  const before = await stock();
  await save(`${receiving}Add.ashx?GYS=25`, async () => {
    const owed = `${receiving}WaitDetails.ashx?GYS=25`;
    const [, , , , quantity, , id] = (await rowsOf(owed)).find(([title]) => title === motor)!;
    expect(quantity).toBe(11);
    await client.post(owed, { command: 'CheckProMobileCallBack', values: { keyfieldvalue: id } });
  });

  /** Inspects and stocks in what is left of the delivery, or less; gives how much there is in the stock then. */
  async function inspect(waiting: number, inspected: number, failed: number): Promise<number> {
    const [task] = await rowsOf(`${inspecting}TaskList.ashx`);
    const known = await stock();
    const answer = await save(`${inspecting}BatchAdd.ashx?task=${String(task![10])}`, (groups) => {
      const { headers, rows } = groups[1]!.fields[0]!.listview!;
      const place = (name: string) => headers.findIndex(({ dbname }) => dbname === name);
      expect(rows.map((row) => row[place('Recnum')])).toEqual([waiting]);
      rows[0]![place('Recnum')] = inspected;
      rows[0]![place('FailNum')] = failed;
    });
    expect(await stock()).toBe(known);
    await save(/sysn[^"]*/.exec(answer)![0]);
    return stock();
  }
  expect(await inspect(11, 6, 1)).toBe(before + 5);
  expect(await inspect(5, 5, 0)).toBe(before + 10);
});
