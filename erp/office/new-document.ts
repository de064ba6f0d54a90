/** The form on which a document is filed, with the choice of those who may read it. */
import { now } from '../company/dates.ts';
import { categories, readersOf, secrecies } from '../company/documents.ts';
import { call, changes, run, sheet } from '../framework/answers.ts';
import { readList } from '../framework/details.ts';
import { formPage } from '../framework/form.ts';
import * as field from '../framework/fields.ts';
import { type PageRequest, type Pages, refuse } from '../framework/page.ts';
import { readerFields } from './documents.ts';

const hiddenField = (dbname: string, title: string) => field.text(dbname, title, '');

const groups = () => [
  field.group('base', '基本信息', [
    field.select('filecategory', '文档分类', '', field.choices(categories), { defvalue: '' }),
    field.text('title', '文档标题', '', field.required),
    field.select('filesecret', '机密级别', 1, field.choices(secrecies)),
    field.field('radioboxs', 'validity', '有效期限', 1, {
      source: { options: field.choices(['长期', '限期']) },
    }),
    field.dates('term', '有效时间', '', field.required),
    hiddenField('filedescription', '文档说明'),
    hiddenField('ismore', '更多'),
    field.field('linkbox', 'share', '共享人员', '', {
      links: [],
      autocomplete: { barevent: { callback: 'url:ShareUsers.ashx?share1=&share2=&new=1' } },
    } as object),
    field.hidden('share1', ''),
    field.hidden('share2', ''),
  ]),
  field.group('files', '附件', [field.field('uploadbox', 'fileupload', '附件', '')]),
];

const ids = (text: string) => text.split(',').filter(Boolean).map(Number);

/** Those who are named may read it. */
const readers = ({ company }: PageRequest, mayView: string, mayDownload: string) =>
  readersOf(
    company.staff,
    ({ id }) => ids(mayView).includes(id),
    ({ id }) => ids(mayDownload).includes(id),
  );

const newDocument = formPage({
  open: () => ({ title: '文档添加', groups: groups(), tools: [] }),
  changed: () => changes(groups(), []),
  save(request) {
    const { company } = request;
    const isLimited = request.number('validity') === 2;
    const [, end = ''] = request.text('term').split(',');
    if (isLimited && !end) refuse('请选择结束时间');
    const approver = company.managers.find(({ id }) => id === request.number('approver'));
    if (!approver) {
      const managers = company.managers.map(({ id, name }) => ({ n: name, v: id }));
      return sheet(
        request,
        '选择审批人',
        field.group('approval', '', [field.select('approver', '审批人员', '', managers)]),
      );
    }
    company.documents.push({
      id: company.documents.length + 1,
      title: request.text('title'),
      author: company.user,
      added: now(),
      category: categories[request.number('filecategory') - 1] ?? '',
      secrecy: secrecies[request.number('filesecret') - 1] ?? '',
      validity: isLimited ? end : '长期',
      files: request.text('fileupload'),
      approver,
      decisions: [],
      scope: 'staff',
      staff: readers(request, request.text('share1'), request.text('share2')),
      departments: readersOf(
        company.departments,
        () => false,
        () => false,
      ),
    });
    return '保存成功';
  },
});

/** The choice goes back to the form, which saves it. */
const shareUsers = formPage({
  open(request) {
    const [view = '', download = ''] = ['share1', 'share2'].map((name) => request.query.get(name) ?? '');
    return {
      title: '共享',
      groups: [readerFields({ scope: 'staff', staff: readers(request, view, download), departments: [] })],
      cmdbuttons: [{ dbname: 'bill.dosave', title: '保存', ico: 'save', url: '?' }],
    };
  },
  save(request) {
    const chosen = readList(request.text('lvw1'))
      .filter(({ share1, share2 }) => share1 === '1' || share2 === '1')
      .map(({ ord, share1, share2 }) => ({
        ord: Number(ord),
        name: request.company.staff.find(({ id }) => id === Number(ord))?.name ?? '',
        share1,
        share2,
      }));
    const answer = call('app.sendMessage', 'returnShare', { Item: JSON.stringify(chosen) });
    return run(request, answer, call('ui.close'));
  },
});

export const pages: Pages = {
  'sysn/view/document/addDocument.ashx': newDocument,
  'sysn/view/document/ShareUsers.ashx': shareUsers,
};

export const english = {
  文档添加: 'New document',
  文档标题: 'Title',
  文档说明: 'Description',
  有效时间: 'Valid from and until',
  限期: 'For a time',
  请选择结束时间: 'Please select the last day',
};
