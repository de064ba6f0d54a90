/*
 * Works on the plan of instalments as a person would, by typing into cells, adding and deleting,
 * and checks amounts, shares and the rest. `open` builds a plan of one kind, 1 by the contract or
 * 2 by progress, and keeps it in `page`, which `cell` and `type` read; a test therefore has to
 * open a plan before it uses them. A typed value stands on the card first, and `sumvUpdate`
 * carries it into the row and works out what depends on it.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { CardField } from '@/document/detail-rows';
import { editorScript } from '@/editor/editor-script';
import { detailGroup, openEditor } from '@/editor/fake-editor';
import type { Cell, ColumnHeader, Field, PageDocument } from '@/shell/page-document';
import { runServerScript } from '@/shell/server-script';
import { PaybackPlan } from './payback-plan';
import { paybackScript } from './payback-script';

beforeEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

const edited: ColumnHeader = { display: 'editable', cansave: 1 };
/**
 * Gives the order of the cells in a row: number, amount, percentage, date and remark, as in `[1,
 * 4000, 40, '', '']`.
 */
const amounts = { '-Inx': {}, PayPlanMoney: { ...edited, dbtype: 'money' }, PayPercentage: edited, PlanDate: edited, Intro: edited }; // prettier-ignore
const share: ColumnHeader = { ...edited, uitype: 'ratebitbox' };
/**
 * In `[1, -1, 1, 60, 30]` the -1 and the first 1 after it are the hidden step and stage, 60 is the
 * share and 30 the days.
 */
const shares = { '-Inx': {}, '-ExcuteStep': {}, '-StageType': {}, PaybackRatio: share, FkDays: edited };

let page: PaybackPlan;

const value = (dbname: string, value: number | string) => ({ dbname, value });

function open(type: number, rows: Cell[][], whole: number | string = 10000): void {
  const fields = [value('PlanStageType', type), value('PayFPMoney', whole), value('SurpluspayFPMoney', whole), value('FKDays', 30)]; // prettier-ignore
  const list = (place: number, columns: Record<string, ColumnHeader>, name: string) => {
    // The rows go to the list of the chosen kind; the other one is there, but empty and not
    // visible.
    const group = detailGroup(columns, type === place ? rows : [], { dbname: name });
    group.fields[0]!.listview!.id = name;
    return { ...group, dbname: `group${place}`, visible: type === place };
  };
  const groups = [{ fields }, list(1, amounts, 'paybacklist'), list(2, shares, 'paybacklist2')];
  // Does what the entry of the page registers, so that a confirmed deletion reaches the plan.
  vi.stubGlobal('sureDeleteCar', () => page.deleteInstalment());
  page = openEditor(
    { caption: '分期回款添加', groups },
    {
      page: new PaybackPlan(),
      header: { ratebit: 2 } as PageDocument['header'],
      script: () => editorScript(paybackScript),
    },
  ) as PaybackPlan;
}

const cell = (name: string, place = 0): CardField =>
  page.currentList.cards[place]!.details.find(({ dbname }) => dbname === name)!;

/**
 * Returns the amount and the percentage from the first row, not from the card, since the two may
 * differ.
 */
function type(name: string, value: string): Cell[] {
  const field = cell(name);
  field.value = value;
  page.sumvUpdate(field, 0);
  return page.amounts.rows[0]!.slice(1, 3);
}

test('an amount gives its share of the whole, and a share its amount', () => {
  open(1, [[1, '', '', '', '']]);
  // The typed value stays as it was written, while the one worked out gets two decimals: 3000 of
  // 10000 is 30.00, which leaves 7000.00.
  expect(type('PayPlanMoney', '3000')).toEqual(['3000', '30.00']);
  expect([cell('PayPercentage').value, page.SurpluspayFPMoney]).toEqual(['30.00', '7000.00']);
  expect(type('PayPercentage', '25')).toEqual(['2500.00', '25']);
  // A share above 100 isn't cut, but an amount above the whole is: 12000 puts 10000 into the row,
  // while the card still shows what was typed.
  expect(type('PayPercentage', '150')).toEqual(['15000.00', '150']);
  expect(type('PayPlanMoney', '12000')).toEqual([10000, '100.00']);
  expect(cell('PayPlanMoney').value).toBe('12000');
  // Writing the cards back must not bring the 12000 into the row again.
  page.amounts.writeCards();
  expect(page.amounts.rows[0]![1]).toBe(10000);
  expect(type('Intro', '首付')).toEqual(['10000.00', '100.00']);
  expect(type('PayPlanMoney', '-50')).toEqual(['-50', '0.00']);
  const toast = vi.spyOn(ui, 'toast');
  expect(type('PayPercentage', '0')[0]).toBe('0.00');
  expect(toast).toHaveBeenCalledWith('回款金额必须大于0！');
});

test('a new instalment takes what is left, a month after the last one; without a rest there is none', () => {
  open(1, [[1, 4000, 40, '2026/1/31 0:00:00', '']]);
  page.sumvUpdate();
  page.add();
  // The rest is 10000 - 4000 = 6000, or 60 percent. A month after January 31 would be February 31,
  // which runs over into March 3, as February 2026 has 28 days.
  expect([...page.amounts.rows[1]!]).toEqual(['2', '6000.00', 60, '2026-03-03', '']);
  expect(page.bottomTools.info.price).toBe('10000.00');
  // Nothing is left to split, so no third card appears.
  page.add();
  expect(page.amounts.cards).toHaveLength(2);
  page.deletePd(page.amounts.cards[0]!, 0);
  page.sureDelete();
  expect([page.amounts.rows.length, page.SurpluspayFPMoney]).toEqual([1, '4000.00']);
});

test('money that comes with thousands separators can be split, too', () => {
  // As a plain number, `10,000.00` would be NaN, and so would the rest.
  open(1, [[1, 4000, 40, '', '']], '10,000.00');
  page.add();
  expect(page.amounts.rows[1]!.slice(1, 3)).toEqual(['6000.00', 60]);
});

test('when the server asks about a plan, the answer goes with it, and deletes nothing', () => {
  open(1, [
    [1, 4000, 40, '', ''],
    [2, 6000, 60, '', ''],
  ]);
  const save = vi.fn();
  vi.stubGlobal('btmToolsBtnEvent', save);
  // The deletion is called off before the server asks. The same `sureDelete` then answers the
  // question: it saves with the button and leaves both rows.
  page.deletePd(page.amounts.cards[0]!, 0);
  page.cancelDelete();
  const button = {};
  window.confirmDialog(
    `<ajaxscript>var breakcallbacksign='s';var result=(window.confirm("?")?1:0)</ajaxscript>`,
    button,
  );
  page.sureDelete();
  expect([save.mock.calls, page.amounts.rows.length]).toEqual([[[button]], 2]);
});

test('shares come to 100 percent before the plan is saved, and none is 0', () => {
  open(2, [[1, -1, 1, 60, 30]]);
  expect(cell('PaybackRatio')).toMatchObject({ value: '60.00', text: 60 });
  expect([page.percentPrice, page.checkShares()]).toEqual(['60.00', false]);
  window.addRows!();
  // The new share takes what is missing from 100: 60 and 40.00.
  expect([...page.details.rows[1]!]).toEqual([2, -1, 1, '40.00', 30]);
  // Now nothing is missing, so the third share is 0. That fails the check even though the sum is
  // right, and the cell gets a hint; without that row the plan passes.
  window.addRows!();
  expect([page.checkShares(), cell('PaybackRatio', 2).hint]).toEqual([false, '请输入0-100之间数值']);
  page.details.remove([page.details.cards[2]!]);
  expect(page.checkShares()).toBe(true);

  const sendMessage = vi.spyOn(app, 'sendMessage');
  runServerScript('window.savestage({"dbname":"way","value":2})');
  expect(sendMessage).toHaveBeenCalledWith('SysRefreshPlan_hk', { dbname: 'way', value: 2 });
});

test('a plan without a choice is one by the contract', () => {
  open(1, [[1, 4000, 40, '', '']]);
  // Takes away `PlanStageType`, the first field, and has the page read the same document again;
  // kind 1 is what it falls back to.
  page.bill.groups![0]!.fields.shift();
  page.pageReady(page.qvml);
  expect([page.showType, page.bottomTools.info.price]).toEqual([1, '4000.00']);
});

test('an instalment by the contract shows what is only read, too, and counts it', () => {
  // The same object as `amounts`, so the added columns are there for the tests that follow, too.
  const columns = amounts as Record<string, ColumnHeader>;
  columns.title = { display: 'readonly' };
  columns.Fee = { display: 'readonly', dbtype: 'money' };
  columns.staff = { ...edited, uitype: 'linkbox' };
  // The value of such a cell is `fieldvalue`; its text is made of the titles of the links, joined
  // by a comma.
  const staff = '__json:{"fieldvalue":"5,6","links":[{"title":"陶晓岚"},{"title":"周平"}]}';
  // The server may mark a cell.
  open(1, [[1, '<span class="late">4000</span>', 40, '', '', 'a', '12.5', staff]]);
  expect([cell('title').value, cell('PayPlanMoney').value]).toEqual(['a', '4000']);
  expect(cell('staff')).toMatchObject({ value: '5,6', text: '陶晓岚,周平' });
  // `Fee` is read only but holds money, so it counts: 4000 + 12.5.
  expect(page.bottomTools.info.price).toBe('4012.50');
  page.amounts.writeCards();
  expect(page.amounts.rows[0]![1]).toBe('4000');
});

test('what was chosen in an instalment decides the options of its other fields', () => {
  // With step 1 there is one option, 30 days, otherwise there are two. The row starts with step -1
  // and 0 days; once step 1 is chosen, 0 is no longer offered and the value becomes 30.
  const options = `@ExcuteStep==1?'[{"n":"月结","v":"30"}]':'[{"n":"现款","v":"0"},{"n":"周结","v":"7"}]'`;
  const columns = shares as Record<string, ColumnHeader>;
  columns.FkDays = { ...edited, uitype: 'selectbox', dynattributes: [{ n: 'source.options', v: options }] };
  open(2, [[1, -1, 1, 60, 0]]);
  expect(cell('FkDays').source!.options).toHaveLength(2);
  page.listPercentCallback({ dbname: 'ExcuteStep', value: 1 }, 0);
  expect(cell('FkDays')).toMatchObject({ value: '30', source: { options: [{ n: '月结', v: '30' }] } });
});

test('a private script reaches the instalments of both kinds', () => {
  open(1, [[1, 4000, 40, '', '']]);
  const [[amount] = []] = page.billList;
  expect([amount!.dbname, page.billRows, page.lvw!.rows]).toEqual(['PayPlanMoney', page.amounts.rows, page.amounts.rows]); // prettier-ignore
  expect(page.lvwData).toMatchObject({ id: 'paybacklist2', rows: [] });
  // Stands for a private script that leaves out the last instalment and sums again by way of
  // `window.newApp`. It has to be in place before `open`, which calls it: of 60 and 40, 60.00
  // remains.
  vi.stubGlobal('showProgressList', ({ listview }: Field) => {
    const root = window.newApp as PaybackPlan;
    root.detailList = root.detailList.slice(0, listview!.rows.length - 1);
    root.sumvUpdatePercent();
  });
  open(2, [[1, -1, 1, 60, 30], [2, -1, 1, 40, 30]]); // prettier-ignore
  expect(page.percentPrice).toBe('60.00');
});
