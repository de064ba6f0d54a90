/** The workflows that a sales project may follow. Their phases are planned when one is chosen. */
import type { DocumentBody, Field, FieldOption } from '../../src/shell/page-document.ts';
import { answer } from '../framework/answers.ts';
import * as field from '../framework/fields.ts';
import { required } from '../framework/fields.ts';
import { type Page, type PageRequest, type Pages, refuse } from '../framework/page.ts';
import { records } from '../framework/records.ts';

/**
 * Shows the phases of a chosen workflow as a tree of form fields and takes the edited plan back.
 * One page does both: the SaveProcNodesData command sends the posted values to take, and any other
 * request gets the fields from fieldsOf. The two are tied by order alone, as a posted entry
 * belongs to the phase at the same place, parents before their children. Values are checked as a
 * whole before they are written into the phases.
 */
interface Phase {
  name: string;
  days: number;
  budget: number;
  /** The number of the employee. */
  keeper: number;
  note: string;
  phases: Phase[];
}

interface Workflow {
  id: number;
  title: string;
  phases: Phase[];
}

/**
 * The budget starts at 800 a day, so 5 days give 4000, and keeper 0 means that nobody is named
 * yet. A parent's days are given separately and not summed from the phases below it.
 */
const plan = (name: string, days: number, ...phases: Phase[]): Phase => ({
  name,
  days,
  budget: days * 800,
  keeper: 0,
  note: '',
  phases,
});

const workflows = records((): Workflow[] => [
  {
    id: 1,
    title: '标准流程',
    phases: [
      plan('需求确认', 5, plan('现场勘查', 2), plan('技术方案', 3)),
      plan('商务谈判', 7),
      plan('合同签订', 3),
    ],
  },
  { id: 2, title: '简易流程', phases: [plan('报价', 2), plan('合同签订', 1)] },
]);

/**
 * Value 0 is free for "no workflow" because the ids start at 1.
 */
export const workflowOptions = ({ company }: PageRequest): FieldOption[] => [
  { n: '不需要流程', v: 0 },
  ...field.options(workflows(company)),
];

/** The client reads the options out of the value. */
const choice = (dbname: string, title: string, value: number, options: FieldOption[]): Field =>
  field.field('select', dbname, title, options.map(({ n, v }) => `${v}=${n}`).join('|'), {
    text: '',
    defvalue: value,
  });

/**
 * Calls itself for the phases below, and leaves the Childs list out where there are none.
 */
function fieldsOf(request: PageRequest, { name, days, budget, keeper, note, phases }: Phase): unknown[] {
  const { managers } = request.company;
  return [
    field.text('Name', '阶段名称', name),
    field.number('Timeproject', '计划工期', days, { ...required, unit: '天' }),
    field.money('Budgetmoney', '预算金额', budget),
    choice(
      'Cateid',
      '负责人',
      keeper,
      managers.map(({ id, name }) => ({ n: name, v: id })),
    ),
    field.lines('Intro', '备注', note),
    ...(phases.length
      ? [{ dbname: 'Childs', uitype: 'list', value: phases.map((phase) => fieldsOf(request, phase)) }]
      : []),
  ];
}

type Saved = Record<'Timeproject' | 'Budgetmoney' | 'Cateid' | 'Intro', string>;

/** Takes what was planned: each phase, followed by those below it. */
function take({ phases }: Workflow, saved: Saved[]): string {
  // Flattens two levels only. The first workflow gives five entries: its first phase, the two
  // below that, then the other two.
  const all = phases.flatMap((phase) => [phase, ...phase.phases]);
  // Must come before the pairing by place, which relies on every phase having an entry.
  if (all.length !== saved.length) return '项目流程已变更，请重新打开后再操作';
  const planned = new Map(all.map((phase, place) => [phase, saved[place]!]));
  const days = (phase: Phase) => Number(planned.get(phase)!.Timeproject);
  // Compares the newly posted days, not the stored ones. Phases of 2 and 4 days below one of 5 are
  // refused, while 2 and 3 just fit.
  const late = phases.find((phase) => phase.phases.reduce((sum, one) => sum + days(one), 0) > days(phase));
  if (late) return `子阶段的工期超出计划工期：${late.name}`;
  // Writing starts only after both checks, so a refused plan leaves the phases as they were.
  for (const [phase, { Timeproject, Budgetmoney, Cateid, Intro }] of planned) {
    const numbers = { days: Number(Timeproject), budget: Number(Budgetmoney), keeper: Number(Cateid) };
    Object.assign(phase, { ...numbers, note: Intro });
  }
  return 'OK';
}

const phasesPage: Page = (request) => {
  const workflow = request.named(workflows(request.company), 'ProcId') ?? refuse('该项目流程已被删除');
  const saves = request.command === 'SaveProcNodesData';
  // A save without a body counts as an empty list and fails the comparison of lengths in take.
  const json = saves
    ? take(workflow, request.json<Saved[]>() ?? [])
    : workflow.phases.map((phase) => fieldsOf(request, phase));
  return answer(request, { json } as DocumentBody);
};

export const pages: Pages = {
  'sysn/uview/sales/Pages/Chance/ProcNodesBakHandle.ashx': phasesPage,
};

export const english = {
  不需要流程: 'No workflow',
  标准流程: 'Standard',
  简易流程: 'Short',
  需求确认: 'Requirements',
  现场勘查: 'Visit to the site',
  技术方案: 'Technical proposal',
  计划工期: 'Planned time',
  预算金额: 'Budget',
  子阶段的工期超出计划工期: 'The phases below take longer than planned',
  项目流程已变更: 'The workflow has changed',
  该项目流程已被删除: 'This workflow has been deleted',
};
