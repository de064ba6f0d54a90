/** Reports of work, to read, and to check several at once. The list of reported work leads to both. */
import { call, form, places, run } from '../framework/answers.ts';
import { carried, info, listToRead } from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { inMarkup } from '../framework/language.ts';
import { type Page, type PageRequest, type Pages, refuse } from '../framework/page.ts';
import { folder, steps } from './process-reports.ts';
import { type Report, reportsOf, rules } from './reported-work.ts';

/** Who has done the work stands over the rest. */
const heading = { mobileui: { hidetitle: 1 } };

const details: Page = (request) => {
  const step = steps(request).find(({ process }) => process.id === Number(request.query.get('process')));
  if (!step) return refuse('请选择工序');
  const { order, process } = step;
  const amount = (quantity: number) => quantity.toFixed(places.number) + order.product.unit;
  return form(request, {
    title: '工序汇报详情',
    uistate: 'details',
    value: process.id,
    groups: [
      field.group('base', '汇报信息', [
        field.text('workassignTitle', '派工单', order.code),
        field.text('product', '生产产品', order.product.title),
        field.text('process', '工序', process.title),
        field.text('good', '合格数量', amount(process.good)),
      ]),
      field.group('reports', '汇报明细', [
        listToRead<Report>(
          'ProcessInfoLvw',
          [
            info('workers', '生产人员', ({ workers }) => workers.map(({ name }) => name).join('、'), heading),
            info('date', '完成日期', ({ date }) => date),
            info('hgNum', '合格数量', ({ good }) => amount(good)),
            info('fgNum', '返工数量', ({ rework }) => amount(rework)),
            info('bfNum', '报废数量', ({ scrap }) => amount(scrap)),
            info('share', '工资分摊', ({ rule, workers }) =>
              workers.length > 1
                ? `<u onclick="gotoWageSharePage(this)">${inMarkup(request, rules[rule - 1]!)}</u>`
                : '',
            ),
            info('state', '状态', ({ isChecked }) => (isChecked ? '已审核' : '待审核')),
            carried('WageShareRole', ({ rule }) => rule),
            carried('WageShareRole_Flag', ({ id }) => id),
          ],
          reportsOf(request.company).filter((report) => report.process === process),
        ),
      ]),
    ],
  });
};

const toCheck = ({ company, query }: PageRequest): Report[] => {
  const processes = (query.get('processes') ?? '').split(',').map(Number);
  return reportsOf(company).filter(({ process, isChecked }) => processes.includes(process.id) && !isChecked);
};

const check = formPage({
  open(request) {
    const reports = toCheck(request);
    if (!reports.length) refuse('没有待审核的汇报');
    const titles = reports.map(({ process, good }) => `${process.title}（${good}）`);
    return {
      title: '汇报审核',
      groups: [
        field.group('base', '汇报信息', [
          field.lines('reports', '汇报', titles.join('\n'), field.readonly),
          field.lines('intro', '审核意见', ''),
        ]),
      ],
    };
  },
  save(request) {
    for (const report of toCheck(request)) report.isChecked = true;
    return run(
      request,
      call('ui.toast', '审核成功'),
      call('app.RefreshPage'),
      call('app.closeWindowForServer'),
    );
  },
});

/** Opens the check of all reports about the processes that are ticked on a list. */
export const openCheck = (request: PageRequest) => {
  const processes = request.json<number[]>('__SelectKeyValues') ?? [];
  return run(
    request,
    call('app.OpenUrl', `${folder}ProcessReportCheckBatch.ashx?processes=${processes.join(',')}`),
  );
};

export const pages: Pages = {
  [`${folder}ProcessReportDetail_Mobile.ashx`]: details,
  [`${folder}ProcessReportCheckBatch.ashx`]: check,
};

export const english = {
  工序汇报详情: 'Report details',
  待审核: 'to check',
  已审核: 'checked',
  没有待审核的汇报: 'There is nothing to check',
  汇报审核: 'Check reports',
  审核意见: 'Remarks',
  审核成功: 'Checked successfully',
  批量审核: 'Check several',
};
