/** The documents of the company, and the page on which one is shared. */
import type { Field } from '../../src/shell/page-document.ts';
import type { CompanyDocument, Reader } from '../company/documents.ts';
import { readList } from '../framework/details.ts';
import { formPage } from '../framework/form.ts';
import * as field from '../framework/fields.ts';
import { listPage } from '../framework/list.ts';
import { type PageRequest, type Pages, refuse } from '../framework/page.ts';
import type { Entry } from '../home/home.ts';

const readersOf = ({ scope, ...document }: CompanyDocument): Reader[] => document[scope];

const documentList = listPage<CompanyDocument>({
  title: '公司文档',
  rows: ({ company }) => company.documents,
  search: ({ title, author }) => [title, author.name],
  columns: [
    { dbname: 'title', caption: '主题', value: ({ title }) => title },
    { dbname: 'author', caption: '上传人', value: ({ author }) => author.name },
    {
      dbname: 'readers',
      caption: '共享范围',
      value: (document) =>
        `${readersOf(document).filter(({ mayView }) => mayView).length}${document.scope === 'staff' ? '人' : '个部门'}`,
    },
    { dbname: 'ord', value: ({ id }) => id },
  ],
  link: 'DocumentShare.ashx?ord={@ord}',
});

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

function takeRights(request: PageRequest, name: string, readers: Reader[]): void {
  for (const { ord, share1, share2 } of readList(request.text(name))) {
    const reader = readers.find(({ who }) => who.id === Number(ord));
    if (reader) Object.assign(reader, { mayView: share1 === '1', mayDownload: share2 === '1' });
  }
}

const documentOf = (request: PageRequest) =>
  request.named(request.company.documents) ?? refuse('该文档已被删除');

const documentRights = formPage({
  open(request) {
    const { id, scope, staff, departments } = documentOf(request);
    return {
      title: '共享',
      groups: [
        field.group('base', '', [
          field.field('radioboxs', 'filevalidate', '共享范围', scope, { source: { options: scopes } }),
          members('lvw1', staff, ({ name }: { name: string }) => name),
          members('lvw2', departments, ({ title }: { title: string }) => title),
        ]),
      ],
      cmdbuttons: [{ dbname: 'bill.dosave', title: '保存', ico: 'save', url: `?ord=${id}` }],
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

export const pages: Pages = {
  'sysn/view/office/document/DocumentList.ashx': documentList,
  'sysn/view/office/document/DocumentShare.ashx': documentRights,
};

export const entries: Entry[] = [
  { title: '文档', ico: 'contract', url: 'sysn/view/office/document/DocumentList.ashx' },
];

export const english = {
  文档: 'Documents',
  公司文档: 'Company documents',
  上传人: 'Uploaded by',
  共享范围: 'Shared with',
  按人员: 'Colleagues',
  按部门: 'Departments',
};
