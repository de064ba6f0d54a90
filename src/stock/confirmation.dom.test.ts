import { mount } from '@vue/test-utils';
import { beforeEach, expect, test, vi } from 'vitest';
import { detailGroup, openEditor } from '@/editor/fake-editor';
import GroupSection from '@/editor/GroupSection.vue';
import { fieldComponents } from '@/fields/components';
import { frameComponents } from '@/frame/components';
import { allRequests, lastRequest, valueOf } from '@/shell/fake-post';
import type { Cell, ColumnHeader, Group, PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { StockConfirmation } from './confirmation';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

beforeEach(() => {
  vi.unstubAllGlobals();
  vi.mocked(post).mockReset();
});

const tool = { dbname: 'bill.dosave', cmdkey: 'bill.dosave', url: 'KuoutExec.ashx?ord=7' };
const notice = () => document.querySelector('.toast-box')?.textContent;

function open(columns: Record<string, ColumnHeader>, rows: Cell[][], title = '出库确认', more: Group[] = []) {
  const group = detailGroup({ '-tick': { cansave: 1 }, title: {}, ...columns }, rows, {
    dbname: 'kuoutlist',
  });
  const page = new StockConfirmation();
  return openEditor(
    { caption: title, groups: [...more, group], tools: [tool] },
    { page },
  ) as StockConfirmation;
}

test('a column stands on its card where it can be used', () => {
  const columns: Record<string, ColumnHeader> = {
    num1: { display: 'editable' },
    model: { display: 'readonly', visible: false },
    weight: { display: 'readonly', uitype: 'numberbox', numbit: 2 },
    ph: { display: 'readonly' },
    note: { display: 'editable', dynattributes: [{ n: 'display', v: "@gone==1?'none':'disedit'" }] },
    locked: { display: 'disedit' },
    AssistNum: { display: 'editable' },
    '-assistunitname': {},
    size: { display: 'editable', dynattributes: [{ n: 'display', v: "@num1==1?'block':'none'" }] },
  };
  const rows = [
    ['', 'a', 1, 'M8', '1.5', 'P1', '', '', 2, '箱'],
    ['', 'b', 1, 'M8', '1.5', 'P2', '', '', 2, ''],
  ];
  const page = open(columns, rows);
  expect(page.detailList.map(({ details }) => details.map(({ dbname }) => dbname))).toEqual([
    ['ph', 'note', 'AssistNum', 'size'],
    ['ph', 'note', 'size'],
  ]);
  const { pInfos } = page.detailList[0]!.infos;
  expect(pInfos.map(({ value, visible }) => [value, visible])).toEqual([['M8', true], ['1.5', true]]); // prettier-ignore
});

test('what the server has ticked starts as chosen, and is what is confirmed', async () => {
  const page = open({ num1: { cansave: 1, display: 'editable' } }, [
    ['1', 'a', 0.5],
    // Servers leave gaps.
    null as never,
    ['', 'b', 7],
    ['1', 'c', 1.25],
  ]);
  expect([page.selectDi, page.allSelectNum]).toEqual([[0, 2], 1.75]);

  vi.mocked(post).mockResolvedValue({ header: { status: 0 }, body: { message: { text: '库存不足' } } });
  page.changeSelDi(0);
  await page.commit();
  expect(lastRequest()).toMatchObject({ url: 'http://erp/KuoutExec.ashx?ord=7', cmdkey: 'SysBillSave' });
  expect(page.lvwData.listview!.rows.map((row) => row?.[0])).toEqual(['', undefined, '', '1']);
  expect(notice()).toContain('库存不足');

  const question = `<ajaxscript>breakcallbacksign = "low"; window.confirm("库存低于下限，确定出库？")</ajaxscript>`;
  vi.mocked(post).mockResolvedValueOnce(question as never);
  const committed = page.commit();
  await vi.waitFor(() => expect(document.querySelector('.msg-body')?.textContent).toContain('库存低于下限'));
  await page.commit();
  expect(post).toHaveBeenCalledTimes(2);
  // The same values go out again, whatever was ticked meanwhile.
  const { pairs } = lastRequest();
  page.changeSelDi(2);
  document.querySelector<HTMLElement>('.msg-confirm-btn')!.click();
  await committed;
  expect(lastRequest().pairs).toEqual([...pairs, ['sysbreakscriptitem_low', '1']]);

  page.checkAllPd(false);
  await page.commit();
  expect(notice()).toContain('出库信息不能为空');
  expect(post).toHaveBeenCalledTimes(3);
});

test('the server hears of the tab, and says what belongs to it; the ticks of the other stay', async () => {
  const kind = { dbname: 'CkPageType', value: '0', callback: [{ procname: 'Tab' }] };
  const page = open({}, [['', 'a']], '入库确认', [{ dbname: 'base', fields: [kind] }]);
  page.changeSelDi(0);
  const scanned = detailGroup({ '-tick': {}, title: {} }, [['', 'x'], ['', 'y']], { dbname: 'Scanflist' }); // prettier-ignore
  page.bill.groups!.push({ ...scanned, dbname: 'scanned', fields: [{ dbname: 'Scanflist' }] });
  const answer: PageDocument = { header: {}, body: { callback: { newbill: { groups: [scanned] } } } };
  vi.mocked(post).mockResolvedValue(answer);
  await page.listTabChange(1);
  expect(valueOf('CkPageType')).toBe('1');
  expect([page.detailList.length, page.scanned.cards.length]).toEqual([1, 2]);
  expect([page.selectDi, page.scanned.ticks, page.topbar.tipTitle]).toEqual([[0], [], '入库']);
  expect(page.allPdCheck).toBe(false);

  // The list that is still on the screen is the one that would be confirmed.
  page.scanned.field.visible = true;
  vi.spyOn(console, 'warn').mockReturnValueOnce();
  vi.mocked(post).mockRejectedValueOnce('busy');
  await page.listTabChange(0);
  expect([page.groupIndex, Bill.NetVerGetBillCBParams().get('CkPageType')]).toEqual([1, '1']);

  // What was refused under one tab isn't confirmed with what stands under the other.
  const marks = () => [page.details, page.scanned].map(({ rows }) => rows.map(([tick]) => tick));
  vi.mocked(post).mockResolvedValue({ header: { status: 0 }, body: { message: { text: '库存不足' } } });
  page.changeSelDi(0);
  await page.commit();
  expect(marks()).toEqual([[''], ['1', '']]);
  page.changeSelDi(0);
  await page.listTabChange(0);
  await page.commit();
  expect(marks()).toEqual([['1'], ['', '']]);
  await page.listTabChange(1);

  // Scanned goods can be taken out again, with none picked by hand, too; the others stay ticked.
  page.detailList = [];
  page.changeSelDi(1);
  page.billGbtnClick();
  expect([page.isEditModel, page.scanned.ticks]).toEqual([false, [1]]);
  vi.stubGlobal('loadInternationalWord', (word: string) => (word === '删除' ? 'Delete' : word));
  expect(page.getDeleteParams(0)).toMatchObject({ listviewid: 'Scanflist', buttontext: 'Delete' });
});

test('what is picked for the bill is told to the server, and confirmed with the goods', async () => {
  const contract = { dbname: 'contract', uitype: 'linkbox', callback: [{ procname: 'ContractChange' }] };
  const base = { dbname: 'base', fields: [contract, { dbname: 'company', value: 3 }] };
  const page = open({}, [['1', 'a']], '出库确认', [base]);
  vi.mocked(post).mockResolvedValue({
    header: { status: 0 },
    body: {
      callback: {
        layouts: [{ dbname: 'base', visible: true, fields: [] }],
        // Nothing but the value says which contract it is.
        newbill: { groups: [{ dbname: 'base', fields: [{ ...contract, value: '9' }] }] },
      },
    },
  });
  await page.listCallback({ title: '合同', Company: '5', src: contract });
  expect(page.bill.groups!.map(({ dbname }) => dbname)).toEqual(['base', 'details']);
  expect(page.bill.groups![0]!.fields[0]!.value).toBe('9');
  await page.commit();
  expect(allRequests().map(({ values }) => values.company)).toEqual(['5', '5']);
  // Scripts hand their own answers over.
  page.dealPageData({ layouts: [{ dbname: 'base', visible: false }] });
  expect(page.bill.groups![0]!.visible).toBe(false);
});

test('goods can be scanned, but not added by hand', () => {
  const buttons = { uitype: 'ScanfButtonBG', title: '明细' };
  const fields = [
    { ...buttons, dbname: 'ScanfButtonBG', visible: false },
    { ...buttons, visible: true },
  ];
  const page = open({}, [], '入库确认', [{ dbname: 'list', title: '入库明细', visible: true, fields }]);
  const props = { page, group: page.bill.groups![0]! };
  const components = { ...fieldComponents, ...frameComponents };
  const view = mount(GroupSection, { props, global: { components } });
  const shown = view.findAll('button');
  expect(shown.map((button) => button.text())).toEqual(['扫码入库']);
  // Scripts may replace what it does.
  page.scanAdd = vi.fn();
  void shown[0]!.trigger('click');
  expect(page.scanAdd).toHaveBeenCalledOnce();
});

test('goods that are still to be packed cannot come in', () => {
  vi.useFakeTimers();
  open({}, [], '入库确认', [{ dbname: 'base', fields: [{ dbname: 'packCanIn', value: '0' }] }]);
  const close = vi.spyOn(window.host!.webview.currentWebview()!, 'close');
  expect(notice()).toContain('请先完成入库打包');
  vi.advanceTimersByTime(1000);
  expect(close).toHaveBeenCalledOnce();
  vi.useRealTimers();
});
