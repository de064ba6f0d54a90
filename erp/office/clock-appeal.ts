/** An employee who forgot to clock in, or came late for a reason, appeals the time. */
import { day } from '../company/dates.ts';
import type { Employee } from '../company/staff.ts';
import * as field from '../framework/fields.ts';
import { readonly, required } from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { type PageRequest, type Pages, refuse } from '../framework/page.ts';
import { records } from '../framework/records.ts';
import type { Entry } from '../home/home.ts';

const address = 'sysn/view/attendance/myattendance/AddAppeal.ashx';

/** The days that have been appealed. */
const appeals = records(() => new Set<string>());

/** Managers decide about them. */
const handlers = ({ company: { staff, user } }: PageRequest): Employee[] =>
  staff.filter((one) => one !== user && one.post.includes('经理')).slice(0, 2);

const appealForm = formPage({
  open(request) {
    const date = day(-1);
    const managers = handlers(request);
    return {
      title: '考勤申诉',
      groups: [
        field.group('base', '申诉信息', [
          field.text('isDefaultUser', '默认处理人', 1, readonly),
          field.text('UserName', '申诉人', request.company.user.name, readonly),
          field.composite(
            '',
            '考勤时间',
            [
              field.hidden('FirstTime', ''),
              { ...field.hidden('AppealBeginDate', ''), defvalue: `${date} 08:47` },
              { ...field.hidden('AppealEndDate', ''), defvalue: '17:32' },
            ],
            { formathtml: '<span>@ClockTimeTxt</span><b>@AppealBeginDate</b> — <b>@AppealEndDate</b>' },
          ),
          field.composite('Handlers', '处理人', [
            field.field('linkbox', 'DisposeUser', '处理人', managers.map(({ id }) => id).join(), {
              ...readonly,
              source: { options: managers.map(({ id, name }) => ({ n: name, v: id })) },
            }),
          ]),
          field.lines('Reason', '申诉原因', '', required),
        ]),
      ],
    };
  },
  save(request) {
    const known = appeals(request.company);
    if (!request.text('Reason')) refuse('请填写申诉原因');
    if (known.has(day(-1))) refuse('该考勤时间已申诉');
    known.add(day(-1));
    return '提交成功';
  },
});

export const pages: Pages = { [address]: appealForm };

export const entries: Entry[] = [{ title: '考勤申诉', ico: 'attendance', url: address }];

export const english = {
  考勤申诉: 'Appeal of a clock time',
  申诉信息: 'Appeal',
  默认处理人: 'Usual handler',
  申诉人: 'Employee',
  考勤时间: 'Clock times',
  处理人: 'Handlers',
  申诉原因: 'Reason',
  请填写申诉原因: 'Please say why',
  该考勤时间已申诉: 'This time has been appealed already',
};
