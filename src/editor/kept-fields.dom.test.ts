import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { enterPage } from '@/fields/present-fields';
import { QuantityControl } from '@/fields/quantity-control';
import { detailGroup, openEditor } from './fake-editor';

let leave = () => {};
beforeEach(() => vi.unstubAllGlobals());
afterEach(() => leave());

const lines = (quantity: number) => detailGroup({ id: {}, num1: { display: 'editable' } }, [[1, quantity]]);

test.each([
  ['30', '30', '300'],
  // The number that was there may also be the beginning of one.
  ['2', '2', '20'],
  // Nothing was typed yet.
  ['', '', '0'],
])('whoever types %j goes on from there when the lines come anew', (typed, shown, finished) => {
  const page = openEditor({ groups: [lines(2)] });
  const control = new QuantityControl(page.detailList[0]!.infos.pNum, { index: 0 });
  const el = document.body.appendChild(document.createElement('input'));
  Object.assign(control, { component: { vnode: { el } } });
  leave = enterPage(control);
  control.created();
  el.focus();
  control.focus();
  if (typed) control.typed = typed;
  window.dealListview!(page, [lines(3)], {});
  expect(control.typed).toBe(shown);
  control.typed += '0';
  expect(page.detailList[0]!.infos.pNum.value).toBe(finished);
});
