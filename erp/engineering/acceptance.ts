/** Work on a construction is accepted item by item; what isn't as it should be is to be mended. */
import { readList } from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import { required, tells } from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { type Pages, refuse } from '../framework/page.ts';
import { records } from '../framework/records.ts';
import type { Entry } from '../home/home.ts';
import { type CheckItem, itemGroup, pickersIn, readItems } from './check-items.ts';
import { addSiteRecord, siteRecords } from './site-lists.ts';

const folder = 'sysn/view/sales/construction/';
const list = {
  dbname: 'QualityAcceptanceList',
  title: '验收明细',
  result: 'AcceptanceItemResult',
  type: 'AcceptanceType',
};

/** The last acceptance, at which something had to be mended. */
const last = records((company) => ({
  type: 2,
  items: [
    { id: 1, title: '桥架接地', isPassed: false, mending: '补装两处跨接线', isDone: true },
    { id: 2, title: '桥架水平度', isPassed: true, mending: '' },
    { id: 3, title: '基础标高', isPassed: false, mending: '二次灌浆找平' },
  ] as CheckItem[],
  /** What the list shows of it. */
  record: siteRecords(company).QualityAcceptanceList!.at(-1)!,
}));

const acceptance = formPage({
  open({ company, query }) {
    const isAgain = query.has('ord');
    const { type, items } = isAgain ? last(company) : { type: 1, items: [] };
    return {
      title: isAgain ? '质量验收修改' : '质量验收添加',
      groups: [
        field.group('base', '基本信息', [
          field.select('project', '工程项目', 1, field.options(company.projects), required),
          field.select('AcceptanceType', '验收类型', type, field.choices(['按任务验收', '整体验收']), {
            ...required,
            ...tells('AcceptanceTypeChange'),
          }),
        ]),
        itemGroup(list, items),
      ],
    };
  },
  /** Items belong to a kind of acceptance. */
  changed(request) {
    if (readList(request.text(list.dbname)).length > 1)
      request.confirm('更换验收类型会清空验收项，是否继续？');
  },
  save(request) {
    const { company, query } = request;
    const items = readItems(request, list);
    const toMend = items.filter(({ mending }) => mending);
    const { title: project } =
      company.projects.find(({ id }) => id === request.number('project')) ?? refuse('请选择工程项目');
    const hasPassed = items.every(({ isPassed }) => isPassed);
    const state = `待审批|${hasPassed ? '合格' : '不合格'}`;
    const shown = { title: `${project}验收`, project, amount: items.length, unit: '项', state };

    const acceptance = last(company);
    Object.assign(acceptance, { type: request.number('AcceptanceType'), items });
    if (query.has('ord')) Object.assign(acceptance.record, shown);
    else {
      acceptance.record = addSiteRecord(company, 'QualityAcceptanceList', shown);
      for (const { title, mending } of toMend) {
        const issue = { title: `${title}，${mending}`, project, amount: 1, unit: '处', state: '未整改' };
        addSiteRecord(company, 'IssuesList', issue);
      }
    }
    if (toMend.length) return '保存成功，整改要求已发出';
    return hasPassed ? '验收成功' : '保存成功';
  },
});

export const pages: Pages = { [`${folder}QualityAcceptance.ashx`]: acceptance, ...pickersIn(folder) };

export const entries: Entry[] = [
  { title: '整改复验', ico: 'approval', subject: 'site', url: `${folder}QualityAcceptance.ashx?ord=1` },
];

export const english = {
  质量验收: 'Acceptance of work',
  质量验收添加: 'New acceptance',
  质量验收修改: 'Change acceptance',
  整改复验: 'Look at mended work',
  验收明细: 'Acceptance lines',
  验收类型: 'Kind of acceptance',
  按任务验收: 'By task',
  整体验收: 'As a whole',
  验收项: 'Item ',
  项: 'items',
  '更换验收类型会清空验收项，是否继续？': 'Another kind of acceptance removes the items. Go on?',
  '保存成功，整改要求已发出': 'Saved successfully. What to mend was sent',
  验收成功: 'Accepted successfully',
};
