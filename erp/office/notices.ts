/** The notice board of the company. `/?open=sysa/mobilephone/officeManage/notice/add.asp` writes a notice; `?ord=1` behind it changes one. */
import type { Company } from '../company/company.ts';
import { day, now } from '../company/dates.ts';
import type { Employee } from '../company/staff.ts';
import { answer, call, form, message } from '../framework/answers.ts';
import * as field from '../framework/fields.ts';
import { addButton, filterField, searched } from '../framework/list.ts';
import { type Page, PageRequest, type Pages, refuse, type Session } from '../framework/page.ts';
import { records } from '../framework/records.ts';
import { tablePage } from '../framework/table.ts';
import { treePage } from '../framework/tree.ts';
import type { Entry } from '../home/home.ts';
import { peopleWhoRead, type Shared, sharedPeople, visiblePeople } from './readers.ts';
import { staffTree } from './staff.ts';

interface Notice extends Shared {
  id: number;
  title: string;
  author: Employee;
  time: string;
  category: number;
  text: string;
  /** How many days it stands; 0 for ever. */
  days: number;
  /** Who may read it: everyone, some or nobody else. */
  readers: number;
  /** Those whom it is shared with, as the client writes them. */
  share: string;
}

const categories = ['通知', '制度', '喜报', '放假安排', '人事任免通告'];
const scopes = ['公开', '部分', '私密'];
const periods = [0, 7, 30, 90];

const texts: [title: string, category: number, text: string][] = [
  [
    '月底盘点安排',
    1,
    '<p>各仓库于<b>本月最后一天</b>停止收发货，开始盘点。</p><p>盘点期间的急用物料，请提前一天到仓储部登记。</p>',
  ],
  [
    '新到货架的承重标准',
    2,
    '<p>二号库的新货架已投入使用，各层承重如下：</p><table><tr><td>层</td><td>承重</td></tr><tr><td>一层</td><td>800 kg</td></tr><tr><td>二层及以上</td><td>500 kg</td></tr></table><p><img src="/erp/pictures/bearing.svg"><img src="/erp/pictures/motor.svg"></p><p>详见<a href="http://www.example.com/racks">厂家说明</a>。</p>',
  ],
  ['节假日值班安排', 4, '<p>放假期间，各部门请安排好值班人员，并把值班表交到总经办。</p>'],
  ['装配车间获评年度优秀班组', 3, '<p>全年零事故，准时交付率 98.6%。祝贺！</p>'],
  ['关于质检部负责人的任命', 5, '<p>自下月一日起生效。</p>'],
  ['叉车作业须持证上岗', 2, '<p>请各班组长在本周内核对证件。</p>'],
];

/** The newest first. */
const notices = records(({ staff, user }: Company): Notice[] =>
  Array.from({ length: 26 }, (_, place) => {
    const [title, category, text] = texts[place % texts.length]!;
    const read = place % 3 ? staff.slice(1, 4 + place) : [];
    const isPartial = place === 1;
    return {
      id: place + 1,
      title:
        place < texts.length
          ? title
          : `${title}（${day(-30 * Math.floor(place / texts.length)).slice(0, 7)}）`,
      author: place < 2 ? user : staff[place % staff.length]!,
      time: `${day(-place)} 09:${10 + place}`,
      category,
      text,
      days: 30,
      readers: Number(isPartial),
      share: isPartial ? `0||${read.map(({ id }) => id).join()}` : '',
      visibleTo: isPartial ? staff.slice(1, 8) : undefined,
      readBy: new Map(read.map((one) => [one, `${day(-place)} 10:20`])),
    };
  }),
);

const folder = 'mobilephone/officemanage/notice/';
const address = (page: string, query = '') => `${folder}${page}.asp${query}`;
const plain = (markup: string) => markup.replace(/<\/(?:p|td)>/g, ' ').replace(/<[^>]*>/g, '');

const maySee = ({ user }: Company, { author, readers, visibleTo }: Notice) =>
  author === user || readers === 0 || (readers === 1 && Boolean(visibleTo?.includes(user)));

function noticeOf(request: PageRequest): Notice {
  const id = Number(request.query.get('ord')) || request.number('ord');
  const found = notices(request.company).find((one) => one.id === id);
  return found && maySee(request.company, found) ? found : refuse('该公告已被删除');
}

function ownNotice(request: PageRequest): Notice {
  const notice = noticeOf(request);
  return notice.author === request.company.user ? notice : refuse('只能修改自己发布的公告');
}

// The board

const ORDER = '_rpt_sort';

/** What each user has looked for, and in which order. The client names one of them, and the other stays. */
const searches = new WeakMap<Session, { keyword: string; sorts: string[]; order: string }>();

const words = ({ title, text, author }: Notice) => [title, plain(text), author.name];

const table = tablePage<Notice>({
  id: 'sysamobilephoneofficemanagenoticelist_list',
  title: '公司公告',
  rows({ company, session }) {
    const { keyword = '', sorts = [] } = searches.get(session) ?? {};
    const seen = notices(company).filter((notice) => maySee(company, notice));
    return searched(seen, words, [keyword]).filter(
      ({ category }) => !sorts.length || sorts.includes(String(category)),
    );
  },
  search: words,
  cells(notice, { company: { user } }) {
    const isOwn = notice.author === user;
    return {
      ord: notice.id,
      title: notice.title,
      sortname: categories[notice.category - 1] ?? '',
      intro: plain(notice.text),
      catename: notice.author.name,
      date7: notice.time,
      RNum: notice.readBy.size,
      urlUpdate: isOwn ? address('add', `?ord=${notice.id}`) : '',
      urlDelete: isOwn ? address('add', `?__msgid=delete&ord=${notice.id}`) : '',
    };
  },
  link: address('content', '?ord={@ord}'),
  fields: [],
  tabs: { 公告: () => true },
  sort: { 时间: ({ time }) => time, 阅读: ({ readBy }) => readBy.size },
  tools: [addButton(address('add')), { title: '高级检索', url: address('list') }],
});

const filter = filterField<Notice>({
  dbname: 'sort2',
  title: '公告分类',
  value: ({ category }) => category,
  options: field.choices(categories),
});

const list: Page = (request) => {
  if (request.query.get('__msgId') === 'adsearch')
    return form(request, { title: '高级检索', groups: [field.group('adsearch', '', [filter])] });
  const { company, session, path, query, command } = request;
  const sorts = request.text('sort2').split(',').filter(Boolean);
  const named = { keyword: request.text('searchKey'), sorts, order: request.text(ORDER) };
  // The document of the board begins anew.
  const { order, ...search } = (command === 'refresh' && searches.get(session)) || named;
  const wanted = request.has(ORDER) ? { ...search, order: named.order } : { ...named, order };
  searches.set(session, wanted);
  const datas = Object.entries({ [ORDER]: wanted.order, pageindex: request.number('pageindex') });
  const envelope = { cmdkey: command, datas: datas.map(([id, val]) => ({ id, val })) };
  return table(new PageRequest(company, session, path, query, envelope));
};

// One notice

const content: Page = (request) => {
  const { user } = request.company;
  const notice = noticeOf(request);
  const { id, title, category, author, time, text, days, readers, readBy, visibleTo = [] } = notice;
  if (author !== user) readBy.set(user, now());
  return form(request, {
    id: 'sysamobilephoneofficemanagenoticeadd_bill',
    title: '公告详情',
    value: id,
    tools:
      author === user
        ? [
            { title: '修改', url: address('add', `?ord=${id}`), ico: 'update' },
            { title: '删除', url: address('add', `?__msgid=delete&ord=${id}`), ico: 'delete' },
          ]
        : [],
    // The client knows the fields by their places.
    groups: [
      field.group('base', '', [
        field.text('title', '公告主题', title),
        field.text('sort2', '公告分类', categories[category - 1] ?? ''),
        field.text('cateid', '发布人', author.name),
        field.text('date7', '发布时间', time),
      ]),
      field.group('more', '', [
        field.text('intro', '公告内容', text),
        field.text('validDays', '有效期', days),
        field.text('member', '可见范围', scopes[readers]!),
        field.text('share', '共享', ''),
        field.text('MCount', '可见人数', visibleTo.length),
        field.text('RCount', '阅读人数', readBy.size),
      ]),
    ],
  });
};

function remove(request: PageRequest) {
  const all = notices(request.company);
  all.splice(all.indexOf(ownNotice(request)), 1);
  return answer(request, {}, call('ui.toast', '删除成功'));
}

// The form

function save(request: PageRequest, notice: Notice) {
  const [title, text, share] = [request.text('title'), request.text('intro'), request.text('share')];
  if (!title || !text) return refuse('请填写公告主题和内容');
  const readers = request.number('member');
  Object.assign(notice, {
    title,
    text,
    category: request.number('sort2'),
    days: request.number('validDays'),
    readers,
    share,
    visibleTo: readers === 1 ? sharedPeople(request.company, share) : undefined,
  });
  const all = notices(request.company);
  if (!all.includes(notice)) all.unshift(notice);
  return message(request, '保存成功');
}

const noticeForm: Page = (request) => {
  const { company, query } = request;
  if (query.get('__msgid') === 'delete') return remove(request);
  const isNew = !query.has('ord');
  const empty = (): Notice => ({
    id: Math.max(0, ...notices(company).map(({ id }) => id)) + 1,
    title: '',
    author: company.user,
    time: now(),
    category: 0,
    text: '',
    days: 0,
    readers: 0,
    share: '',
    readBy: new Map(),
  });
  const notice = isNew ? empty() : ownNotice(request);
  if (request.has('intro')) return save(request, notice);
  return form(request, {
    id: 'sysamobilephoneofficemanagenoticeadd_bill',
    title: isNew ? '公告添加' : '公告修改',
    tools: [{ title: '保存', url: `${address('add')}?${query}` }],
    groups: [
      field.group('base', '', [
        field.text('title', '公告主题', notice.title),
        field.select('sort2', '公告分类', notice.category || '', field.choices(categories)),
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
          scopes.map((n, v) => ({ n, v })),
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

const service = (name: string) => `sysn/json/officeManage/notice/${name}.ashx`;

export const pages: Pages = {
  [`sysa/${address('list')}`]: list,
  [`sysa/${address('content')}`]: content,
  [`sysa/${address('add')}`]: noticeForm,
  [service('ListOfPeopleRead')]: (request) => peopleWhoRead(request.company, noticeOf(request)),
  [service('ListOfVisiblePersonnel')]: (request) => visiblePeople(noticeOf(request)),
  'sysa/mobilephone/systemManage/all_gate_tree.asp': treePage('选择人员', staffTree, true),
};

export const entries: Entry[] = [{ title: '公司公告', ico: 'notice', url: `sysa/${address('list')}` }];

export const english = {
  公司公告: 'Notice board',
  全部公告: 'All notices',
  未读公告: 'Unread notices',
  没有未读公告: 'You have read all notices',
  公告查看: 'Readers',
  公告详情: 'Notice',
  公告添加: 'New notice',
  公告修改: 'Change notice',
  公告主题: 'Subject',
  公告分类: 'Category',
  公告内容: 'Text',
  请输入公告主题: 'Enter a subject',
  请输入公告内容: 'Write the notice',
  请添加公告主题: 'Please enter a subject',
  请选择公告分类: 'Please choose a category',
  请添加公告内容: 'Please write something',
  请选择可见范围: 'Please choose who may read it',
  确定要删除当前公告内容吗: 'Delete this notice',
  通知: 'Notice',
  制度: 'Rules',
  放假安排: 'Leave',
  人事任免通告: 'Staff',
  永久: 'For ever',
  有效期: 'Valid for',
  阅读: 'Readers',
  该公告已被删除: 'This notice has been deleted',
  只能修改自己发布的公告: 'Only your own notices can be changed',
};
