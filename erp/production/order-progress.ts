/**
 * How far a production order is. `/?open=sysn/view/produce/ProductionOrderProgressDetail.ashx?ord=1` shows its hours, its
 * output and its products, and leads to its processes.
 */
import type { Group } from '../../src/shell/page-document.ts';
import type { Process, WorkOrder } from '../company/work-orders.ts';
import { form } from '../framework/answers.ts';
import { type Page, type PageRequest, type Pages, refuse } from '../framework/page.ts';

const folder = 'sysn/view/produce/';
const processList = 'ProductionOrderProcessList.ashx';

/** Ten pieces of a process take an hour. */
const hours = (pieces: number) => pieces / 10;
const reported = ({ good, rework, scrap }: Process) => good + rework + scrap;
const percent = (part: number, whole: number) => `${((part / whole) * 100).toFixed(2)}%`;

const orderOf = (request: PageRequest): WorkOrder =>
  request.named(request.company.workOrders) ?? refuse('该生产订单已被删除');

/** The words of the table, which the client looks for in the user's language. */
const words = {
  required: ['总需工时', 'Hours required'],
  used: ['已用工时', 'Hours used'],
  hour: ['小时', 'h'],
  approved: ['核定产量', 'Approved output'],
  finished: ['完成产量', 'Finished output'],
} as const;

const row = (...cells: string[]) => `<tr>${cells.map((cell) => `<td>${cell}</td>`).join('')}</tr>`;

const progress: Page = (request) => {
  const { id, code, product, quantity, processes } = orderOf(request);
  const word = (name: keyof typeof words) => words[name][request.session.isChinese ? 0 : 1];
  const required = hours(quantity * processes.length);
  const used = hours(processes.reduce((sum, process) => sum + reported(process), 0));
  const { good } = processes[processes.length - 1]!;
  const state = good >= quantity ? '已完成' : used ? '生产中' : '未开始';
  const output = `<a url='../produceV2/ProcedureProgres/ProcessReportList_Summary_Mobile.ashx'>`;
  const ring = { dbname: 'ETRR', nodegroups: [{ nodes: [{ data: good }, { data: quantity - good }] }] };

  return form(request, {
    title: '生产订单进度详情',
    groups: [
      {
        title: '生产进度',
        fields: [
          {
            dbname: 'progress',
            formathtml: [
              '<table>',
              row(`${word('required')}：`, `${required} ${word('hour')}`),
              row(`${word('used')}：`, `${used} ${word('hour')}`),
              row(`<div style="width:100%">${percent(used, required)}</div>`),
              row(`${word('approved')}：`, String(quantity)),
              row('@ETRR', `${output}${percent(good, quantity)}</a>`, `${word('finished')}：${good}`),
              '</table>',
            ].join(''),
            children: [ring],
          },
        ],
      },
      {
        title: '生产产品',
        fields: [
          {
            dbname: 'products',
            listview: {
              headers: [
                { dbname: 'ID' },
                { dbname: 'title' },
                { dbname: 'state' },
                { dbname: 'link', typejson: JSON.stringify({ url: `${processList}?ord=@cells[ID]` }) },
              ],
              rows: [[id, product.title, state, '']],
            },
          },
        ],
      },
      {
        title: '派工单',
        fields: [
          {
            dbname: 'orders',
            formathtml: `<a onclick="ui.CQVMLPage(this)" url="${processList}?ord=${id}">${code}</a> × ${quantity}`,
          },
        ],
      },
    ],
  });
};

const captions = [
  '',
  '工序',
  '完工率',
  '计划数量',
  '汇报数量',
  '合格数量',
  '返工数量',
  '报废数量',
  '待汇报数量',
  '',
];

const processes: Page = (request) => {
  const { code, product, quantity, processes } = orderOf(request);
  const group = (title: string, dbname: string, shown: Process[]): Group => ({
    title,
    fields: [
      {
        dbname,
        listview: {
          headers: captions.map((title, place) => ({ dbname: `c${place}`, title })),
          vheaders: [captions.map((text, colindex) => ({ text, colindex }))],
          rows: shown.map((process) => [
            process.id,
            code,
            process.title,
            percent(process.good, quantity),
            quantity,
            reported(process),
            process.good,
            process.rework,
            process.scrap,
            quantity - reported(process),
          ]),
        },
      },
    ],
  });
  return form(request, {
    title: '工序进度查看',
    groups: [
      group(`${product.title}（${code}）`, 'processes', processes),
      group(
        '返工工序',
        'rework',
        processes.filter(({ rework }) => rework > 0),
      ),
    ],
  });
};

export const pages: Pages = {
  [`${folder}ProductionOrderProgressDetail.ashx`]: progress,
  [folder + processList]: processes,
};

export const english = {
  ...Object.fromEntries(Object.values(words)),
  生产订单进度详情: 'Production order progress details',
  进度详情: 'progress details',
  工序进度查看: 'Progress of the processes',
  返工工序: 'Processes to do again',
  完工率: 'Done',
  计划数量: 'Planned',
  汇报数量: 'Reported',
};
