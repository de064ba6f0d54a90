/** The page on which people share the wages of a process. */
import type { Field } from '../../src/shell/page-document.ts';
import type { Employee } from '../company/staff.ts';
import { call, places, run, saveButton } from '../framework/answers.ts';
import { carried, detailList, info, input, numeric, OpenLines, readList } from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { type PageRequest, type Pages, refuse } from '../framework/page.ts';
import { folder, steps } from './process-reports.ts';
import { agree, agreed, type Report, reportsOf, rules, type Sharing, workersNamed } from './reported-work.ts';

/**
 * Shows how the wages of a process are split among its workers, and stores the rule they choose.
 * Opening, changing the rule and saving all start from subject, which reads from the address whom
 * and what the wages concern. The table of shares is built from that by shares and ratio, while
 * saving takes the rule and the entries from the form, checks them and hands them to agree.
 */
interface Subject extends Sharing {
  process: number;
  /**
   * In the same order as entered: the worker at a place owns the entry at that place.
   */
  workers: Employee[];
}

const reportNamed = ({ company }: PageRequest, id: unknown): Report =>
  reportsOf(company).find((report) => report.id === Number(id)) ?? refuse('该汇报已被删除');

/** The address says what the wages are for: a report, or a process that is still to report. */
function subject(request: PageRequest): Subject {
  const { company, query } = request;
  if (query.has('flag')) {
    const report = reportNamed(request, query.get('flag'));
    // The report brings its workers, rule and entries along; its process is replaced by the bare
    // id.
    return { ...report, process: report.process.id };
  }
  const process = Number(query.get('wfpId'));
  const workers = workersNamed(company, query.get('cateIds') ?? '');
  return { process, workers, ...agreed(company, process, workers, Number(query.get('wsRole')) || 1) };
}

const EQUALLY = 1;
const BY_RATIO = 4;
const EACH_WHOLE = 5;
/** What is entered under each rule. */
const captions: Record<number, string | undefined> = {
  2: '能力系数',
  3: '工作时长（小时）',
  [BY_RATIO]: '分摊比例（%）',
};

/**
 * In percent. Four workers sharing equally get 25 each; entries of 1 and 3 give 25 and 75. If all
 * entries are 0, the sum is taken as 1, so the shares are 0 and not NaN. Under EACH_WHOLE they add
 * up to more than 100.
 */
function ratio({ rule, entered, workers }: Subject, place: number): number {
  if (rule === EQUALLY) return 100 / workers.length;
  if (rule === EACH_WHOLE) return 100;
  return (100 * entered[place]!) / (entered.reduce((sum, one) => sum + one, 0) || 1);
}

function shares(held: Subject, isDetail = false): Field {
  // Rules without a caption get no column for entries. Their ratio is shown at once, that of rules
  // 2 and 3 only in the details, and under BY_RATIO the entries themselves are the shares.
  const caption = captions[held.rule];
  const lines = held.workers.map((worker, place) => ({ ...worker, place }));
  return detailList<(typeof lines)[number]>(
    'shares',
    '分摊明细',
    [
      carried('ID', ({ id }) => id),
      info('worker', '生产人员', ({ name }) => name),
      ...(caption
        ? [input<(typeof lines)[number]>('entered', caption, ({ place }) => held.entered[place], numeric)]
        : []),
      // What is entered changes it.
      ...((caption && !isDetail) || held.rule === BY_RATIO
        ? []
        : [
            info<(typeof lines)[number]>('ratio', '分摊比例（%）', ({ place }) =>
              ratio(held, place).toFixed(places.rate / 2),
            ),
          ]),
    ],
    new OpenLines('', lines),
  );
}

const shareGroup = (held: Subject, isDetail?: boolean) =>
  field.group('shareGroup', '分摊明细', [shares(held, isDetail)]);

const sharing = formPage({
  open(request) {
    const held = subject(request);
    // Its presence is enough, whatever its value.
    const isDetail = request.query.has('isDetail');
    const process = steps(request).find(({ process }) => process.id === held.process)?.process;
    return {
      title: '工资分摊规则',
      ...(isDetail && { uistate: 'details' }),
      tools: isDetail ? [] : [saveButton()],
      groups: [
        field.group('base', '分摊规则', [
          field.text('process', '工序', process?.title ?? '', field.readonly),
          field.select('WageShareRole', '工资分摊', held.rule, field.choices(rules), {
            ...field.tells('OnWageShareRoleChange'),
            ...(isDetail && field.readonly),
          }),
        ]),
        shareGroup(held, isDetail),
      ],
    };
  },
  // The names must be those of the group and its list in open. Both are built by shareGroup, so
  // the table looks the same after a change.
  changed: (request) => ({
    layouts: [
      { dbname: 'shareGroup', visible: true, fields: [{ dbname: 'shares', nshow: true, updated: true }] },
    ],
    newbill: { groups: [shareGroup(subject(request))] },
  }),
  save(request) {
    const { process, workers } = subject(request);
    const rule = request.number('WageShareRole');
    // Rows without an entry, as under rules 1 and 5, count as 0.
    const entered = readList(request.text('shares')).map((row) => Number(row.entered ?? 0));
    // Written as a negation so that NaN, from a text that is no number, is refused along with 0
    // and less.
    if (captions[rule] && entered.some((one) => !(one > 0))) refuse(`请填写${captions[rule]}`);
    const sum = entered.reduce((total, one) => total + one, 0);
    // Leaves room for rounding: three times 33.33 makes 99.99 and passes, three times 33 is
    // refused.
    if (rule === BY_RATIO && Math.abs(sum - 100) > 0.1) refuse('分摊比例之和必须为100%');
    agree(request.company, process, workers, { rule, entered });
    // The message carries the rule to whoever listens for it, and is sent before the page closes.
    return run(
      request,
      call('ui.toast', '保存成功'),
      call('app.sendMessage', 'updatewagesharerolecallback', rule),
      call('ui.close'),
    );
  },
});

export const pages: Pages = {
  [`${folder}ProcessReportWageShareRole_Mobile.ashx`]: sharing,
};

export const english = {
  工资分摊规则: 'Wage sharing rule',
  分摊规则: 'Rule',
  平分: 'Equally',
  按能力系数: 'By ability',
  按工作时长: 'By working time',
  手动填写比例: 'By ratio',
  每个人按总价: 'The whole for each',
  能力系数: 'Coefficient',
  '工作时长（小时）': 'Working time (hours)',
  '分摊比例（%）': 'Share (%)',
  '分摊比例之和必须为100%': 'The shares must add up to 100%',
};
