import { mount } from '@vue/test-utils';
import { beforeEach, expect, test, vi } from 'vitest';
import { detailGroup, openEditor } from '@/editor/fake-editor';
import GroupSection from '@/editor/GroupSection.vue';
import { fieldComponents } from '@/fields/components';
import { ConstructionReport } from './construction-report';

beforeEach(() => {
  vi.unstubAllGlobals();
  const observer = class {
    observe() {}
    disconnect() {}
  };
  vi.stubGlobal('ResizeObserver', observer);
});

const lists = ['ConstructionReportMaterialList', 'ConstructionReportLaborCost', 'ConstructionMachinerysList'];

/** The posted rows of the lists. */
function posted(): string[][] {
  const values = Bill.NetVerGetBillCBParams();
  return lists.map((name) => {
    const [, ...rows] = (values.get(name) as string).split('\u0002\u0004');
    return rows.map((row) => row.replace('\u0001\u0003', ''));
  });
}

const index = (word: string) => ({
  '@indexcol': { uitype: 'lvwindexcol', display: 'editable', originaltitle: word },
});

function openReport() {
  const amount = { display: 'editable', uitype: 'numberbox', cansave: 1 } as const;
  const group = (dbname: string, ids: string, word?: string) => {
    const columns: Parameters<typeof detailGroup>[0] = {
      ...(word && index(word)),
      id: { cansave: 1, display: 'readonly' },
      hours: amount,
    };
    const rows = [...ids].map((id) => [...(word ? [''] : []), id, 1]);
    const made = detailGroup(columns, rows, { dbname, nshow: true });
    made.fields[0]!.listview!.id = dbname;
    return made;
  };
  const [materials, workers, machines] = lists;
  const groups = [group(materials!, 'abc'), group(workers!, 'xyz', '人工'), group(machines!, 'mn', '设备')];
  return openEditor({ groups }, { page: new ConstructionReport() }) as ConstructionReport;
}

const numbers = ({ cards }: ConstructionReport['workers']) => cards.map(({ details }) => details[0]!.text);

test('each list has its own cards, values, rows and ticks', () => {
  const page = openReport();
  const { detailList: materials, detailListMX1: workers, detailListMX2: machines } = page;
  expect([materials, workers, machines].map(({ length }) => length)).toEqual([3, 3, 2]);
  expect(numbers(page.machines)).toEqual(['设备1', '设备2']);
  materials[1]!.details[0]!.value = 5;
  workers[1]!.details[2]!.value = 8;
  machines[0]!.details[2]!.value = 9;
  expect(posted()).toEqual([
    ['a1', 'b5', 'c1'],
    ['x1', 'y8', 'z1'],
    ['m9', 'n1'],
  ]);

  page.changeSelDi(0);
  page.changeSelDi(2, page.workers);
  page.changeSelDi(1, page.workers);
  expect([page.selectDi, page.workers.ticks]).toEqual([[0], [2, 1]]);

  const [, cell] = workers.map(({ details }) => details[0]!);
  page.deleteitem(Object.assign(cell!, { deleteindex: 1 }));
  void page.sureDelete();
  expect(posted()[1]).toEqual(['x1', 'z1']);
  expect([page.detailList.length, numbers(page.workers)]).toEqual([3, ['人工1', '人工2']]);
  expect([page.selectDi, page.workers.ticks]).toEqual([[0], [1]]);
});

test('the cards of workers are filled in and added by the script', async () => {
  const page = openReport();
  const listAddCarDetail = vi.fn();
  const inputtextendResult = vi.fn();
  vi.stubGlobal('listAddCarDetail', listAddCarDetail);
  vi.stubGlobal('inputtextendResult', inputtextendResult);
  const props = { page, group: page.bill.groups![1]! };
  const list = mount(GroupSection, { props, global: { components: fieldComponents } });
  await list.get('input').trigger('blur');
  await list.get('button.detail-add').trigger('click');
  expect(inputtextendResult.mock.calls).toEqual([[page.detailListMX1[0]!.details[2], 0, undefined]]);
  expect(listAddCarDetail).toHaveBeenCalledOnce();
  expect(list.find('.swipe-buttons button').exists()).toBe(false);
});
