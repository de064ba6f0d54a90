/**
 * What employees have talked about with a customer: calls and messages that they import from their phones. The remark of
 * a customer's phone field says that it may be done, and whose record they belong to.
 */
import type { Talk } from '../company/talks.ts';
import { message } from '../framework/answers.ts';
import { listPage } from '../framework/list.ts';
import { type Page, type Pages, refuse } from '../framework/page.ts';

const kinds = ['', '来电', '去电', '未接来电', '其他通话'];

/** A call and a message as phones send them. */
interface Call {
  status: string;
  phone: string;
  begin: string;
  time: string;
}
interface Message {
  type: string;
  phone: string;
  date: string;
  content: string;
}

type Told = Omit<Talk, 'customer'>;

const ofCall = ({ status, phone, begin, time }: Call): Told => ({
  kind: kinds[Number(status)]!,
  phone,
  time: begin,
  text: Number(time) ? `通话${time}秒` : '未接通',
});

const ofMessage = ({ type, phone, date, content }: Message): Told => ({
  kind: type === '2' ? '发出短信' : '收到短信',
  phone,
  time: date,
  text: content,
});

const importer =
  <Sent>(datum: string, read: (sent: Sent) => Told): Page =>
  (request) => {
    const { customers, talks } = request.company;
    const id = Number(/ord=(\d+)/.exec(request.text('remark'))?.[1]);
    if (!customers.some((customer) => customer.id === id)) refuse('该客户不存在');
    for (const sent of request.json<Sent[]>(datum) ?? []) talks.push({ customer: id, ...read(sent) });
    return message(request, '导入成功');
  };

const talkList = listPage<Talk>({
  title: '往来记录',
  rows: ({ company, query }) =>
    company.talks
      .filter(({ customer }) => customer === Number(query.get('ord')))
      .toSorted((a, b) => (a.time < b.time ? 1 : -1)),
  search: ({ phone, text }) => [phone, text],
  columns: [
    { dbname: 'text', caption: '主题', value: ({ text }) => text },
    { dbname: 'kind', caption: '方式', value: ({ kind }) => kind },
    { dbname: 'phone', caption: '手机', value: ({ phone }) => phone },
    { dbname: 'time', caption: '时间', value: ({ time }) => time },
  ],
});

/** Where phones send their calls and messages, below the folder of the older server pages. */
export const importPages = {
  'sys.info.uploadcallurl': 'mobilephone/salesmanage/custom/savecalls.asp',
  'sys.info.uploadsmsurl': 'mobilephone/salesmanage/custom/savemessages.asp',
};

export const pages: Pages = {
  'sysn/view/sales/customer/CustomerTalks.ashx': talkList,
  [`sysa/${importPages['sys.info.uploadcallurl']}`]: importer('calldata', ofCall),
  [`sysa/${importPages['sys.info.uploadsmsurl']}`]: importer('sms', ofMessage),
};

export const english = {
  来电: 'Call from the customer',
  去电: 'Call to the customer',
  未接来电: 'Missed call',
  其他通话: 'Other call',
  收到短信: 'Message from the customer',
  发出短信: 'Message to the customer',
};
