/**
 * A form with fields of every kind, to try them out and to test them. `/?open=sysn/view/samples/Fields.ashx` opens
 * it, `/?open=sysn/view/samples/FieldsRead.ashx` the same form to be read. What is saved is there again when it is
 * opened anew.
 *
 * To add a field, write it into the file of its topic in `samples/`. `saved.twice` gives it to the form as
 * people meet it: empty, and, under its name with a 2 behind it, filled. A field that is made differently asks for
 * what it holds with `saved.value(dbname, first)`. A new topic is a file like the others and a line in `topics`.
 * Put the English for its titles into `english` of the same file.
 */
import type { Field, Group } from '../../src/shell/page-document.ts';
import { call, changes, form, run } from '../framework/answers.ts';
import { group, readonly } from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import type { Page, PageRequest, Pages } from '../framework/page.ts';
import { serialChoice } from '../framework/serials.ts';
import { choices } from './choices.ts';
import { addressCard, contact, places } from './contact.ts';
import { composites } from './composites.ts';
import { media } from './media.ts';
import { numbers } from './numbers.ts';
import { leaf, treePage } from '../framework/tree.ts';
import type { Entry } from '../home/home.ts';
import type { Saved } from './saved.ts';
import { text } from './text.ts';

const topics: Record<string, (saved: Saved) => Field[]> = {
  文本: text,
  数字: numbers,
  选项: choices,
  联系与收货: contact,
  组合字段: composites,
  附件与签名: media,
};

const groups = ({ company }: PageRequest) =>
  Object.entries(topics).map(([title, fields], index) =>
    group(`samples${index}`, title, fields(company.samples)),
  );

const withChildren = (field: Field): Field[] => [field, ...(field.children ?? []).flatMap(withChildren)];

const toRead = (field: Field): Field => ({
  ...field,
  ...readonly,
  ...(field.children && { children: field.children.map(toRead) }),
});

/** The form as it is while the user wants to see all of its fields, or only the usual ones. */
const showingAll = (groups: Group[], isWanted: boolean) =>
  groups.map((group) => ({
    ...group,
    fields: group.fields.map((field) =>
      field.dbname === 'spare' ? { ...field, visible: isWanted, nshow: isWanted } : field,
    ),
  }));

const edit = formPage({
  open: (request) => ({ title: '字段示例', groups: groups(request) }),
  changed(request) {
    if (request.event === 'ShowBillMoreFields')
      return changes(showingAll(groups(request), request.text('ismore') === '1'), []);
    const chosen = addressCard(request.text('addressID'));
    const renewed = groups(request).map((group) => ({
      ...group,
      fields: group.fields.map((field) => (field.dbname === chosen.dbname ? chosen : field)),
    }));
    return changes(renewed, [chosen.dbname!]);
  },
  save(request) {
    const fields = groups(request).flatMap(({ fields }) => fields.flatMap(withChildren));
    for (const { dbname = '' } of fields) request.company.samples.save(dbname, request.text(dbname));
    return '保存成功';
  },
});

const read: Page = (request) =>
  form(request, {
    title: '字段示例',
    groups: groups(request).map((group) => ({ ...group, fields: group.fields.map(toRead) })),
  });

/** Where the serial numbers of the form are put together. */
const serialNumbers = formPage({
  open: () => ({ title: '编辑序列号', tools: [], groups: [] }),
  save: (request) => run(request, call('window.onSaveXlhData')),
});

/** Those in stock, to choose from. */
const storedSerialNumbers = serialChoice((request) => ({
  numbers: [1, 2, 3, 4, 5, 6].map((id) => `QC26-${String(id * 37).padStart(4, '0')}`),
  chosen: request.text('Xlh'),
}));

/** The camera reads one code. */
const parcel: Page = (request) => form(request, { title: '快递单号', groups: [] });

export const pages: Pages = {
  'sysn/view/samples/Fields.ashx': edit,
  'sysn/view/samples/FieldsRead.ashx': read,
  'sysn/view/samples/Places.ashx': treePage('选择送货地点', () =>
    places.map(({ id, title }) => leaf(id, title)),
  ),
  'sysn/view/samples/SerialNumbers.ashx': serialNumbers,
  'sysn/view/samples/StoredSerialNumbers.ashx': storedSerialNumbers,
  'sysn/view/ExpressOrderScan.ashx': parcel,
};

export const entries: Entry[] = [{ title: '全部字段', ico: 'draft', url: 'sysn/view/samples/Fields.ashx' }];

export const english = {
  全部字段: 'Fields of all kinds',
  字段示例: 'Samples of fields',
  文本: 'Text',
  联系与收货: 'Contact and delivery',
  选择送货地点: 'Select a place of delivery',
  数字: 'Numbers',
  选项: 'Choices',
  组合字段: 'Fields in fields',
  附件与签名: 'Files and signatures',
};
