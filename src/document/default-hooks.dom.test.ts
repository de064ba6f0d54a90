import { beforeEach, expect, it, vi } from 'vitest';
import type { WebView } from '@/bridge/runtime';
import { openFakePage } from '@/shell/fake-page';
import type { PageDocument } from '@/shell/page-document';
import { runServerScript } from '@/shell/server-script';
import { verifyTexts } from './default-hooks';
import type { DetailCard } from './detail-rows';
import { installDocumentHelpers } from './document';
import { fakeCard } from './fake-card';

const send = vi.fn();

beforeEach(() => {
  send.mockReset();
  openFakePage();
  installDocumentHelpers();
  app.sendMessage = send;
});

const card = () =>
  fakeCard({ ck: '', ph: '' }, { infos: { pName: {}, pInfos: [], pNum: { dbname: 'num1' } } });
const hints = ({ details, infos }: DetailCard) => [...details, infos.pNum].map(({ hint = '' }) => hint);

it('puts verification texts under the cells of the named rows', () => {
  const cards = [card(), card()];
  window.newApp = { detailList: cards };
  runServerScript('window.ListView.SVR_ShowCellsVerifyInfo("list", "0,1", "ck", "请选择|@@|库存不足")');
  runServerScript('ListView.SVR_ShowCellsVerifyInfoAndScroll("list", "1", "num1", "过多")');
  runServerScript('ListView.SVR_ShowCellsVerifyInfo("list", "3", "ck", "x")');
  expect(cards.map(hints)).toEqual([
    ['请选择', '', ''],
    ['库存不足', '', '过多'],
  ]);
  const counted = [verifyTexts('last'), window.ListView].map(({ SVR_ShowCellsVerifyInfo: show }) => {
    show('list', '0,1,0', 'ph', 'first|@@|other|@@|last');
    return cards.map((each) => hints(each)[1]);
  });
  expect(counted).toEqual([
    ['last', 'other'],
    ['first', 'other'],
  ]);
  runServerScript('ListView.SVR_ShowCellsVerifyInfo("list", "0,1", "ph", "")');
  cards[0]!.details[0]!.eventMsgName = 'ck_0_1';
  runServerScript('ListView.SVR_ShowCellsVerifyInfo("list", "0", "ck", "")');
  expect(hints(cards[0]!)).toEqual(['', '', '']);
  expect(send.mock.calls).toEqual([['ck_0_1', '']]);
});

it.each([
  ['"库存不足"', [['库存不足']]],
  ['"库存不足|@@||@@|请选择"', [['库存不足；请选择']]],
  ['""', []],
  ['null', []],
])('says as one notice what the server has against the form: %s', (text, told) => {
  ui.toast = vi.fn();
  expect(runServerScript(`SVR_ShowCellsVerifyInfo("list", "0", "num1", ${text})`)).toBe(true);
  expect(vi.mocked(ui.toast).mock.calls).toEqual(told);
});

it('shows verification texts as toasts on pages without the document helpers', () => {
  openFakePage();
  ui.toast = vi.fn();
  runServerScript('ListView.SVR_ShowCellsVerifyInfo("list", "0,1", "ck", "请选择|@@|库存不足")');
  runServerScript('ListView.SVR_ShowCellsVerifyInfo("list", "0", "ck", "")');
  expect(vi.mocked(ui.toast).mock.calls).toEqual([['请选择；库存不足']]);
});

const script = (rows: string) =>
  `ScanfResultAddList("ok", "list", {headers:[{name:"id"}],rows:${rows}}, "id", "num1", true)`;

it('hands stocktaking rows to the page that takes them', () => {
  runServerScript(script('[]'));
  runServerScript(script('[["1"]]'));
  window.newApp = { bill: { ui: { title: '盘点计划添加' } } };
  runServerScript(script('[["1"]]'));
  const rows = { headers: [{ name: 'id' }], rows: [['1']] };
  const result = ['ok', 'list', rows, 'id', 'num1', true];
  expect(send.mock.calls).toEqual([
    ['pdplanNotAllow', true],
    ['pandianlistViewAddRows', result],
    ['pandianPlanlistViewAddRows', result],
  ]);
});

it('sends a scanned code on and ends the scan', () => {
  const view = window.host!.webview.currentWebview()!;
  const close = vi.spyOn(view, 'close');
  const evalJS = vi.fn();
  vi.spyOn(view, 'opener').mockReturnValue({ evalJS } as unknown as WebView);
  window.getResult('');
  expect(send).not.toHaveBeenCalled();
  window.getResult('690123');
  expect(send).toHaveBeenCalledWith('kuinApply', '690123');
  expect(evalJS).toHaveBeenCalledWith('closeBarcode()');
  expect(close).toHaveBeenCalledOnce();
});

it('sends nothing where the page that started the scan takes the code itself', () => {
  openFakePage({ qvml: { codeCb: 'own' } as PageDocument });
  app.sendMessage = send;
  const close = vi.spyOn(window.host!.webview.currentWebview()!, 'close');
  window.getResult('690123');
  expect([send.mock.calls.length, close.mock.calls.length]).toEqual([0, 1]);
});
