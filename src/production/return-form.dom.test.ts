import { beforeEach, expect, test, vi } from 'vitest';
import type { DetailCard } from '@/document/detail-rows';
import { editorScript } from '@/editor/editor-script';
import type { EditorPage } from '@/editor/editor-page';
import { detailGroup, openEditor } from '@/editor/fake-editor';
import type { LineChoice } from '@/editor/line-choice';
import { lastRequest, valueOf } from '@/shell/fake-post';
import type { CallbackRecord, Cell, PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { runServerScript } from '@/shell/server-script';
import { materialReturn, returnForm } from './return-form';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
beforeEach(() => void vi.mocked(post).mockReset());

const folder = 'http://erp/sysn/uview/produce/Pages/Material/';
const columnsWith = (display: string): Parameters<typeof detailGroup>[0] => ({
  '-id': { cansave: 1 },
  '-SerialID': { cansave: 1 },
  protitle: {},
  '-unit': { source: { options: [{ n: '套', v: 2 }] } },
  num1: { display: 'editable', cansave: 1, dynattributes: [{ n: 'display', v: display }] },
});
const columns = columnsWith("@SerialID>0?'readonly':'editable'");

const open = (rows: Cell[][] = [], shown = columns) =>
  openEditor(
    { name: 'ReturnMaterial', groups: [detailGroup(shown, rows)] },
    {
      url: `${folder}MobileReturnMaterialAdd.ashx`,
      header: { virpath: '../../../../../' },
      script: () => editorScript(returnForm(materialReturn)),
    },
  );

const answers = (callback: CallbackRecord) =>
  vi.mocked(post).mockResolvedValueOnce({ header: {}, body: { callback } } as PageDocument);
const receive = (name: string, data?: unknown) =>
  app.MessagePoll.__evmsgfunStruct.find(({ msgid }) => msgid === name)!.fun(data as never);

const rowsOf = ({ lvwData }: EditorPage) => lvwData.listview!.rows.map((row) => [...row]);
const quantity = ({ infos: { pNum } }: DetailCard) => [pNum.value, pNum.unitname, pNum.display];
const button = ({ bottomTools }: EditorPage) => (bottomTools.btns[0] as { text?: string }).text;

test('whether a quantity can be changed follows from the serial numbers of its line', () => {
  const rows = [
    [1, 7, '电缆', 2, 1],
    [2, 0, '轴承', 2, 3],
    [3, '', '螺栓', 9, ''],
  ];
  const page = open(rows);
  expect(page.detailList.map(quantity)).toEqual([
    ['1.00', '套', 'readonly'],
    ['3.00', '套', 'editable'],
    ['0.00', undefined, 'editable'],
  ]);
  expect(button(page)).toBe('退料添加(3)');
  const { detailList } = open(rows, columnsWith("'@SerialID'==''?'editable':'readonly'"));
  expect(detailList.map(({ infos }) => infos.pNum.display)).toEqual(['readonly', 'readonly', 'editable']);
});

test('a code brings what is left of the material; the ticked lines are posted, and become lines of the form', async () => {
  const page = open();
  const lines = [{ ID: 8, protitle: '轴承', num1: 5, UnitName: '套' }, { ID: 9, protitle: '轴承', num1: 2 }]; // prettier-ignore
  ui.close = vi.fn();
  answers({ scripttext: `window.AddScanfItem(${JSON.stringify(lines)});ui.close()` });
  window.getResult('2006');
  await vi.waitFor(() => expect(page.sheet).toMatchObject({ isOpen: true, title: '领料剩余数量', count: 0 }));
  expect(ui.close).not.toHaveBeenCalled();
  expect(lastRequest()).toMatchObject({
    url: `${folder}MobileWasteAddScanf.ashx`,
    values: { __currcodetext: '2006', scanType: '0' },
  });

  const { choice } = page.sheet.rows!.given as { choice: LineChoice };
  const [{ quantity: taken }] = choice.lines as [LineChoice['lines'][0]];
  choice.tick(choice.lines[0]!);
  taken.step(-1);
  taken.focus();
  for (const typed of ['7', '']) taken.typed = typed;
  taken.format();
  expect(page.sheet.count).toBe(5);
  taken.step(-1);
  expect(page.sheet).toMatchObject({ count: 4, isAllTicked: false });
  const rows = {
    headers: ['protitle', 'num1', 'unit', 'id'].map((name) => ({ name })),
    rows: [['轴承', 4, 2, 8]],
  };
  answers({ scripttext: `var __js_v_vr1=${JSON.stringify(rows)};;Bill.ListViewAddRows("lines",__js_v_vr1)` });
  window.confirmSelect!();
  expect(page.sheet.isOpen).toBe(false);
  await vi.waitFor(() => expect(page.detailList.map(quantity)).toEqual([['4.00', '套', 'editable']]));
  expect(lastRequest().values).toMatchObject({ scanType: '1', __msgid: 'SaveOkButtoninfo' });
  expect(JSON.parse(valueOf('shItem') as string)).toEqual([{ ...lines[0], num1: '4.00' }]);
  expect(rowsOf(page)).toEqual([[8, null, '轴承', 2, 4]]);
  expect(button(page)).toBe('退料添加(1)');

  runServerScript('Bill.ListViewAddRows("lines",{"headers":null,"rows":null})');
  expect(page.detailList).toHaveLength(1);

  // With nothing ticked, nothing is posted.
  choice.ask(lines);
  window.confirmSelect!();
  expect(post).toHaveBeenCalledTimes(2);
});

test('the list of what is left has the form fetch its lines, and a line keeps what wasn’t cleared', async () => {
  const page = open([[1, '', '轴承', 2, 3]]);
  answers({ newbill: { groups: [detailGroup(columns, [[1, '', '轴承', 2, 3], [2, '', '螺栓', 9, 1]])] } }); // prettier-ignore
  receive('MobileReturnMaterial');
  await vi.waitFor(() => expect(page.detailList).toHaveLength(2));
  expect(lastRequest().values).not.toHaveProperty('__billbackevent');
  receive('MobileReturnMaterialAddMingxiData', { num1: '8', protitle: '', rowIndex: 1 });
  expect(rowsOf(page)[1]).toEqual([2, '', '螺栓', 9, '8']);
  // On the page of the line itself, the text was there and has been cleared.
  receive('MobileReturnMaterialAddMingxiData', { num1: '', protitle: '', rowIndex: 1, texts: {} });
  expect(rowsOf(page)[1]).toEqual([2, '', '', 9, '8']);
});
