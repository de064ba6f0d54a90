import { expect, it } from 'vitest';
import { type FillOptions, type Placeholder, fillTemplate } from './templates';

const values: Record<string, unknown> = {
  id: 7,
  id2: 8,
  name: '张三 & {@id}',
  empty: null,
  address: '/sysa/a.asp?ord=1',
};
const every: Placeholder[] = ['{@name}', '@[name]', '@{name}', '@name'];

it.each<[string, FillOptions, string]>([
  ['{@id}-{@id2}-{@id}', {}, '7-8-7'],
  ['{@id}, @id, @[id], @{id}', {}, '7, @id, @[id], @{id}'],
  ['{@id}, @id2, @[id], @{id}', { placeholders: every }, '7, 8, 7, 7'],
  [
    'a.ashx?id=@[id]&id=@[id]&id2=@[id2]',
    { placeholders: ['@[name]'], once: true },
    'a.ashx?id=7&id=@[id]&id2=8',
  ],
  ['{@name}', {}, '张三 & {@id}'],
  ['a.ashx?n={@name}&e={@empty}', { url: true }, 'a.ashx?n=%E5%BC%A0%E4%B8%89%20%26%20%7B%40id%7D&e='],
  ['{@address}', { url: true }, '/sysa/a.asp?ord=1'],
  ['{@unknown}', {}, '{@unknown}'],
])('fills %s', (template, options, result) =>
  expect(fillTemplate(template, (name) => values[name], options)).toBe(result),
);
