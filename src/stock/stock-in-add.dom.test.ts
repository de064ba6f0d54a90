import { beforeEach, expect, test, vi } from 'vitest';
import type { EditorPage } from '@/editor/editor-page';
import { detailGroup, openEditor } from '@/editor/fake-editor';
import type { ColumnHeader } from '@/shell/page-document';
import { privateScript } from '@/shell/private-script';
import { runServerScript } from '@/shell/server-script';
import { stockInAdd } from './stock-in-add';

const save = { cansave: 1 } as const;
const columns: Record<string, ColumnHeader> = {
  title: save,
  order1: save,
  type1: { ...save, title: '规格' },
  num1: { ...save, display: 'editable' },
  money1: { ...save, display: 'editable' },
  kind: { ...save, display: 'readonly', uitype: 'selectbox', source: { options: [{ n: '自制', v: 2 }] } },
};
const names = ['title', 'x', 'order1', 'type1', 'y', 'unit', 'num1', 'money1', 'kind'];

let page: EditorPage;

beforeEach(() => {
  vi.unstubAllGlobals();
  page = openEditor(
    { caption: '扫码入库', groups: [detailGroup(columns, [])] },
    { script: () => privateScript(stockInAdd()) },
  );
});

type Product = [title: string, number: string, quantity: string, amount: number];

/** Products as a scan brings them: title, number, quantity and amount. */
function bring(...products: Product[]): void {
  runServerScript(
    `var __js_v_vr1=${JSON.stringify(rowSet(products))};;Bill.ListViewAddRows("lines",__js_v_vr1)`,
  );
}

/** The same from the page over the camera. */
function handOver(...products: Product[]): void {
  app.sendMessage('listViewAddRows', rowSet(products));
  app.MessagePoll.TryRecSystemMessage();
}

function rowSet(products: Product[]) {
  const rows = products.map(([title, number, quantity, amount]) => [title, '', number, 'M8', '', '个', quantity, amount, 2]); // prettier-ignore
  return { headers: names.map((name) => ({ name })), rows };
}

const cards = () =>
  page.detailList.map(({ infos: { pName, pNum }, details }) =>
    [pName.value, pNum.value, details[0]?.value].join(' '),
  );
const rows = () => page.lvwData.listview!.rows.map((cells) => [cells[0], cells[3], cells[4]].join(' '));

test('each row counts up the product that it names, or becomes a line', () => {
  bring(['螺栓', 'A1', '2', 10]);
  const [{ infos }] = page.detailList as [(typeof page.detailList)[0]];
  expect(infos.pNum).toMatchObject({ unitname: '个' });
  expect(infos.pInfos.map(({ title, text }) => `${title} ${text}`)).toEqual([
    '编号 A1',
    '规格 M8',
    'undefined 自制',
  ]);
  bring(['螺母', 'B1', '1', 1], ['螺栓', 'A1', '3', 15], ['螺母', 'B1', '1', 1]);
  expect(cards()).toEqual(['螺栓 5.00 25.00', '螺母 1 1', '螺母 1 1']);
  expect(rows()).toEqual(cards());
  // Another product may have the same name.
  handOver(['螺栓', 'A2', '1', 2]);
  expect(cards()).toHaveLength(4);
  bring();
  expect(cards()).toHaveLength(4);
});

test('what is entered on a card goes into its row', () => {
  bring(['螺栓', 'A1', '2', 10]);
  const quantity = page.detailList[0]!.infos.pNum;
  quantity.value = '8';
  page.sumvUpdate(quantity, 0);
  expect(rows()).toEqual(['螺栓 8 10']);
});

test('the bar has a button that scans, also for a bill without buttons', () => {
  window.addSacnTools!();
  expect(page.topbar.tools).toMatchObject([{ cmdkey: 'bill.doscan' }]);
});
