import type { Field } from '../../src/shell/page-document.ts';
import { choices as optionsOf, date, dates, field, select } from '../framework/fields.ts';
import type { Saved } from './saved.ts';

const options = optionsOf(['生产采购', '备货采购', '项目采购', '办公采购']);

/** So many that they have a page of their own. */
const stations = optionsOf(
  Array.from(
    { length: 200 },
    (_, index) => `${'东南西北'[index % 4]}区工位${String(index + 1).padStart(3, '0')}`,
  ),
);

/** A choice of several options, or of one that stands on the form with the others. */
const choice = (uitype: string, dbname: string, title: string, value: string, more: Partial<Field> = {}) => {
  const chosen = value.split(',');
  const text = options.filter(({ v }) => chosen.includes(String(v))).map(({ n }) => n);
  return field(uitype, dbname, title, value, { text: text.join(','), source: { options }, ...more });
};

const node = (text: string, value: number, names: string[] = []) => ({
  text,
  value,
  nodes: names.map((text, index) => ({ text, value: value * 10 + index + 1 })),
});
const nodes = [node('华东', 1, ['上海', '杭州', '南京']), node('华南', 2, ['广州', '深圳']), node('海外', 3)];

function tree(dbname: string, title: string, value: string): Field {
  const [first, second] = value.split(',');
  const region = nodes.find(({ value }) => String(value) === first);
  const city = region?.nodes.find(({ value }) => String(value) === second);
  const text = [region, city].flatMap((node) => node?.text ?? []).join(',');
  return field('treebox', dbname, title, value, { text, source: { tree: { nodes } } });
}

export const choices = (saved: Saved): Field[] => [
  ...saved.twice((...place) => select(...place, options), 'selectbox', '单选', '2'),
  select('station', '工位', saved.value('station'), stations),
  ...saved.twice(
    (...place) => choice('checkbox', ...place, { discheckvalues: '4' }),
    'checkbox',
    '多选',
    '1,3',
  ),
  ...saved.twice((...place) => choice('radioboxs', ...place), 'radioboxs', '单选按钮', '2'),
  ...saved.twice(tree, 'treebox', '两级选项', '1,12'),
  ...saved.twice(date, 'datebox', '日期', '2024-06-07'),
  ...saved.twice(dates, 'rangefield', '日期范围', '2024-06-07,2024-06-21'),
];

export const english = {
  单选: 'One of several',
  工位: 'Workstation',
  多选: 'Several',
  单选按钮: 'One of those shown',
  两级选项: 'Place',
  华东: 'East',
  华南: 'South',
  海外: 'Abroad',
  日期范围: 'Between two days',
};
