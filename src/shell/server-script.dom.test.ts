import { beforeEach, expect, test, vi } from 'vitest';
import { registerCommands } from './commands';
import { openFakePage } from './fake-page';
import { runServerScript } from './server-script';

const toast = vi.fn();
beforeEach(() => {
  openFakePage({}, {});
  ui.toast = toast.mockReset();
});

test('declared values, literals and page elements reach the commands', () => {
  const addRows = vi.fn();
  window.Bill = { ListViewAddRows: addRows } as unknown as BillMembers;
  runServerScript(
    `var __js_v_vr1={headers:[{name:"a"}],rows:[['1']]};;var other=5;Bill.ListViewAddRows("list",__js_v_vr1,other)`,
  );
  expect(addRows).toHaveBeenCalledWith('list', { headers: [{ name: 'a' }], rows: [['1']] }, 5);
  expect(window).toHaveProperty('__js_v_vr1.rows', [['1']]);
  expect(window).not.toHaveProperty('other');

  app.DataVerificationShowAlert = vi.fn();
  const script = `(app || parent.app).DataVerificationShowAlert($ID("none") || $ID("app"), 'x;\\n')`;
  expect(runServerScript(script)).toBe(true);
  expect(app.DataVerificationShowAlert).toHaveBeenCalledWith(document.getElementById('app'), 'x;\n');
});

test('only known commands run; a page adds its own and replaces the shell’s', () => {
  const alert = vi.spyOn(window, 'alert').mockReturnValue();
  expect(runServerScript(`alert(1);location.href='x';$('#a').hide();ui.confirm('a');window.onload()`)).toBe(
    false,
  );
  expect(alert).not.toHaveBeenCalled();
  expect(runServerScript(`hidePrice();window.ui.toast("a")`)).toBe(true);
  expect(toast).toHaveBeenCalledWith('a');

  const [own, replaced] = [vi.fn(), vi.fn()];
  registerCommands({ 'window.SetTotalNum': own, 'ui.warning': replaced });
  runServerScript(`SetTotalNum(1);ui.warning("b")`);
  expect([own.mock.calls, replaced.mock.calls]).toEqual([[[1]], [['b']]]);
});

test('an unreadable script runs nothing, and a failing command ends its script', () => {
  expect(() => runServerScript(`ui.toast("a");ui.toast("b`)).toThrow(SyntaxError);
  expect(toast).not.toHaveBeenCalled();
  toast.mockImplementationOnce(() => {
    throw new Error('broken');
  });
  expect(() => runServerScript(`ui.toast("a");ui.toast("b")`)).toThrow('broken');
  expect(toast).toHaveBeenCalledTimes(1);
  expect([undefined, null, ' ;; '].map(runServerScript)).toEqual([false, false, false]);
});
