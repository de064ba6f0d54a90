/** What colleagues post: the list, a post with its comments, and the form for one. */
import type { Field, Group } from '../../src/shell/page-document.ts';
import type { Company } from '../company/company.ts';
import { day, now } from '../company/dates.ts';
import type { PurchaseOrder } from '../company/orders.ts';
import type { Employee } from '../company/staff.ts';
import { form, message } from '../framework/answers.ts';
import * as field from '../framework/fields.ts';
import { addButton, filterField, type Filter } from '../framework/list.ts';
import { type Page, type PageRequest, type Pages, refuse } from '../framework/page.ts';
import { records } from '../framework/records.ts';
import { tablePage } from '../framework/table.ts';
import type { Entry } from '../home/home.ts';
import { orderPage } from '../purchase/open-order.ts';
import { peopleWhoRead, type Shared, sharedPeople, visiblePeople } from './readers.ts';

interface Comment {
  /**
   * Has to be unique across the comments of all posts, not just within one, because reply finds
   * the post by this number alone.
   */
  id: number;
  author: Employee;
  /** Whom it answers. */
  to?: Employee;
  text: string;
  /**
   * Kept without seconds: commentTable appends ":00" when it writes the row.
   */
  time: string;
}

interface Post extends Shared {
  id: number;
  author: Employee;
  time: string;
  /**
   * The place in sorts, counted from 1: 4 is 喜报.
   */
  sort: number;
  title: string;
  /** As markup. */
  text: string;
  /**
   * Grows with each opening, the author's own included, whereas readBy holds one entry per reader.
   */
  views: number;
  /** Who may read it: everyone, some or nobody else. */
  member: number;
  /**
   * What sharedPeople parses: numbers of departments after the first bar and of people after the
   * second, each separated by commas. save turns it into visibleTo when member is 1.
   */
  share: string;
  /** What it speaks of. */
  order?: PurchaseOrder;
  /**
   * The oldest first. New ones are appended, and threads takes the latest from the end.
   */
  comments: Comment[];
}

/**
 * Posts store the place in this list, counted from 1, so a new sort belongs at the end; inserting
 * one earlier would relabel existing posts.
 */
const sorts = ['分享', '求助', '建议', '喜报'];
/**
 * Counted from 0, unlike sorts, and the place is the value of member: 0 公开, 1 部分, 2 私密. maySee and
 * save compare with 0 and 1, so the order matters.
 */
const scopes = ['公开', '部分', '私密'];

const image = (shape: string) => `<img src="/erp/pictures/${shape}.svg">`;

/** The newest first. */
const posts = records(({ staff, orders, user }: Company): Post[] => {
  // The cast asserts that at least four colleagues exist besides the user. With fewer, some of
  // these would be undefined, and reading their ids for the share text below would throw.
  const [manager, second, third, fourth] = staff.filter((one) => one !== user) as [
    Employee,
    Employee,
    Employee,
    Employee,
  ];
  // The hour is a 1 followed by the place, so the five readers get 10:20 to 14:20 of the day
  // before.
  const readBy = new Map(staff.slice(0, 5).map((one, place) => [one, `${day(-1)} 1${place}:20`]));
  const usual = { member: 0, share: '0|0|0', readBy, comments: [] };
  // Numbers run down from 24 to 1 while the days go back, which keeps the newest first. Place 3,
  // for example, gives id 21, six days ago at 09:13, sort 4, 43 views and the fourth of the
  // tidings.
  const earlier = Array.from({ length: 24 }, (_, place): Post => {
    const author = staff[(place * 5) % staff.length]!;
    const [title, text] = tidings[place % tidings.length]!;
    return {
      ...usual,
      comments: [],
      id: 24 - place,
      author,
      time: `${day(-3 - place)} 09:1${place % 10}`,
      sort: (place % sorts.length) + 1,
      title,
      text: `<p>${text}</p>`,
      views: 40 + place,
    };
  });
  // The order of this array is the order of the posts: 27, 26 and 25, then the earlier ones.
  // Nothing here sorts it later; save keeps the order by putting new posts in front.
  return [
    {
      ...usual,
      id: 27,
      author: second,
      time: `${day(0)} 08:42`,
      sort: 1,
      title: '新到的轴承和传感器已上架',
      text: `<p>样品放在二号库入口，需要试装的同事可以直接领用。</p><p>${image('bearing')}${image('sensor')}${image('valve')}</p><p>装配要点见<a href="http://www.example.com/bearings">供应商的说明</a>。</p>`,
      views: 36,
      order: orders[0],
      comments: [
        { id: 1, author: third, text: '已领两套，明天反馈。', time: `${day(0)} 09:05` },
        { id: 2, author: second, to: third, text: '好的，注意游隙。', time: `${day(0)} 09:11` },
      ],
    },
    {
      ...usual,
      id: 26,
      author: user,
      time: `${day(-1)} 16:20`,
      sort: 2,
      title: '谁有供应商评审表的旧模板？',
      text: '<p>去年用过的那一版，找不到了。</p>',
      views: 18,
      member: 1,
      share: `0||${[manager, third, fourth].map(({ id }) => id).join()}`,
      visibleTo: [manager, third, fourth],
      readBy: new Map([[third, `${day(-1)} 17:02`]]),
    },
    {
      ...usual,
      id: 25,
      author: manager,
      time: `${day(-2)} 10:00`,
      sort: 4,
      title: '上月准时交付率达到 98%',
      text: `<p>感谢各部门的配合，下半年继续努力！各部门的情况：</p>${results.map((line) => `<p>${line}</p>`).join('')}`,
      views: 64,
    },
    ...earlier,
  ];
});

/**
 * Read by the function above it, as tidings is. Both are constants, so posts must not build its
 * list before this module has finished loading, or the access would throw.
 */
const results = [
  '采购部：关键物料的到货及时率提高了三个百分点，紧固件有两次延误。',
  '仓储部：收货到上架平均用时缩短到四小时。',
  '生产部：装配车间连续五个月按计划完工。',
  '质检部：来料检验当天完成的占九成以上。',
  '销售部：客户临时改期减少了一半，感谢提前沟通。',
  '技术部：图纸更改在两天内通知到车间。',
  '财务部：供应商付款没有逾期。',
];

const tidings: [title: string, text: string][] = [
  ['装配线午休时间调整', '从下周一开始，装配线午休改为十二点到一点。'],
  ['推荐一本讲精益生产的书', '资料室新到两本，看完请归还。'],
  ['叉车钥匙找到了', '在收货组的抽屉里，请失主来取。'],
  ['周五羽毛球，还差两位', '晚上六点半，体育馆三号场，欢迎报名。'],
];

const folder = 'mobilephone/officemanage/interaction/';
/**
 * Leaves out the leading "sysa/", which pages and entries put in front themselves.
 * address('reply', '?id=5') gives "mobilephone/officemanage/interaction/reply.asp?id=5".
 */
const address = (page: string, query = '') => `${folder}${page}.asp${query}`;

/**
 * Subtracts 1 because sorts is counted from 1 in posts; a number outside the list gives an empty
 * text.
 */
const sortOf = ({ sort }: Post) => sorts[sort - 1] ?? '';
/**
 * The author sees the post whatever its scope. With member 1 the user must also be in visibleTo,
 * and a missing list admits nobody; with 2 neither further test holds, so the post stays with its
 * author. People are compared as objects, not by id.
 */
const maySee = ({ user }: Company, { author, member, visibleTo }: Post) =>
  author === user || member === 0 || (member === 1 && Boolean(visibleTo?.includes(user)));

/** The post that the request names in its address or its values. */
function postOf(request: PageRequest, id = Number(request.query.get('ord')) || request.number('ord')): Post {
  // Without an explicit id, the ord of the address wins. A missing one becomes 0, which is falsy,
  // so the ord among the request's values is used instead. threads passes its own number.
  const found = posts(request.company).find((one) => one.id === id);
  // A post the user may not see gets the same answer as one that does not exist, so the reply does
  // not reveal which it was.
  return found && maySee(request.company, found) ? found : refuse('该互动已被删除');
}

/** The order as a link, the way the older pages write it. */
const linkTo = ({ order }: Post) =>
  order
    ? `<a url="../sysn/view/store/caigou/${orderPage(order)}.ashx?ord=${order.ord}">${order.title}</a>`
    : '';

/**
 * Shared by the table and by the search form that list answers, so a filter added here reaches
 * both.
 */
const filters: Filter<Post>[] = [
  { dbname: 'author', title: '发布人', value: ({ author }) => author.name },
  {
    dbname: 'sort2',
    title: '互动类型',
    // The number rather than the label, since the options from field.choices are numbered from 1
    // like sort itself.
    value: ({ sort }) => sort,
    options: field.choices(sorts),
    one: 'radioboxs',
  },
];

const table = tablePage<Post>({
  id: 'sysamobilephoneofficemanageinteractionlist_list',
  title: '工作互动',
  // Hidden posts are taken out here, before the rows are handed to the table.
  rows: ({ company }) => posts(company).filter((post) => maySee(company, post)),
  // The text goes in as stored, with its tags.
  search: ({ title, author, text }) => [title, author.name, text],
  // The key ord fills the placeholder in the link below, so post 25 leads to "?ord=25". MCount is
  // 0 where there is no visibleTo, thus for public and private posts alike.
  cells: (post) => ({
    ord: post.id,
    title: post.title,
    catename: post.author.name,
    gatetitle: post.author.post,
    date7: post.time,
    sortname: sortOf(post),
    intro: post.text,
    pic: '',
    billTitle: post.order ? '关联单据' : '',
    billName: linkTo(post),
    lookCnt: post.views,
    RCount: post.readBy.size,
    rnum: post.comments.length,
    member: post.member,
    MCount: post.visibleTo?.length ?? 0,
  }),
  link: address('content', '?ord={@ord}'),
  fields: [],
  tabs: { 工作互动: () => true },
  sort: { 时间: ({ time }) => time, 浏览: ({ views }) => views },
  filters,
  tools: [addButton(address('add'))],
});

/**
 * One address serves two requests: the message adsearch gets the form built from the filters,
 * anything else the table.
 */
const list: Page = (request) =>
  request.query.get('__msgId') === 'adsearch'
    ? form(request, { title: '高级检索', groups: [field.group('adsearch', '', filters.map(filterField))] })
    : table(request);

// One post

/** The client knows these fields by their ids. */
const group = (dbname: string, fields: Field[]): Group =>
  field.group(
    dbname,
    '',
    fields.map((one) => ({ id: one.dbname, caption: one.title, ...one })),
  );

/**
 * The fields come out in the order in which the caller writes the keys. That holds for names like
 * these; keys that look like whole numbers would move to the front.
 */
const texts = (values: Record<string, string | number>): Field[] =>
  Object.entries(values).map(([name, value]) => field.text(name, '', value));

/**
 * Columns and cells match by position alone, so both lists must change together. When a comment
 * answers somebody, the second cell ends in 回复 and the third names that person; otherwise the
 * third is empty. The empty fifth cell keeps date7 under its column.
 */
const commentTable = ({ comments }: Post) => ({
  type: 'table',
  table: {
    cols: ['id', 'name', 'callname', 'intro', 'Photos', 'date7'].map((id) => ({ id })),
    rows: comments.map(({ id, author, to, text, time }) => [
      id,
      to ? `${author.name} 回复` : author.name,
      to?.name ?? '',
      text,
      '',
      `${time}:00`,
    ]),
    layout: { fields: [{ url: address('reply', '?id={@id}'), action: '{@url}' }] },
  },
});

const content: Page = (request) => {
  const { company } = request;
  const post = postOf(request);
  // Counted before the form is built, so the number shown includes this visit.
  post.views += 1;
  // Setting an existing key replaces the time without adding an entry: someone who reads twice
  // counts once in RCount, with the later time. Authors are not entered as readers of their own
  // posts.
  if (post.author !== company.user) post.readBy.set(company.user, now());
  // Decides merely which buttons appear. The pages behind them check the author again through
  // ownPost.
  const isOwn = post.author === company.user;
  return form(request, {
    id: 'sysamobilephoneofficemanageinteractionadd_bill',
    uitype: 'bill.interaction.content',
    title: post.title,
    value: post.id,
    tools: isOwn
      ? [
          { caption: '修改', url: address('add', `?ord=${post.id}`) },
          { caption: '删除', url: address('delete', `?ord=${post.id}`) },
        ]
      : [],
    groups: [
      group('base', [
        ...texts({
          cateidname: post.author.name,
          intro: post.text,
          '@num': `评论(${post.comments.length})`,
          date7: `${post.time}:00`,
        }),
        field.text('@billType', post.order ? '关联单据' : '', linkTo(post)),
      ]),
      group('more', [
        field.field('table', 'comments', '', '', { source: commentTable(post) }),
        ...texts({
          member: scopes[post.member]!,
          lookCnt: post.views,
          RCount: post.readBy.size,
          MCount: post.visibleTo?.length ?? 0,
          sort2: sortOf(post),
          Photos: '',
          gatetitle: post.author.post,
        }),
      ]),
    ],
  });
};

/**
 * postOf comes first, so a post that is missing or hidden is refused as deleted, and one that is
 * visible but somebody else's gets the message about ownership.
 */
function ownPost(request: PageRequest): Post {
  const post = postOf(request);
  return post.author === request.company.user ? post : refuse('只能修改自己发布的互动');
}

const remove: Page = (request) => {
  const all = posts(request.company);
  // ownPost returns an element of this very array, so indexOf finds it. A copy would give -1, and
  // splice would then remove the last post.
  all.splice(all.indexOf(ownPost(request)), 1);
  return message(request, '删除成功！');
};

// Comments

function comment(request: PageRequest, post: Post, to?: Employee) {
  // Empty text is refused before anything is stored. The form's replysave message arrives here
  // without to, an answer to a comment with that comment's author.
  const text = request.text('intro') || refuse('请输入评论内容');
  const { nextId, user: author } = request.company;
  // The 1000 keeps new numbers away from the fixed 1 and 2 that the first post's comments have.
  post.comments.push({ id: 1000 + nextId(), author, to, text, time: now() });
  return message(request, '评论成功');
}

/** Answers the comment with a number. It is asked for the address first. */
const reply: Page = (request) => {
  const id = Number(request.query.get('id'));
  // The address carries just the number of the comment, so its post is found by searching the
  // comments of them all.
  const post = posts(request.company).find(({ comments }) => comments.some((one) => one.id === id));
  if (!post) return refuse('该评论已被删除');
  // The second of two steps: a request without intro gets the address to send to, one with intro
  // is stored. The comment exists at this point, because the search above matched on the same id.
  if (request.has('intro')) return comment(request, post, post.comments.find((one) => one.id === id)!.author);
  return form(request, { title: '回复', groups: [], tools: [{ url: address('reply', '?id={@id}') }] });
};

/**
 * The negative slice keeps the last comments in their order: of five with a pagecount of 2, the
 * fourth and fifth. A pagecount of 0 would return them all, as slice(-0) starts at the beginning.
 * total counts all comments regardless.
 */
const threads: Page = (request) =>
  (request.json<(string | number)[]>('ords') ?? []).map((ord) => {
    const { id, comments } = postOf(request, Number(ord));
    return {
      ord: id,
      total: comments.length,
      comments: comments
        .slice(-request.number('pagecount'))
        .map(({ author, to, text }) => ({ name: author.name, callname: to?.name ?? '', intro: text })),
    };
  });

// The form

function save(request: PageRequest, post: Post) {
  const [title, text] = [request.text('title'), request.text('intro')];
  if (!title || !text) return refuse('请填写互动主题和内容');
  const member = request.number('member1');
  const share = request.text('share');
  // Changes the object in place, so an edited post keeps its id, author, time, comments and
  // readers.
  Object.assign(post, { title, text, share, member, sort: request.number('sort2') });
  // Recomputed at each save. Setting undefined clears the list left from an earlier limited scope,
  // which MCount would otherwise go on counting.
  post.visibleTo = member === 1 ? sharedPeople(request.company, share) : undefined;
  const all = posts(request.company);
  // A new post enters the list here, at the front; an edited one is already in it and keeps its
  // place.
  if (!all.includes(post)) all.unshift(post);
  return message(request, '发布成功');
}

const postForm: Page = (request) => {
  const { company } = request;
  // Must come before the test for intro below: a comment carries its text under that name too, and
  // would otherwise be saved as a new post.
  if (request.query.get('__msgId') === 'replysave') return comment(request, postOf(request));
  const isNew = !request.query.has('ord');
  // Built when needed and not stored until save. The id is one above the highest, so 28 after 27;
  // the leading 0 makes it 1 for an empty list, where Math.max of nothing would be -Infinity.
  const empty = (): Post => ({
    id: Math.max(0, ...posts(company).map(({ id }) => id)) + 1,
    author: company.user,
    time: now(),
    sort: 1,
    title: '',
    text: '',
    views: 0,
    member: 0,
    share: '0|0|0',
    readBy: new Map(),
    comments: [],
  });
  // Ownership is settled here for both opening and saving, since save itself does not check it.
  const post = isNew ? empty() : ownPost(request);
  if (request.has('intro')) return save(request, post);
  // Sends the number back with the form. Without it, saving an edited post would count as new and
  // add a second one.
  const query = isNew ? '' : `?ord=${post.id}`;
  return form(request, {
    id: isNew
      ? 'sysamobilephoneofficemanageinteractionadd_bill'
      : 'sysamobilephoneofficeManageinteractionadd_bill',
    uitype: 'bill.interaction.add',
    title: isNew ? '互动添加' : '互动修改',
    tools: [{ title: '发布', url: address('add', query) }],
    groups: [
      group('base', [
        field.text('title', '互动主题', post.title, { maxl: 50 }),
        field.select('sort2', '互动类型', post.sort, field.choices(sorts)),
        field.formatted('intro', '互动内容', post.text),
        field.select(
          'member',
          '可见范围',
          post.member,
          scopes.map((n, v) => ({ n, v })),
        ),
      ]),
      group('people', [
        field.text('share', '共享', post.share, { url: 'mobilephone/systemManage/all_gate_tree.asp?sort=1' }),
      ]),
    ],
  });
};

const service = (name: string) => `sysn/json/officeManage/interaction/${name}.ashx`;

export const pages: Pages = {
  [`sysa/${address('list')}`]: list,
  [`sysa/${address('content')}`]: content,
  [`sysa/${address('add')}`]: postForm,
  [`sysa/${address('reply')}`]: reply,
  [`sysa/${address('delete')}`]: remove,
  [service('ListOfComment')]: threads,
  // Both services for people go through postOf, so they refuse posts that the user may not see.
  [service('ListOfPeopleRead')]: (request) => peopleWhoRead(request.company, postOf(request)),
  [service('ListOfVisiblePersonnel')]: (request) => visiblePeople(postOf(request)),
};

export const entries: Entry[] = [{ title: '工作互动', ico: 'message', url: `sysa/${address('list')}` }];

export const english = {
  工作互动: 'Posts',
  互动添加: 'New post',
  互动修改: 'Change post',
  互动主题: 'Topic',
  互动类型: 'Category',
  互动内容: 'Text',
  互动评论: 'Comment',
  互动查看: 'Readers',
  求助: 'Help',
  建议: 'Ideas',
  喜报: 'News',
  关联单据: 'Related document',
  发布人: 'Author',
  发表: 'Publish',
  请输入主题: 'Enter a topic',
  请输入互动主题: 'Enter a topic',
  请输入互动内容: 'Write something',
  请输入评论内容: 'Write a comment',
  请输入回复内容: 'Write a reply',
  私密不可评论: 'Private posts take no comments',
  该互动已被删除: 'This post has been deleted',
  可见范围: 'Visible to',
  '确定删除当前互动内容吗？': 'Delete this post?',
};
