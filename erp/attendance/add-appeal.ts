/** An employee who forgot to clock in, or came late for a reason, appeals the time. */
import { day, now } from '../company/dates.ts';
import * as field from '../framework/fields.ts';
import { readonly, required } from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { type PageRequest, type Pages, refuse } from '../framework/page.ts';
import type { Entry } from '../home/home.ts';
import { appeals } from './requests.ts';

const address = 'sysn/view/attendance/myattendance/AddAppeal.ashx';

/** Managers decide about appeals. */
const handlers = ({ company: { managers, user } }: PageRequest) =>
  managers.filter((one) => one !== user).slice(0, 2);

const due = () => `${day(-1)} 08:30`;

const appealForm = formPage({
  open(request) {
    const options = handlers(request).map(({ id, name }) => ({ n: name, v: id }));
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
              { ...field.hidden('AppealBeginDate', ''), defvalue: `${day(-1)} 08:47` },
              { ...field.hidden('AppealEndDate', ''), defvalue: '17:32' },
            ],
            { formathtml: '<span>@ClockTimeTxt</span><b>@AppealBeginDate</b> — <b>@AppealEndDate</b>' },
          ),
          field.composite('Handlers', '处理人', [
            field.field('linkbox', 'DisposeUser', '处理人', options.map(({ v }) => v).join(), {
              ...readonly,
              source: { options },
            }),
          ]),
          field.lines('Reason', '申诉原因', '', required),
        ]),
      ],
    };
  },
  save(request) {
    const { company } = request;
    const text = request.text('Reason') || refuse('请填写申诉原因');
    const known = appeals(company);
    if (known.some((one) => one.by === company.user && one.due === due())) refuse('该考勤时间已申诉');
    known.unshift({
      id: Math.max(0, ...known.map(({ id }) => id)) + 1,
      by: company.user,
      due: due(),
      text,
      created: now(),
      result: '',
      remark: '',
    });
    return '提交成功';
  },
});

export const pages: Pages = { [address]: appealForm };

export const entries: Entry[] = [{ title: '考勤申诉', ico: 'notice', url: address }];

export const english = {
  考勤申诉: 'New complaint',
  默认处理人: 'Usual handler',
  考勤时间: 'Clock times',
  申诉原因: 'Reason',
  请填写申诉原因: 'Please say why',
  该考勤时间已申诉: 'You have complained about this time already',
};
