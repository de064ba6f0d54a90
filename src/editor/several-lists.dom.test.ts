import { beforeEach, expect, test, vi } from 'vitest';
import { fakeCard } from '@/document/fake-card';
import { detailGroup, openEditor } from './fake-editor';

beforeEach(() => vi.unstubAllGlobals());

/** The posted rows of both lists. */
function posted(): string[][] {
  const values = Bill.NetVerGetBillCBParams();
  return ['materials', 'ConstructionReportLaborCost'].map((name) => {
    const [, ...rows] = (values.get(name) as string).split('\u0002\u0004');
    return rows.map((row) => row.replace('\u0001\u0003', ''));
  });
}

/** A construction report: its materials are the form's own list, the workers' cards are made by its script. */
function openReport() {
  const columns = { id: { cansave: 1 }, num1: { cansave: 1, display: 'editable' } } as const;
  const group = (dbname: string, ids: string) => {
    const made = detailGroup(
      columns,
      [...ids].map((id) => [id, 1]),
      { dbname },
    );
    made.fields[0]!.listview!.id = dbname;
    return made;
  };
  const groups = [group('materials', 'abc'), group('ConstructionReportLaborCost', 'xyz')];
  const page = openEditor({ groups });
  page.isManyMX = true;
  page.lvwDataMX1 = page.bill.groups![1]!.fields[0]!;
  page.detailListMX1 = [...'xyz'].map((id) => fakeCard({ num1: 1 }, { timeStamp: id }));
  return page;
}

test('each list of a form keeps its own values, rows and ticks', () => {
  const page = openReport();
  const { detailList: materials, detailListMX1: workers } = page;
  materials[1]!.infos.pNum.value = '5';
  page.details.set(materials[1]!, 'num1', 5);
  workers[1]!.details[0]!.value = 8;
  expect(posted()).toEqual([
    ['a1', 'b5', 'c1'],
    ['x1', 'y8', 'z1'],
  ]);

  page.changeSelDi(0);
  page.changeSelDi(2, page.workers);
  page.changeSelDi(1, page.workers);
  expect([page.selectDi, page.workers.ticks]).toEqual([[0], [2, 1]]);

  const [, cell] = workers.map(({ details }) => details[0]!);
  page.deleteitem(Object.assign(cell!, { deleteindex: 1 }));
  void page.sureDelete();
  expect(posted()).toEqual([
    ['a1', 'b5', 'c1'],
    ['x1', 'z1'],
  ]);
  expect([page.detailList.length, page.detailListMX1.map(({ timeStamp }) => timeStamp)]).toEqual([
    3,
    ['x', 'z'],
  ]);
  expect([page.selectDi, page.workers.ticks]).toEqual([[0], [1]]);
});
