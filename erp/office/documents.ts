/** The documents of the company: lists of them, and the pages on which one is read, shared and approved. */
import type { Field, ListView } from '../../src/shell/page-document.ts';
import type { Company } from '../company/company.ts';
import {
  categories,
  type CompanyDocument,
  documentNumber,
  documentState,
  type Reader,
} from '../company/documents.ts';
import { now } from '../company/dates.ts';
import { form } from '../framework/answers.ts';
import { readList } from '../framework/details.ts';
import { formPage } from '../framework/form.ts';
import * as field from '../framework/fields.ts';
import { listPage, placed } from '../framework/list.ts';
import { type Page, type PageRequest, type Pages, refuse } from '../framework/page.ts';
import type { Entry } from '../home/home.ts';

const toRoot = '../../../../';
const shareForm = 'sysn/view/office/document/DocumentShare.ashx';
const approvalForm = 'sysn/view/document/DocumentApproval.ashx';

/** The client knows the columns by their places. */
const documents = (title: string, rows: (company: Company) => CompanyDocument[]): Page => {
  const list = listPage<CompanyDocument>({
    title,
    rows: ({ company }) => rows(company).toReversed(),
    search: (document) => [document.title, document.author.name, documentNumber(document)],
    columns: placed<CompanyDocument>({
      0: { dbname: 'title', caption: '主题', value: ({ title }) => title },
      1: { dbname: 'number', caption: '文档编号', value: documentNumber },
      2: { dbname: 'author', caption: '添加人', value: ({ author }) => author.name },
      3: { dbname: 'category', caption: '文档分类', value: ({ category }) => category },
      4: { dbname: 'secrecy', caption: '机密级别', value: ({ secrecy }) => secrecy },
      5: { dbname: 'validity', caption: '有效期限', value: ({ validity }) => validity },
      6: { dbname: 'state', caption: '审批状态', value: documentState },
      7: {
        dbname: 'approval',
        caption: '审批',
        value: ({ approver }, { company }) => (approver === company.user ? '审批' : ''),
        button: `${toRoot}${approvalForm}?ord={@id}`,
        more: { dbname: '' },
      },
      8: { dbname: 'id', value: ({ id }) => id },
      9: { dbname: 'added', caption: '添加时间', value: ({ added }) => added },
    }),
    link: 'DocumentDetail.ashx?ord={@id}',
    sort: ['added', 'number'],
    filters: [
      {
        dbname: 'category',
        title: '文档分类',
        value: ({ category }) => category,
        options: categories.map((n) => ({ n, v: n })),
      },
      { dbname: 'added', title: '添加时间', value: ({ added }) => added.slice(0, 10), range: 'dates' },
    ],
  });
  return (request) => {
    const answer = list(request);
    const report = typeof answer === 'object' && 'body' in answer ? answer.body.report : undefined;
    if (report)
      Object.assign(report, {
        commandbuttons: [{ title: '添加', url: `${toRoot}sysn/view/document/addDocument.ashx` }],
        defultsortkey: '-added',
      });
    return answer;
  };
};

export const documentOf = (request: PageRequest) =>
  request.named(request.company.documents) ?? refuse('该文档已被删除');

const namesOf = ({ scope, ...document }: CompanyDocument): string[] =>
  scope === 'staff'
    ? document.staff.filter(({ mayView }) => mayView).map(({ who }) => who.name)
    : document.departments.filter(({ mayView }) => mayView).map(({ who }) => who.title);

const decisionsOf = ({ decisions }: CompanyDocument): ListView => ({
  headers: ['', '审批人员', '审批时间', '审批结果', '审批意见'].map((title) => ({ title })),
  rows: decisions.map(({ who, time, result, opinion }) => ['', who.name, time, result, opinion]),
});

const whole = (value: string): Field => ({ defvalue: value || '没有信息' });

/** What the page to read shows stands at certain places. */
const detail: Page = (request) => {
  const document = documentOf(request);
  const { id, title, category, secrecy, validity, author, added, approver } = document;
  const { company } = request;
  const values = [title, documentNumber(document), category, secrecy, validity, '', documentState(document)];
  // The server writes addresses from its own root on.
  const below = (path: string) => new URL(request.address(path), 'http://erp').pathname;
  const files = company.files
    .posted(document.files)
    .map(
      ({ filename, filepath = '' }) =>
        `<p class="file"><img src="${below('pictures/paper.svg')}"><a href="${below(filepath.replace('~/', ''))}">${filename}</a></p>`,
    );
  return form(request, {
    title: '文档详情',
    groups: [
      field.group(
        'base',
        '基本信息',
        [...values, '', '', '', author.name, added].map((value) => ({ value })),
      ),
      field.group('share', '共享人员', [whole(namesOf(document).join(' '))]),
      field.group('files', '附件', [whole(files.join(''))]),
      field.group('decisions', '审批记录', [{ listview: decisionsOf(document) }]),
    ],
    cmdbuttons: [
      { title: '共享', url: `${toRoot}${shareForm}?ord=${id}` },
      ...(approver === company.user
        ? [{ title: '审批', dbname: 'documentApproval', url: `${toRoot}${approvalForm}?ord=${id}` }]
        : []),
    ],
  });
};

// Sharing

const scopes = [
  { n: '按人员', v: 'staff' },
  { n: '按部门', v: 'departments' },
];

/** A list of those who may read it: whether they have all rights, the name, both rights, and the number that is posted. */
const members = (dbname: string, readers: Reader[], nameOf: (who: never) => string): Field => ({
  dbname,
  uitype: 'listview',
  visible: true,
  listview: {
    headers: [
      { dbname: 'all' },
      { dbname: 'name' },
      { dbname: 'share1', cansave: 1 },
      { dbname: 'share2', cansave: 1 },
      { dbname: 'ord', cansave: 1 },
    ],
    rows: readers.map(({ who, mayView, mayDownload }) => [
      Number(mayView && mayDownload),
      nameOf(who as never),
      Number(mayView),
      Number(mayDownload),
      who.id,
    ]),
  },
});

/** Who may read a document: single employees, or whole departments. */
export const readerFields = ({
  scope,
  staff,
  departments,
}: Pick<CompanyDocument, 'scope' | 'staff' | 'departments'>) =>
  field.group('base', '', [
    field.field('radioboxs', 'filevalidate', '共享范围', scope, {
      source: { options: departments.length ? scopes : scopes.slice(0, 1) },
    }),
    members('lvw1', staff, ({ name }: { name: string }) => name),
    members('lvw2', departments, ({ title }: { title: string }) => title),
  ]);

function takeRights(request: PageRequest, name: string, readers: Reader[]): void {
  for (const { ord, share1, share2 } of readList(request.text(name))) {
    const reader = readers.find(({ who }) => who.id === Number(ord));
    if (reader) Object.assign(reader, { mayView: share1 === '1', mayDownload: share2 === '1' });
  }
}

const documentRights = formPage({
  open(request) {
    const document = documentOf(request);
    return {
      title: '共享',
      groups: [readerFields(document)],
      cmdbuttons: [{ dbname: 'bill.dosave', title: '保存', ico: 'save', url: `?ord=${document.id}` }],
    };
  },
  save(request) {
    const document = documentOf(request);
    document.scope = request.text('filevalidate') === 'departments' ? 'departments' : 'staff';
    takeRights(request, 'lvw1', document.staff);
    takeRights(request, 'lvw2', document.departments);
    return '共享成功';
  },
});

// Approval

const approval = formPage({
  open: (request) => ({
    title: '文档审批处理',
    groups: [
      field.group('base', documentOf(request).title, [
        field.field('radioboxs', 'result', '审批结果', '', {
          ...field.required,
          source: { options: field.choices(['通过', '未通过']) },
        }),
        field.lines('opinion', '审批意见', ''),
      ]),
    ],
  }),
  save(request) {
    const document = documentOf(request);
    const result = request.number('result') === 1 ? '通过' : '未通过';
    const { user } = request.company;
    document.decisions.push({ who: user, time: now(), result, opinion: request.text('opinion') });
    document.approver = undefined;
    return '审批完成';
  },
});

const folder = 'sysn/json/officeManage/document/';

export const pages: Pages = {
  [`${folder}DocumentList.ashx`]: documents('文档列表', ({ documents }) => documents),
  [`${folder}DocumentApprovalList.ashx`]: documents('文档审批', ({ documents, user }) =>
    documents.filter(({ approver }) => approver === user),
  ),
  [`${folder}DocumentDetail.ashx`]: detail,
  [shareForm]: documentRights,
  [approvalForm]: approval,
};

export const entries: Entry[] = [
  { title: '文档', ico: 'contract', url: `${folder}DocumentList.ashx` },
  {
    title: '文档审批',
    ico: 'approval',
    url: `${folder}DocumentApprovalList.ashx`,
    count: ({ documents, user }) => documents.filter(({ approver }) => approver === user).length,
    unit: '个',
  },
];

export const english = {
  文档: 'Documents',
  文档列表: 'Documents',
  文档审批: 'Documents to approve',
  文档详情: 'Document',
  文档编号: 'Number',
  文档分类: 'Category',
  机密级别: 'Secrecy',
  添加人: 'Added by',
  添加时间: 'Added on',
  制度: 'Rules',
  技术资料: 'Technical data',
  培训资料: 'Training',
  内部: 'Internal',
  机密: 'Confidential',
  长期: 'Always',
  有效期限: 'Valid until',
  共享人员: 'Shared with',
  共享范围: 'Shared with',
  共享信息: 'Shared with',
  审批状态: 'Approval',
  文档审批处理: 'Approval',
  未审批: 'Not approved yet',
  已归档: 'Filed',
  部分归档: 'Partly filed',
  按人员: 'Colleagues',
  按部门: 'Departments',
};
