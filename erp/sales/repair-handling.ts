/**
 * The form on which a repair order is handled: `/?open=sysa/mobilephone/salesManage/repair/DealWith.asp?repID=18`. Each
 * step passes it on to the next one, with the parts that it took.
 */
import type { Field, Group, PageDocument } from '../../src/shell/page-document.ts';
import type { Company } from '../company/company.ts';
import type { Repair } from '../company/sales.ts';
import { answer, callback, form, message } from '../framework/answers.ts';
import * as field from '../framework/fields.ts';
import { readonly, required } from '../framework/fields.ts';
import { type Page, type PageRequest, type Pages, refuse } from '../framework/page.ts';
import { records } from '../framework/records.ts';
import { askForApprover, older } from '../finance/older-forms.ts';

interface Part {
  id: number;
  title: string;
  quantity: number;
  unit: string;
  isChosen: boolean;
}

const newParts = (): Part[] => [
  { id: 1, title: '密封圈', quantity: 2, unit: '个', isChosen: true },
  { id: 2, title: '深沟球轴承', quantity: 1, unit: '套', isChosen: false },
  { id: 3, title: '滤网', quantity: 1, unit: '片', isChosen: false },
];
const partsInRepairs = records(() => new Map<Repair, Part[]>());

function orderOf(request: PageRequest) {
  const repair = request.named(request.company.sales.repairs, 'repID') ?? refuse('该维修单已被删除');
  const known = partsInRepairs(request.company);
  if (!known.has(repair)) known.set(repair, newParts());
  return { repair, parts: known.get(repair)! };
}

const steps = ['上门检测', '更换配件', '验收'];

/** Who does a step. */
const engineersFor = ({ staff }: Company, step = 0) =>
  field.options(staff.slice(step * 3, step * 3 + 3).map(({ id, name }) => ({ id, title: name })));

const engineerField = (company: Company, step?: number) =>
  field.select('engineer', '下级处理人', '', engineersFor(company, step), required);

/** What is left to do is chosen; after the last step there is nothing. */
const nextSteps = ({ company }: PageRequest, { state }: Repair): Field[] =>
  state === '已完成'
    ? [field.text('NextNodetxt', '下级节点', '', { remark: '<b>流程已结束</b>，无需选择下级节点' })]
    : [
        field.field('selectcheckbox', 'NextNode', '下级节点', '', {
          source: { options: field.choices(steps) },
          action: 'sys.bill.action.callback.click:NextNode',
          ...required,
        }),
        engineerField(company),
      ];

const partsField = (parts: Part[]): Field => ({
  id: 'parts',
  type: 'listview',
  source: {
    type: 'table',
    table: {
      rows: parts
        .filter(({ isChosen }) => isChosen)
        .map(({ title, quantity, unit }) => [title, quantity, unit]),
    },
  },
});

function open(request: PageRequest): PageDocument {
  const { repair, parts } = orderOf(request);
  const list: Group = field.group('listInfo', '新增配件', [
    partsField(parts),
    { id: 'more', url: `DealProList.asp?repID=${repair.id}` },
  ]);
  return form(request, {
    id: 'sysamobilephonesalesManagerepairDealWith_bill',
    uitype: 'bill.repair.dealWith',
    title: '维修单处理',
    groups: [
      field.group('base', '基本信息', [
        field.text('title', '维修主题', repair.title, readonly),
        field.text('fault', '故障描述', repair.fault, readonly),
      ]),
      field.group('deal', '处理信息', [
        field.lines('result', '处理结果', '', required),
        ...nextSteps(request, repair),
      ]),
      list,
    ],
    tools: [{ caption: '保存', cmdkey: 'bill.dosave', url: `DealWith.asp?repID=${repair.id}&act=save` }],
  });
}

function save(request: PageRequest): PageDocument {
  const { repair } = orderOf(request);
  const chosen = request.text('NextNode').split(',').map(Number);
  const isLast = repair.state === '已完成' || chosen.includes(steps.length);
  if (isLast && repair.state !== '已完成' && !request.text('approver')) return askForApprover(request);
  repair.state = isLast ? '已完成' : '维修中';
  repair.engineer =
    request.company.staff.find(({ id }) => id === request.number('engineer')) ?? repair.engineer;
  return message(request, '保存成功', { target: 'close' });
}

const handling: Page = (request) => {
  if (request.command === 'SYSBillFieldCallBack') {
    const step = Number(request.text('NextNode').split(',')[0]) - 1;
    const made = engineerField(request.company, Math.max(0, step));
    return older(
      callback(request, { newbill: { groups: [{ fields: [] }, { fields: [{ ...made, id: 'engineer' }] }] } }),
    );
  }
  return older(request.query.get('act') ? save(request) : open(request));
};

const refresh: Page = (request) =>
  older(
    form(request, { title: '', groups: [field.group('listInfo', '', [partsField(orderOf(request).parts)])] }),
  );

/** All parts: those with a tick are used. */
const partList: Page = (request) => {
  const { repair, parts } = orderOf(request);
  const part = parts.find(({ id }) => id === Number(request.query.get('part')));
  if (request.has('checked')) {
    for (const one of part ? [part] : parts) one.isChosen = request.number('checked') === 1;
    return message(request, '保存成功');
  }
  if (part && request.has('newNum')) {
    part.quantity = request.number('newNum');
    return message(request, '保存成功');
  }
  const address = `DealProList.asp?repID=${repair.id}`;
  if (request.command !== 'refresh') {
    const report = {
      id: 'sysamobilephonesalesmanagerepairdealprolist_list',
      caption: '配件明细',
      title: '配件明细',
      tools: [{ caption: '确定', action: '_bill_refresh' }],
    };
    return answer(request, { model: 'report', action: 'init', report });
  }
  const url = `${address}&part={@id}`;
  const table = {
    cols: ['id', 'checked', 'title', 'num', 'unit'].map((id) => ({ id })),
    rows: parts.map(({ id, isChosen, title, quantity, unit }) => [
      id,
      Number(isChosen),
      title,
      quantity,
      unit,
    ]),
    layout: {
      fields: [
        { text: '{@checked}', url },
        { text: '{@title}' },
        {},
        {},
        {},
        { text: '{@num}', url },
        { text: '{@unit}' },
      ],
    },
  };
  return answer(request, { model: 'report', source: { type: 'table', table } });
};

const folder = 'sysa/mobilephone/salesManage/repair/';

export const pages: Pages = {
  [`${folder}DealWith.asp`]: handling,
  [`${folder}DealWith_refresh.asp`]: refresh,
  [`${folder}DealProList.asp`]: partList,
};

export const english = {
  维修单处理: 'Handle the repair order',
  处理信息: 'What was done',
  新增配件: 'Parts',
  配件明细: 'Lines of parts',
  下级节点: 'Next step',
  下级处理人: 'Passed on to',
  上门检测: 'Inspection',
  更换配件: 'Replacement of parts',
};
