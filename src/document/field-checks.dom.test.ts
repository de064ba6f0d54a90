import { beforeEach, expect, test, vi } from 'vitest';
import { openFakePage } from '@/shell/fake-page';
import type { Field, ListView } from '@/shell/page-document';
import { installDocumentHelpers } from './document';
import { registerFieldCheck } from './field-checks';

let asked: string[];

/** Registers the element of this name as a component that accepts its value or not. */
function register(name: string, isAccepted: boolean, level: 1 | 2 = 1): () => void {
  return registerFieldCheck({
    element: document.querySelector(`#${name}`)!,
    level,
    submitValidate(isShowToast) {
      asked.push(isShowToast ? `${name}!` : name);
      return isAccepted;
    },
  });
}

beforeEach(() => {
  asked = [];
  openFakePage({ qvml: { header: { moneybit: 2 }, body: {} } });
  installDocumentHelpers();
  ui.toast = vi.fn();
});

test('asks in the order of the screen, and only the first refusal may speak', () => {
  document.body.innerHTML = `
    <section data-group><p id="a"></p><div id="b"><p id="child"></p></div></section>
    <section data-group style="display: none"><p id="hidden"></p></section>
    <p id="last"></p>`;
  // Registered in the reverse of the screen's order, so the order expected below can come from the
  // document alone.
  const leave = [
    register('last', false),
    register('child', false, 2),
    register('hidden', false),
    register('b', true),
    register('a', true),
  ];
  expect(window.commitBillVeriffields()).toBe(false);
  // The hidden group is skipped. After child refuses, last is still asked, but silently.
  expect(asked.splice(0)).toEqual(['a!', 'b!', 'child!', 'last']);
  expect(Bill.commitBillVeriffields()).toBe(false);
  // This variant leaves out child, which has level 2, but does ask in the hidden group, so there
  // the first refusal is that of hidden.
  expect(asked.splice(0)).toEqual(['a!', 'b!', 'hidden!', 'last']);

  leave.slice(0, 3).forEach((go) => go());
  expect(window.commitBillVeriffields()).toBe(true);
  // Three of these have left already; leaving twice must do no harm.
  leave.forEach((go) => go());
  expect(asked.splice(0)).toEqual(['a!', 'b!']);
});

test('a required list in a group that is shown needs a row', () => {
  document.body.innerHTML = '<p id="a"></p>';
  const leave = register('a', true);
  const listview: ListView = { headers: [], rows: [] };
  const group = { title: '产品明细', visible: false, fields: [{ notnull: 1, listview } as Field] };
  window.newApp = { bill: { groups: [group] } };
  expect(window.commitBillVeriffields()).toBe(true);
  group.visible = true;
  expect(window.commitBillVeriffields()).toBe(false);
  // Two checks have run, but a was asked just once: the empty list ends the second before any
  // component is asked.
  expect(asked).toEqual(['a!']);
  expect(ui.toast).toHaveBeenCalledWith('产品明细不可为空');
  listview.rows.push([]);
  expect(window.commitBillVeriffields()).toBe(true);
  leave();
});

test('the sheet after a save shows the last amount of the bill', () => {
  const page: PageRoot = (window.newApp = { isShowBottomCommitMoney: false });
  const money = { dbname: 'money1', title: '合计', value: 5 };
  // Both money1 and htmoney1 are amounts, and the later one wins. Its text loses the comma and
  // gets the page's two decimals, so 1,234.5 becomes 1234.50, under the key money1 all the same.
  const total = { dbname: 'htmoney1', title: '合同总额', defvalue: '1,234.5' };
  const layer = { title: '提交', groups: [{ fields: [money] }, { fields: [total, { dbname: 'note' }] }] };
  const btns = [{ title: '保存' }];
  window.addBillLayer([{ ...layer, commandbuttons: btns }]);
  expect(page).toEqual({
    isShowBottomCommitMoney: false,
    isLayerDialog: true,
    commitLayerData: {
      show: true,
      headers: { title: '提交' },
      isShowBottomMoney: false,
      body: { fields: [money, total, { dbname: 'note' }] },
      footers: { btns, info: { money1: '1234.50', title: '合同总额' } },
    },
  });
  window.addBillLayer([layer]);
  // Without buttons the key itself must be absent, not merely undefined.
  expect(page.commitLayerData).not.toHaveProperty('footers');
});
