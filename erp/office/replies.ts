/** Replies: what an employee writes about an order, from a template or freely, with a day for the next one. */
import type { Field } from '../../src/shell/page-document.ts';
import type { Reply } from '../company/replies.ts';
import { now } from '../company/dates.ts';
import { answer, message } from '../framework/answers.ts';
import { listToRead } from '../framework/details.ts';
import { formPage } from '../framework/form.ts';
import * as field from '../framework/fields.ts';
import { type PageRequest, type Pages, refuse } from '../framework/page.ts';

const folder = 'sysa/mobilephone/systemmanage/';
/**
 * The form sends the place in this list, counted from 1: 2 is 拜访. Stored replies hold the word
 * itself, so reordering the list leaves them as they are.
 */
const ways = ['电话', '拜访', '邮件', '微信'];

export const replyAddress = (request: PageRequest, ord: number) =>
  request.address(`${folder}reply.asp?ord=${ord}`);

/**
 * Adds the parts that the four columns of repliesTo have in common, so each states just its name,
 * title and how to read its cell.
 */
const column = (dbname: string, title: string, cell: (reply: Reply) => string) => ({
  header: { dbname, title },
  cell,
  shown: true,
});

/** The replies to an order, the newest first. */
export const repliesTo = ({ company }: PageRequest, ord: number): Field =>
  listToRead(
    'replies',
    [
      column('date', '洽谈时间', ({ time }) => time),
      column('name', '洽谈人员', ({ author }) => author.name),
      column('intro', '洽谈内容', ({ text, next }) => (next ? `${text}（下次联系：${next}）` : text)),
      column('way', '跟进方式', ({ way }) => way),
    ],
    company.replies.filter(({ order }) => order === ord).toReversed(),
  );

/**
 * Numbered from 1 in the order of adding. Since new templates go to the end, the existing ones
 * keep their numbers: after three, the next gets 4.
 */
const templates = ({ company }: PageRequest) =>
  company.replyTemplates.map((n, place) => ({ n, v: place + 1 }));

/**
 * The order's number stands in the address, where both open and save read it. The last group's id,
 * plantype1_1, joins the id of the radio field with the value of 添加新日程, the same 1 that save tests
 * for.
 */
const reply = formPage({
  open: (request) => ({
    title: '洽谈添加',
    id: 'mobilephonesystemManagereply_bill',
    value: Number(request.query.get('ord')),
    groups: [
      field.group('reply', '', [
        field.field('reply', 'intro', '洽谈内容', '', {
          id: 'intro',
          source: { options: templates(request) },
          url: 'mobilephone/systemmanage/replytemplate.asp',
        }),
        field.select('way', '跟进方式', 1, field.choices(ways)),
      ]),
      field.group('schedule', '', [
        field.field('radioboxs', 'plantype1', '日程', 0, {
          id: 'plantype1',
          type: 'radiolink',
          source: {
            options: [
              { n: '不添加新日程', v: 0 },
              { n: '添加新日程', v: 1 },
            ],
          },
        }),
      ]),
      {
        ...field.group('plan', '', [
          field.date('next', '下次联系', ''),
          field.lines('title1', '日程内容', '', { id: '@title1' }),
        ]),
        id: 'plantype1_1',
      },
    ],
  }),
  save(request) {
    const { replies, user } = request.company;
    const text = request.text('intro') || refuse('请填写洽谈内容');
    // The choice decides, not the date: a day left in the field while 不添加新日程 is chosen is dropped,
    // and next is stored empty. repliesTo then shows the text without 下次联系.
    const isPlanned = request.number('plantype1') === 1;
    // Checked before the push below, so a plan without a day leaves no half-finished reply behind.
    if (isPlanned && !request.text('next')) refuse('请选择下次联系的日期');
    // Appended at the end, which repliesTo depends on when it reverses the list to show the newest
    // first. A way outside the list is stored as an empty text.
    replies.push({
      order: Number(request.query.get('ord')),
      author: user,
      time: now(),
      text,
      way: ways[request.number('way') - 1] ?? '',
      next: isPlanned ? request.text('next') : '',
    });
    return message(request, '保存成功', { target: 'close' });
  },
});

/** Adds a template, and answers all of them. */
const template = formPage({
  open: () => ({
    title: '',
    id: 'mobilephonesystemmanagereply_temp_add_bill',
    groups: [field.group('template', '', [field.lines('intro', '模板内容', '', field.required)])],
  }),
  save(request) {
    // The argument is evaluated before push runs, so an empty text is refused and nothing is
    // added.
    request.company.replyTemplates.push(request.text('intro') || refuse('请填写模板内容'));
    // Answers with the whole list, read after the push, so the options include the new template
    // under its number.
    return answer(request, { model: 'source', source: { options: templates(request) } } as object);
  },
});

export const pages: Pages = {
  [`${folder}reply.asp`]: reply,
  [`${folder}replytemplate.asp`]: template,
};

export const english = {
  洽谈添加: 'New negotiation note',
  模板内容: 'Template',
  添加新日程: 'Add new entry',
  不添加新日程: 'No new entry',
  下次联系: 'Next contact',
  日程内容: 'Entry',
  请选择下次联系的日期: 'Choose the day of the next contact',
};
