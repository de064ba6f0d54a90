/** How the money of a new contract comes in instalments: by its amount, or by the progress of the work. */
import { day } from '../company/dates.ts';
import { call, places, run } from '../framework/answers.ts';
import { carried, detailList, input, openedForm, OpenLines, readList } from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import { readonly, tells } from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { type PageRequest, type Pages, refuse } from '../framework/page.ts';
import type { OpenContract } from './contract-lines.ts';

/**
 * An id is enough, because the input columns start out empty. What the user enters is read from
 * the posted list on saving and never kept in this type.
 */
interface Instalment {
  id: number;
}

/**
 * The other way, by amount, is 1. These numbers are the options of `PlanStageType`, and less one
 * they are the places of the two groups in the form.
 */
const BY_PROGRESS = 2;
/**
 * Lets the client recalculate when a cell changes; the call names the column and the number of
 * decimals for money.
 */
const computes = (dbname: string) => tells(`client:HandleFieldFormul("${dbname}",${places.money})`);
const empty = () => '';
/**
 * The order matters as well as the values: a template's first share falls due at the first step,
 * its second at the second.
 */
const steps = [
  { n: '合同签订', v: -1 },
  { n: '发货', v: 1 },
  { n: '验收', v: 2 },
];

/**
 * `save` reads `PayPlanMoney` and `PlanDate` back by these names.
 */
const byAmount = [
  carried<Instalment>('Id', ({ id }) => id),
  carried<Instalment>('Contract', () => 0),
  carried<Instalment>('Inx', ({ id }) => id),
  input<Instalment>('PayPlanMoney', '回款金额', empty, {
    uitype: 'moneybox',
    dbtype: 'money',
    numbit: places.money,
    ...computes('PayPlanMoney'),
  }),
  input<Instalment>('PayPercentage', '回款比例(%)', empty, {
    uitype: 'ratebitbox',
    ...computes('PayPercentage'),
  }),
  input<Instalment>('PlanDate', '计划日期', empty, { uitype: 'datebox', type: 'date' }),
  input<Instalment>('Intro', '备注', empty),
];

/**
 * `instalmentsOf` fills its rows by position, so a column moved or added here needs the same
 * change there. `save` reads `PaybackRatio` and `FkDays`.
 */
const byProgress = [
  carried<Instalment>('Inx', ({ id }) => id),
  input<Instalment>('ExcuteStep', '执行步骤', empty, { uitype: 'selectbox', source: { options: steps } }),
  carried<Instalment>('StageType', () => 1),
  input<Instalment>('PaybackRatio', '回款比例(%)', empty, { uitype: 'ratebitbox' }),
  input<Instalment>('FkDays', '账期(天)', empty, { uitype: 'intbox' }),
];

/** The shares of usual ways to pay, with the steps at which they are due. */
const templates = [
  { id: 1, title: '三三四', shares: [30, 30, 40] },
  { id: 2, title: '验收后付清', shares: [10, 90] },
];

/** A template brings its instalments. */
function instalmentsOf(template: number) {
  const field = detailList('paybacklist2', '回款期次', byProgress, new OpenLines<Instalment>('', []));
  // An unknown template, or none, gives no shares and so an empty list.
  const { shares = [] } = templates.find(({ id }) => id === template) ?? {};
  // Cells in the order of `byProgress`: number, step, stage type, share in percent, days to pay.
  // Template 1 gives [1, -1, 1, 30, 30], [2, 1, 1, 30, 30] and [3, 2, 1, 40, 30]. A template must
  // not have more shares than there are steps.
  field.listview!.rows = shares.map((share, place) => [place + 1, steps[place]!.v, 1, share, 30]);
  return field;
}

/**
 * The contract is still an open form of its own, found by the `sign` in the address; the
 * instalments are stored on it.
 */
const openContract = (request: PageRequest) =>
  openedForm<OpenContract>(request, request.query.get('sign') ?? '');

const planPage = formPage({
  open({ query }) {
    const money = Number(query.get('money'));
    // A type that is missing, 0 or not a number falls back to 1, by amount.
    const type = Number(query.get('type')) || 1;
    const ways = [
      { n: '按合同分期', v: 1 },
      { n: '按执行进度分期', v: BY_PROGRESS },
    ];
    // Must stand in the same order as `ways`: the place gives each list its title, its group name
    // and the type for which it is visible.
    const lists = [
      { name: 'paybacklist', columns: byAmount },
      { name: 'paybacklist2', columns: byProgress },
    ];
    return {
      title: '分期回款添加',
      groups: [
        field.group('base', '基本信息', [
          field.field('radioboxs', 'PlanStageType', '分期方式', type, { source: { options: ways } }),
          field.money('PayFPMoney', '可分配金额', money, readonly),
          field.money('SurpluspayFPMoney', '剩余金额', money, readonly),
          field.hidden('FKDays', 30),
        ]),
        ...lists.map(({ name, columns }, place) => ({
          ...field.group(`group${place + 1}`, ways[place]!.n, [
            place
              ? field.select('template', '分期模板', '', field.options(templates), tells('TemplateChange'))
              : field.select('interval', '间隔', 2, field.choices(['每年', '每月'])),
            {
              ...detailList(name, '回款期次', columns, new OpenLines<Instalment>('', [])),
              notnull: 0 as const,
            },
          ]),
          visible: type === place + 1,
        })),
      ],
    };
  },
  held: openContract,
  // Choosing a template sends back `group2` alone, the name that the group by progress has in
  // `open`, with the rows filled in.
  changed: (request) => ({
    newbill: { groups: [field.group('group2', '回款期次', [instalmentsOf(request.number('template'))])] },
  }),
  save(request, contract) {
    const type = request.number('PlanStageType');
    // Both lists are in the form, but the one that belongs to the chosen way is read.
    const list = readList(request.text(type === BY_PROGRESS ? 'paybacklist2' : 'paybacklist'));
    const money = request.number('PayFPMoney');
    // Rows by progress have no `PayPlanMoney` and add 0; the sum is compared for the other way
    // alone.
    const sum = list.reduce((total, { PayPlanMoney }) => total + Number(PayPlanMoney ?? 0), 0);
    // No rows at all, or rows whose cells are all empty, count as no instalments.
    if (!list.some((cells) => Object.values(cells).some(Boolean))) refuse('请添加回款期次');
    // The tolerance absorbs the rounding of floating-point sums: 0.1 + 0.2 is not exactly 0.3.
    if (type !== BY_PROGRESS && Math.abs(sum - money) > 0.001) refuse('回款金额与合同总额不一致');
    // Both ways end as a fraction and a due date. By progress, 30 percent becomes 0.3, due the
    // given number of days on; by amount, 300 of 1000 becomes 0.3 too, and an empty date becomes
    // `day(0)`.
    contract.instalments = list.map((cells) =>
      type === BY_PROGRESS
        ? { share: Number(cells.PaybackRatio) / 100, due: day(Number(cells.FkDays)) }
        : { share: Number(cells.PayPlanMoney) / money, due: cells.PlanDate || day(0) },
    );
    const saved = { dbname: 'paybackstagetype', value: type };
    // The chosen type is handed to `window.savestage` before the page closes.
    return run(request, call('ui.toast', '保存成功'), call('window.savestage', saved), call('ui.close'));
  },
});

export const pages: Pages = { 'sysn/view/sales/pages/contract/MobileContractPayback.ashx': planPage };

export const english = {
  分期回款添加: 'Instalments',
  分期方式: 'Instalments follow',
  新增期次: 'Add an instalment',
  回款第: 'Instalment',
  期: ' ',
  '分期回款计划总额：': 'Instalments in all:',
  '分期回款计划比例：': 'Shares in all:',
  百分比合计必须等于100: 'The shares must come to 100 %',
  '请输入0-100之间数值': 'Please enter a number from 0 to 100',
  '当前不存在需要分配的金额，无法增加新的回款期次！': 'There is nothing left to split',
  按合同分期: 'The contract',
  按执行进度分期: 'The progress',
  可分配金额: 'Amount to split',
  剩余金额: 'Left',
  回款期次: 'Instalments',
  回款金额: 'Amount',
  '回款比例(%)': 'Share (%)',
  计划日期: 'Planned on',
  执行步骤: 'Step',
  '账期(天)': 'Days to pay',
  合同签订: 'Signed',
  发货: 'Delivery',
  验收: 'Acceptance',
  间隔: 'Every',
  分期模板: 'Template',
  三三四: '30, 30 and 40 %',
  验收后付清: 'All after the acceptance',
  每年: 'Year',
  每月: 'Month',
  请添加回款期次: 'Please add instalments',
  回款金额与合同总额不一致: 'The instalments do not add up to the contract',
};
