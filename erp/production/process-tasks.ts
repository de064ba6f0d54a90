/** Who does which part of a process, at which machine. */
import type { Process } from '../company/work-orders.ts';
import { listPage } from '../framework/list.ts';
import type { PageRequest, Pages } from '../framework/page.ts';
import { records } from '../framework/records.ts';

interface Machine {
  id: number;
  title: string;
  centre: number;
}

export const centres = ['绕线工段', '机加工段', '装配工段', '测试工段'].map((title, place) => ({
  id: place + 1,
  title,
}));

const placed: [title: string, centre: number][] = [
  ['绕线机 R-02', 1],
  ['液压机 Y-11', 2],
  ['数控车床 C-07', 2],
  ['装配线 A', 3],
  ['测试台 T-03', 4],
];
export const machines = placed.map(([title, centre], place): Machine => ({ id: place + 1, title, centre }));

export const machineCode = ({ id }: Machine) => `SB${String(id).padStart(3, '0')}`;

/** A part of a process that was given to someone, with the machine for it. */
export interface Task {
  id: number;
  worker: { id: number; title: string };
  machine: number;
  quantity: number;
  /** How many tools were assigned to it. */
  tools: number;
}

/** The first process of each order was given out in two parts, the others in one. There is more to give out. */
export const tasksOf = records(({ staff, workOrders }) => {
  const workers = staff.filter(({ department }) => department.title.endsWith('车间'));
  let id = 100;
  const task = (quantity: number): Task => {
    const { id: worker, name } = workers[id % workers.length]!;
    const machine = (id % machines.length) + 1;
    return { id: ++id, worker: { id: worker, title: name }, machine, quantity, tools: 0 };
  };
  return new Map(
    workOrders.flatMap(({ processes, quantity }) =>
      processes.map(({ id }, place): [number, Task[]] => {
        const part = quantity / 10;
        return [id, place ? [task(4 * part)] : [task(3 * part), task(2 * part)]];
      }),
    ),
  );
});

export const tasksFor = ({ company }: PageRequest, { id }: Process): Task[] => tasksOf(company).get(id)!;

export const givenOut = (request: PageRequest, process: Process): number =>
  tasksFor(request, process).reduce((sum, { quantity }) => sum + quantity, 0);

const centreOf = (machine: Machine) => centres.find(({ id }) => id === machine.centre)!.title;

export const pages: Pages = {
  'sysn/view/produce/Pages/WorkCenter/WorkCenterSelectList.ashx': listPage<(typeof centres)[number]>({
    title: '选择工作中心',
    rows: () => centres,
    search: ({ title }) => [title],
    columns: [
      { dbname: 'ID', value: ({ id }) => id },
      { dbname: 'title', caption: '工作中心名称', value: ({ title }) => title },
      {
        dbname: 'machines',
        caption: '设备',
        value: ({ id }) =>
          machines
            .filter(({ centre }) => centre === id)
            .map(({ title }) => title)
            .join('、'),
      },
    ],
  }),
  'sysn/view/producev2/Machine/MobileMachineChooseList.ashx': listPage<Machine>({
    title: '选择设备',
    rows: ({ query }) => {
      const centre = Number(query.get('WCID'));
      return machines.filter((machine) => !centre || machine.centre === centre);
    },
    search: (machine) => [machine.title, machineCode(machine)],
    columns: [
      { dbname: 'title', caption: '主题', value: ({ title }) => title },
      { dbname: 'code', caption: '设备编号', value: machineCode },
      { dbname: 'centre', caption: '工作中心', value: centreOf },
      { dbname: 'ID', value: ({ id }) => id },
    ],
  }),
};

export const english = {
  选择工作中心: 'Select a work centre',
  工作中心名称: 'Work centre name',
  工作中心: 'Work centre',
  选择设备: 'Select a machine',
  设备编号: 'Machine number',
  设备: 'Machine',
};
