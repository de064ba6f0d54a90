/** How far a phase of a project has come is reported. Once it is finished, the progress says so by itself. */
import type { Phase } from '../company/projects.ts';
import { day } from '../company/dates.ts';
import * as field from '../framework/fields.ts';
import { readonly, required, tells } from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { type PageRequest, type Pages, refuse } from '../framework/page.ts';

const phaseOf = (request: PageRequest): Phase =>
  request.named(request.named(request.company.projects)?.phases ?? [], 'phase') ?? refuse('该阶段已被删除');

const states = ['执行中', '已完成'];

/** The progress that was entered; it comes back when a stage isn't finished after all. */
const entered = new WeakMap<Phase, number>();

const groups = (phase: Phase, isFinished: boolean) => [
  field.group('base', '基本信息', [
    field.text('phase', '阶段名称', phase.name, readonly),
    field.field('datetimebox', 'date', '汇报时间', `${day(0)} 17:30`, {
      typejson: JSON.stringify({ dateui: 'dateMinute' }),
      ...required,
      ...tells('OnDateChange'),
    }),
    field.field('radioboxs', 'state', '执行状态', isFinished ? 2 : 1, {
      source: { options: field.choices(states) },
      ...tells('OnStateChange'),
    }),
  ]),
  field.group('progress', '执行进度', [
    field.number(
      'ExecutionProgress',
      '完成百分比',
      isFinished ? 100 : (entered.get(phase) ?? phase.progress),
      {
        max: 100,
        ...required,
        ...(isFinished && readonly),
      },
    ),
  ]),
];

export const pages: Pages = {
  'sysn/view/sales/pages/engineeringproject/project/ProjectStageReportAdd.ashx': formPage({
    open(request) {
      const phase = phaseOf(request);
      entered.delete(phase);
      return { title: '阶段汇报', groups: groups(phase, phase.progress === 100) };
    },
    held: phaseOf,
    changed(request, phase) {
      // Another time says nothing of the progress that was entered.
      if (request.event === 'OnDateChange') return undefined;
      const isFinished = request.number('state') === 2;
      if (isFinished) entered.set(phase, request.number('ExecutionProgress'));
      return { newbill: { groups: groups(phase, isFinished) } };
    },
    save(request, phase) {
      phase.progress = request.number('ExecutionProgress');
      return '汇报成功';
    },
  }),
};

export const english = {
  阶段汇报: 'Report on a phase',
  汇报时间: 'Reported at',
  完成百分比: 'Done in percent',
};
