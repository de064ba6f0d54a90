import { mount } from '@vue/test-utils';
import { beforeEach, expect, it } from 'vitest';
import { nextTick } from 'vue';
import { openFakePage } from '@/shell/fake-page';
import LoadingExceptions from './LoadingExceptions.vue';
import LoadingFailures from './LoadingFailures.vue';
import ShowMore from './ShowMore.vue';

beforeEach(() => void openFakePage());

const isLocked = () => document.body.className.includes('no-scroll');

it('lists failures, then those of the next time', async () => {
  const dialog = mount(LoadingFailures);
  const failure = { ProductName: '<b>螺栓</b>', ProductOrder: 'P1', KuoutBH: 'CK1', Content: '库存不足' };
  const lines = () => dialog.findAll('.list-dialog-line').map((line) => line.text());
  dialog.vm.creatDialog({ content: JSON.stringify([failure, failure]) });
  await nextTick();
  expect(lines()).toHaveLength(8);
  expect(lines().slice(0, 4)).toEqual(['物料名称<b>螺栓</b>', '物料编号P1', '出库单编号CK1', '描述库存不足']);

  dialog.vm.creatDialog({ content: '无法上料' });
  await nextTick();
  expect([lines(), dialog.find('.msg-body').text(), isLocked()]).toEqual([[], '无法上料', true]);
  await dialog.find('.message-sure').trigger('click');
  expect([dialog.find('.msg-box').exists(), isLocked()]).toEqual([false, false]);
});

it('tells after it has closed whether materials are loaded all the same', async () => {
  const dialog = mount(LoadingExceptions);
  for (const button of ['.message-cancel', '.message-sure']) {
    dialog.vm.creatDialog({ content: '[{"WPName":"焊接","Content":"超量"}]' });
    await nextTick();
    await dialog.find(button).trigger('click');
  }
  expect([dialog.emitted('dialogfun'), isLocked()]).toEqual([[[0], [1]], false]);
});

it('shows each number of a value', async () => {
  const dialog = mount(ShowMore);
  dialog.vm.creatDialog({ content: 'A1,A2,A3' });
  await nextTick();
  expect(dialog.findAll('li').map((item) => item.text())).toEqual(['A1', 'A2', 'A3']);
});
