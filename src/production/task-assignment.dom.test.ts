import { expect, test, vi } from 'vitest';
import { openEditor } from '@/editor/fake-editor';
import { editorScript } from '@/editor/editor-script';
import { taskAssignment } from './task-assignment';

function open(callback: string) {
  const button = { dbname: 'BtnAppointTools', autocomplete: { keyevent: { callback } } };
  const groups = [
    {
      fields: [
        { dbname: 'WorkCenterID', value: 4 },
        { id: 'Num', title: '分配数量', uitype: 'numberbox', value: '12.500' },
        { dbname: 'tools', children: [button] },
      ],
    },
  ];
  return openEditor({ groups }, { script: () => editorScript(taskAssignment()) }).bill.groups![0]!.fields;
}

test('the page of the tools learns what was chosen, and keeps all else that it was told', () => {
  const fields = open('a.ashx?WCID=3&MLIDs=7&ToolsJsonResult=abc');
  const [button] = fields[2]!.children!;
  const choose = (dbname: string, value: string | number) => {
    window.addTaskUtensils!({ src: { dbname, value } });
    const { keyevent, barevent } = button!.autocomplete as Record<string, { callback: string } | undefined>;
    expect(barevent ?? keyevent).toEqual(keyevent);
    return keyevent!.callback;
  };
  expect(choose('CateID', 1)).toBe('a.ashx?WCID=3&MLIDs=7&ToolsJsonResult=abc');
  expect(choose('WorkCenterID', 5)).toBe('a.ashx?WCID=5&MLIDs=7&ToolsJsonResult=abc');
  expect(choose('MachineID', '8&9')).toBe('a.ashx?WCID=5&MLIDs=8%269&ToolsJsonResult=abc');
  expect(window.getUtensilsUrl!('a?x=1&WCID=@[WorkCenterID]&MLIDs=@[MachineID]&y=2')).toBe(
    'a?x=1&WCID=4&MLIDs=@[MachineID]&y=2',
  );
});

test('the quantity is posted as a plain number, and may not be 0', () => {
  const [, quantity] = open('');
  expect(Bill.NetVerGetBillCBParams().get('Num')).toBe('12.5');
  expect(quantity!.value).toBe('12.5');
  const toast = vi.spyOn(ui, 'toast');
  const mayBe = (value: string | number) => window.checkNum!({ ...quantity, value });
  expect(['0.00', '-0', 0, '0.01', '', 'x'].map(mayBe)).toEqual([false, false, false, true, true, true]);
  expect(toast).toHaveBeenLastCalledWith('分配数量不可低于下限:下限为0');
});
