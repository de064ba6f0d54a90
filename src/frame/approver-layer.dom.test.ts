import { beforeEach, expect, it, vi } from 'vitest';
import { watchCodes } from '@/shell/leaving';
import type { FieldOption } from '@/shell/page-document';
import { ApproverLayer } from './approver-layer';
import type { ApproverRecord } from './approvers';
import { field, openFakeBill } from './fake-bill';

const people: FieldOption[] = ['陈', '李', '王'].map((n, place) => ({ n, v: place + 1 }));

const emit = vi.fn();
const confirmed = vi.fn();
const props: { datas: ApproverRecord; show?: boolean } = { datas: {} };
let layer: ApproverLayer;

function show(record: ApproverRecord, options = people): void {
  props.datas = { dbname: 'approver', source: { options }, ...record };
  layer.takeRecord();
}
const chosen = () => layer.selectData.map(({ n }) => n).join('');

beforeEach(() => {
  emit.mockReset();
  confirmed.mockReset();
  openFakeBill({}, { newApproversDatas: [field('savetype', 2), field('note', 'x')] });
  window.layerConfirm = confirmed;
  layer = new ApproverLayer(props, emit);
});

it('hands the choice to its owner, in the order of choosing', async () => {
  show({ title: '会签人员' });
  const toast = vi.spyOn(ui, 'toast');
  await layer.confirm();
  expect(toast).toHaveBeenCalledWith('请选择会签人员');
  for (const place of [2, 0, 1, 0]) layer.checkItem(people[place]!);
  await layer.confirm();
  expect(emit.mock.calls).toEqual([
    ['spconfirm', expect.objectContaining({ selectId: [3, 2], selectName: ['王', '李'] })],
  ]);
});

it('keeps of an earlier choice what a new record offers', () => {
  show({});
  layer.checkAll(true);
  show({}, people.slice(1));
  expect(chosen()).toBe('李王');
  show({ isRadio: true });
  expect(chosen()).toBe('李');
  layer.checkItem(people[0]!);
  expect(chosen()).toBe('陈');
});

it('lets nobody out of a joint review', () => {
  show({ dbname: 'meetingApprove' });
  layer.checkItem(people[0]!);
  expect(chosen()).toBe('陈李王');
  layer.checkAll(false);
  expect(chosen()).toBe('');
});

it('takes people one by one where its boxes are locked', () => {
  show({ display: 'disabled' });
  layer.checkAll(true);
  expect(chosen()).toBe('');
  layer.checkItem(people[0]!);
  expect(chosen()).toBe('陈');
});

it('asks first about a code that was scanned since the save', async () => {
  const missed = [{ code: '<b>A1' }, { code: 'refused', isRefused: true }];
  watchCodes({
    missed,
    letGo: (code) =>
      void missed.splice(
        missed.findIndex((one) => one.code === code),
        1,
      ),
  });
  const ask = vi.spyOn(ui, 'confirm').mockResolvedValueOnce('cancel').mockResolvedValueOnce('confirm');
  show({});
  layer.checkAll(true);
  await layer.confirm();
  expect(emit).not.toHaveBeenCalled();
  await layer.confirm();
  expect(ask.mock.calls.map(([text]) => text)).toEqual(Array(2).fill('扫描失败 &lt;b>A1\n是否仍要提交？'));
  expect([emit.mock.calls.length, missed.length]).toEqual([1, 1]);
});

it('posts the command again where it has one, and goes when the server has taken it', async () => {
  show({ url: 'save.ashx', params: '{"cmdkey":"SysBillSave","datas":[{"id":"a","val":1}]}' });
  layer.checkAll(true);
  let answer!: () => void;
  confirmed.mockReturnValue(new Promise<void>((resolve) => (answer = resolve)));
  const first = layer.confirm();
  await layer.confirm();
  answer();
  await first;
  expect(confirmed).toHaveBeenCalledTimes(1);
  const [url, envelope] = confirmed.mock.lastCall!;
  expect(url).toBe('save.ashx');
  expect(JSON.parse(envelope)).toEqual({
    cmdkey: 'SysBillSave',
    datas: [
      { id: 'a', val: 1 },
      { id: 'approver', val: '1,2,3' },
      { id: 'savetype', val: 2 },
    ],
  });
  expect(emit).not.toHaveBeenCalled();
  confirmed.mockResolvedValue(true);
  await layer.confirm();
  expect(emit).toHaveBeenCalledWith('spclose');
  props.show = false;
  await layer.confirm();
  expect(confirmed).toHaveBeenCalledTimes(2);
  props.show = true;

  // A script of the planning page posts the choice itself.
  show({ url: 'MobileManuPlanPreAdd.ashx', params: '{}' });
  await layer.confirm();
  expect(emit).toHaveBeenCalledWith('spconfirm', expect.anything());
});
