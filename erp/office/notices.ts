/** Notices of the company. `/?open=sysa/mobilephone/officeManage/notice/add.asp` writes one; `?ord=1` behind it changes one. */
import type { Company } from '../company/company.ts';
import { form, message } from '../framework/answers.ts';
import * as field from '../framework/fields.ts';
import { type Page, type PageRequest, type Pages, refuse } from '../framework/page.ts';
import { treePage } from '../framework/tree.ts';
import type { Entry } from '../home/home.ts';

interface Notice {
  id: number;
  title: string;
  category: number;
  text: string;
  /** How many days it stands; 0 for ever. */
  days: number;
  /** Who may read it: everyone, some or nobody else. */
  readers: number;
  /** Those whom it is shared with, as the client writes them. */
  share: string;
}

const notices = new WeakMap<Company, Notice[]>();

/** Those of a company, which has one to begin with. */
function noticesOf(company: Company): Notice[] {
  const known = notices.get(company) ?? [
    {
      id: 1,
      title: '年终盘点安排',
      category: 1,
      text: '<p>各仓库于<b>12月30日</b>停止收发货，开始盘点。</p>',
      days: 30,
      readers: 0,
      share: '',
    },
  ];
  notices.set(company, known);
  return known;
}

const readers = ['公开', '部分', '私密'];
const periods = [0, 7, 30, 90];

function save(request: PageRequest, notice: Notice) {
  const [title, text] = [request.text('title'), request.text('intro')];
  if (!title || !text) return refuse('请填写公告主题和内容');
  Object.assign(notice, {
    title,
    text,
    category: request.number('sort2'),
    days: request.number('validDays'),
    readers: request.number('member'),
    share: request.text('share'),
  });
  const all = noticesOf(request.company);
  if (!all.includes(notice)) all.push(notice);
  return message(request, '保存成功');
}

const noticeForm: Page = (request) => {
  const all = noticesOf(request.company);
  const isNew = !request.query.has('ord');
  const empty: Notice = {
    id: all.length + 1,
    title: '',
    category: 0,
    text: '',
    days: 0,
    readers: 0,
    share: '',
  };
  const notice = isNew ? empty : (request.named(all) ?? refuse('该公告已被删除'));
  if (request.has('intro')) return save(request, notice);
  const title = isNew ? '公告添加' : '公告修改';
  return form(request, {
    id: 'sysa_mobilephoneofficemanagenoticeadd_bill',
    title,
    tools: [{ title: '保存', url: `mobilephone/officeManage/notice/add.asp?${request.query}` }],
    groups: [
      field.group('base', '', [
        field.text('title', '公告主题', notice.title),
        field.select('sort2', '公告分类', notice.category || '', field.choices(['通知', '制度', '喜报'])),
      ]),
      field.group('more', '', [
        field.formatted('intro', '公告内容', notice.text),
        field.select(
          'validDays',
          '有效期',
          isNew ? '' : notice.days,
          periods.map((v) => ({ n: v ? `${v}天` : '永久', v })),
        ),
        field.select(
          'member',
          '可见范围',
          notice.readers,
          readers.map((n, v) => ({ n, v })),
        ),
      ]),
      field.group('people', '', [
        field.text('share', '共享', notice.share, {
          url: 'mobilephone/systemManage/all_gate_tree.asp?sort=1',
        }),
      ]),
    ],
  });
};

/** Colleagues in their departments. */
const people = treePage(
  '选择人员',
  ({ departments, staff }) =>
    departments.map((department) => ({
      text: department.title,
      value: -department.id,
      nodes: staff
        .filter((one) => one.department === department || department.departments.includes(one.department))
        .map(({ id, name }) => ({ id: 'w3', text: name, value: id, nodes: [] })),
    })),
  true,
);

export const pages: Pages = {
  'sysa/mobilephone/officeManage/notice/add.asp': noticeForm,
  'sysa/mobilephone/systemManage/all_gate_tree.asp': people,
};

export const entries: Entry[] = [
  { title: '公告添加', ico: 'notice', url: 'sysa/mobilephone/officeManage/notice/add.asp' },
];
