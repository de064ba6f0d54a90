/** An application: the form on which it is written, what is shown of it, and the decision about it. */
import type { CallbackRecord, Group } from '../../src/shell/page-document.ts';
import { now } from '../company/dates.ts';
import { callback, changes, form, saveButton } from '../framework/answers.ts';
import * as field from '../framework/fields.ts';
import { readonly, required, tells } from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { type Page, type PageRequest, type Pages, refuse } from '../framework/page.ts';
import type { Entry } from '../home/home.ts';
import { folder } from './application-lists.ts';
import {
  type Application,
  applications,
  daysOf,
  FIELD_WORK,
  HOURS,
  kinds,
  LEAVE,
  leaveKinds,
} from './requests.ts';

// Writing one

const shownIf = (isShown: boolean) =>
  ({ visible: isShown, nshow: isShown, notnull: isShown ? 1 : 0 }) as const;

function groupsOf(request: PageRequest): Group[] {
  const kind = request.number('ApplyType') || 0;
  const [start, end] = [request.text('StartDate'), request.text('EndDate')];
  const hours = daysOf({ start, end }) * HOURS;
  return [
    field.group('base', '申请信息', [
      field.text('ApplyUser', '申请人', request.company.user.name, readonly),
      field.select('ApplyType', '申请类型', kind, field.options(kinds), {
        ...required,
        ...tells('KindChanged'),
      }),
      field.select(
        'LeaveKind',
        '请假类型',
        request.text('LeaveKind'),
        field.choices(leaveKinds),
        shownIf(kind === LEAVE),
      ),
      field.text('Place', '外勤地点', request.text('Place'), shownIf(kind === FIELD_WORK)),
      field.date('StartDate', '开始日期', start, { ...required, ...tells('DatesChanged') }),
      field.date('EndDate', '结束日期', end, { ...required, ...tells('DatesChanged') }),
      field.text('Whenlong', '时长', hours || '', { ...readonly, defvalue: hours || '', unit: '小时' }),
      field.lines('Reason', '事由', request.text('Reason')),
    ]),
  ];
}

const changed = (request: PageRequest): CallbackRecord =>
  changes(groupsOf(request), request.event === 'KindChanged' ? ['LeaveKind', 'Place'] : ['Whenlong']);

/** What an earlier choice of another kind has left doesn't count. */
function detailOf(request: PageRequest, kind: number): string {
  if (kind === LEAVE) return leaveKinds[request.number('LeaveKind') - 1] ?? '';
  return kind === FIELD_WORK ? request.text('Place') : '';
}

const askForApprovers = ({ company }: PageRequest): CallbackRecord => ({
  newbill: {
    layers: [
      {
        title: '选择审批人',
        groups: [
          {
            fields: [
              field.select(
                'approvers',
                '审批人',
                '',
                field.options(company.managers.map(({ id, name }) => ({ id, title: name }))),
              ),
            ],
          },
        ],
        commandbuttons: [saveButton('提交')],
      },
    ],
  },
});

const write = formPage({
  open: (request) => ({ title: '考勤申请', groups: groupsOf(request) }),
  changed,
  save(request) {
    const { company } = request;
    const [start, end, kind] = [
      request.text('StartDate'),
      request.text('EndDate'),
      request.number('ApplyType'),
    ];
    if (!kind) refuse('请选择申请类型');
    if (!daysOf({ start, end })) refuse('请选择正确的日期');
    const approver = company.managers.find(({ id }) => id === request.number('approvers'));
    if (!approver) return askForApprovers(request);
    const known = applications(company);
    known.unshift({
      id: known.length + 1,
      by: company.user,
      kind,
      detail: detailOf(request, kind),
      start,
      end,
      reason: request.text('Reason'),
      created: now(),
      state: '待审批',
      approver,
      decisions: [],
    });
    return '提交成功';
  },
});

// Reading one

const records = ({ decisions, approver, state }: Application): Group => ({
  dbname: 'records',
  title: '审批记录',
  visible: true,
  fields: [
    {
      dbname: 'list',
      uitype: 'listview',
      listview: {
        id: 'records',
        headers: ['time', 'level', 'post', 'name', 'result', 'opinion'].map((dbname) => ({ dbname })),
        rows:
          state === '待审批'
            ? [['', '1', approver.post, approver.name, state, '']]
            : decisions.map(({ time, by, result, opinion }) => [
                time,
                '1',
                by.post,
                by.name,
                result,
                opinion,
              ]),
      },
    },
  ],
});

const details = (request: PageRequest, one: Application) =>
  form(request, {
    title: '申请详情',
    groups: [
      field.group('base', '申请信息', [
        field.text('Title', '主题', `${one.by.name}提交的${kinds[one.kind - 1]!.title}申请`),
        field.text('CreateDate', '创建时间', one.created),
        field.link('ApplyUser', '申请人', { id: one.by.id, title: one.by.name }, ''),
        field.select('ApplyType', '申请类型', one.kind, field.options(kinds)),
        field.text('StartDate', '开始日期', one.start),
        field.text('EndDate', '结束日期', one.end),
        field.text('Whenlong', '时长', daysOf(one) * HOURS, { unit: '小时' }),
        field.text('PApprovalStatus', '状态', one.state),
        field.formatted('Remarks', '事由', `<p>${one.detail} ${one.reason}</p>`),
      ]),
      records(one),
    ],
    cmdbuttons:
      one.state === '待审批'
        ? [
            { dbname: 'bill.approve', title: '审批', ico: 'approve' },
            { dbname: 'bill.dodelete', title: '删除', ico: 'delete' },
          ]
        : [],
  });

const APPROVE = 'sdk_sys_ApproveCallBack';

const decision = () => ({
  title: '审批执行',
  groups: [
    field.group('base', '审批信息', [
      field.field('radioboxs', 'result', '审批结果', 1, {
        source: { options: field.choices(['通过', '不通过']) },
      }),
      field.lines('opinion', '审批意见', ''),
    ]),
  ],
  tools: [saveButton()],
});

const decide = formPage({
  open: decision,
  others: { [APPROVE]: decision },
  save(request) {
    const one = request.named(applications(request.company)) ?? refuse('该申请已被删除');
    if (one.state !== '待审批') refuse('该申请已审批');
    one.state = request.number('result') === 1 ? '审批通过' : '审批未通过';
    one.decisions.push({
      time: now(),
      by: one.approver,
      result: one.state,
      opinion: request.text('opinion'),
    });
    return '审批成功';
  },
});

const application: Page = (request) => {
  const { company, query, command } = request;
  if (!query.has('ord')) return write(request);
  if (query.get('__sys_msgid') === APPROVE) return decide(request);
  const known = applications(company);
  const one = request.named(known) ?? refuse('该申请已被删除');
  if (command !== 'SysBillDelete') return details(request, one);
  known.splice(known.indexOf(one), 1);
  return callback(request, {});
};

export const pages: Pages = { [`${folder}AddApply.ashx`]: application };

export const entries: Entry[] = [{ title: '考勤申请', ico: 'attendance', url: `${folder}AddApply.ashx` }];

export const english = {
  考勤申请: 'Attendance request',
  申请信息: 'Request',
  申请类型: 'Kind',
  请假类型: 'Kind of leave',
  外勤地点: 'Place of work',
  结束日期: 'To',
  事由: 'Reason',
  审批信息: 'Decision',
  请选择申请类型: 'Please choose a kind',
  请选择正确的日期: 'Please choose the right dates',
  该申请已被删除: 'This request has been deleted',
  该申请已审批: 'This request has been decided about',
};
