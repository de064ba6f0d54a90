import { mount } from '@vue/test-utils';
import { expect, test, vi } from 'vitest';
import { detailGroup, openEditor } from '@/editor/fake-editor';
import { fieldComponents } from '@/fields/components';
import { post } from '@/shell/requests';
import FieldCards from './FieldCards.vue';
import { ToolAssignment } from './tool-assignment';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

test('changed cells and choices are saved, and told to the form before the page closes', async () => {
  const options = [
    { n: '把', v: 3 },
    { n: '套', v: 4 },
  ];
  const columns = {
    '-ProductID': { cansave: 1 },
    NeedNum: { uitype: 'numberbox', dbtype: 'number', cansave: 1 },
    Unit: { uitype: 'selectbox', source: { options }, cansave: 1 },
    '-UsedNum': { cansave: 1 },
  } as const;
  const groups = [
    detailGroup(columns, [
      ['1', '2', 3, ''],
      ['2', '1', 3, 0],
    ]),
  ];
  const page = openEditor(
    { ui: { title: '指定用具' }, groups },
    { page: new ToolAssignment() },
  ) as ToolAssignment;
  const view = mount(FieldCards, {
    props: { page },
    global: { components: fieldComponents },
  });
  const input = view.findAll('input')[1]!;
  await input.trigger('focus');
  await input.setValue('1.5');
  await input.trigger('blur');
  Object.assign(page.billList[0]![1]!, { value: '4', text: '套' });

  const told: unknown[] = [];
  vi.spyOn(app, 'sendMessage').mockImplementation((...message) => void told.push(message));
  vi.spyOn(ui, 'close').mockImplementation(() => void told.push('close'));
  vi.mocked(post).mockResolvedValue({ header: {}, body: { callback: { scripttext: 'ui.close()' } } });
  await page.save();
  const oldData = [
    { ProductID: '1', NeedNum: '2', Unit: '4', UsedNum: '' },
    { ProductID: '2', NeedNum: 1.5, Unit: 3, UsedNum: 0 },
  ];
  const encodeData = app1.base64.encode(JSON.stringify(oldData));
  expect(told).toEqual([['utensilsManager', { oldData, encodeData, UsedNum: 3 }], 'close']);
  view.unmount();
});
