import { expect, it, vi } from 'vitest';
import { openFakePage } from '@/shell/fake-page';
import { PhoneLayer, type PhoneNumber } from './phone-layer';

const mobile = { number: '13800000000', ismobile: true };
const desk = { number: '010-1234', ismobile: false };

it.each<[string, PhoneNumber, boolean, string[]]>([
  [
    'a mobile',
    { ...mobile, remark: 'a|callbox=t|b' },
    false,
    ['呼叫', '发送短信', '导入通话记录', '导入短信记录'],
  ],
  ['a fixed line', { ...desk, remark: 'callbox=p' }, false, ['呼叫', '导入通话记录']],
  ['a mobile on iOS', { ...mobile, remark: 'callbox=t' }, true, ['呼叫', '发送短信']],
  ['a number outside of the log', { ...desk, remark: 'callbox=x' }, false, ['呼叫']],
])('offers what can be done with %s', (_, record, isIOS, actions) => {
  openFakePage();
  info.IsIOS = () => isIOS;
  const layer = new PhoneLayer(vi.fn());
  layer.creatTellayer({ ...mobile, remark: 'callbox=t' });
  layer.creatTellayer(record);
  expect(layer.actions.map(({ n }) => n)).toEqual(actions);
});

it('is gone before the page opens on which the log is taken over', () => {
  openFakePage();
  const done: unknown[] = [];
  const layer = new PhoneLayer((event) => void done.push(event));
  window.host!.webview.create = (...page) => void done.push(page) as never;
  layer.creatTellayer({ ...mobile, remark: 'callbox=t' });
  layer.choose('smslog');
  const extras = { PhoneNumber: mobile.number, Remark: 'callbox=t' };
  const style = { height: '100%', scrollIndicator: 'none' };
  expect(done).toEqual(['spclose', ['../view/smslog.html', 'smslog', style, extras]]);
});
