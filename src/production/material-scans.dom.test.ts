import { beforeEach, expect, test, vi } from 'vitest';
import { installDocumentHelpers } from '@/document/document';
import { detailGroup } from '@/editor/fake-editor';
import type { LineChoice } from '@/editor/line-choice';
import { newRowSheet } from '@/editor/row-sheet';
import type { ScanOverlay } from '@/editor/scan-overlay';
import { scanInto, type ScanList } from '@/editor/scan-list';
import { scanScript } from '@/editor/editor-script';
import { openFakePage } from '@/shell/fake-page';
import { lastRequest } from '@/shell/fake-post';
import type { DocumentHeader, PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { runServerScript } from '@/shell/server-script';
import { leftOverScan, MaterialScan } from './material-scans';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

let sent: unknown[][];
let shown: ScanList;
const draw = (_view: unknown, { list }: { list: ScanList }) => void (shown = list);

function open(header: DocumentHeader = { numberbit: 2 }): void {
  const bill = { groups: [detailGroup({ id: { cansave: 1 }, num1: { cansave: 1 } }, [])] };
  const body = { model: 'bill', action: 'init', bill };
  openFakePage({ qvml: { header, body, url: 'http://erp/scan.ashx', cbName: 'refresh' } });
  installDocumentHelpers();
  sent = [];
  app.sendMessage = (...message) => void sent.push(message);
  window.scanOverlay = { hasFoot: true, sheet: newRowSheet(), draw } as unknown as ScanOverlay;
}

beforeEach(() => void vi.mocked(post).mockReset());

const rows = () => String(Bill.NetVerGetBillCBParams().get('lines')).split('\u0002\u0004').slice(1);

test('too much of a material can be taken back over the camera; a plan shows each line at once', () => {
  for (const [numberbit, isPlan, expected] of [
    [2, false, '-1.00'],
    [undefined, true, '-1'],
  ] as const) {
    open({ numberbit });
    scanScript(scanInto(new MaterialScan(isPlan)));
    runServerScript(
      'window.AddScanfItem({"num1":1,"money1":0,"listcount":1},{"id":8,"title":"轴承","num1":1})',
    );
    shown.quantity!.step(-1);
    shown.quantity!.step(-1);
    expect(shown.quantity!.taken).toBe(expected);
    expect(shown.amount).toBeUndefined();
    expect(rows()).toEqual([`8\u0001\u0003${expected}`]);
    expect(sent).toEqual(isPlan ? [['refresh']] : []);
  }
});

test('what is left of a material is chosen over the camera, and its lines go to the form below', async () => {
  open();
  scanScript(leftOverScan());
  const line = { ID: 8, protitle: '轴承', num1: 5 };
  runServerScript(`window.AddScanfItem(${JSON.stringify([line])})`);
  const { sheet, hasFoot } = window.scanOverlay!;
  expect([sheet.isOpen, sheet.title, hasFoot]).toEqual([true, '领料剩余数量', false]);
  const { choice } = sheet.rows!.given as { choice: LineChoice };
  choice.tickAll(true);
  choice.lines[0]!.quantity.accept('3.00');
  const rowSet = { headers: [{ name: 'id' }], rows: [[8]] };
  const scripttext = `var __js_v_vr1=${JSON.stringify(rowSet)};;Bill.ListViewAddRows("lines",__js_v_vr1)`;
  vi.mocked(post).mockResolvedValueOnce({ header: {}, body: { callback: { scripttext } } } as PageDocument);
  window.confirmSelect!();
  await vi.waitFor(() => expect(sent).toEqual([['listViewAddRows', rowSet]]));
  const { values } = lastRequest();
  expect(JSON.stringify(values)).toContain('\\"num1\\":\\"3.00\\"');
  expect(values).not.toHaveProperty('scanType');
  runServerScript('window.AddScanfItem([])');
  expect(sheet.isOpen).toBe(false);
});
