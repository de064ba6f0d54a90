import { expect, it } from 'vitest';
import { type FillOptions, type Placeholder, fillTemplate } from './templates';

const values: Record<string, unknown> = {
  id: 7,
  id2: 8,
  name: '张三 & {@id}',
  empty: null,
  size: '3,5+ (50%) #1',
  note: 'see\nhttp://a.b:80/c?d=e',
  address: '/sysa/a.asp?ord=1',
  key: 'a%2Fb%3D',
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
  // Ordinary values stand in an address as they are.
  ['a.ashx?n={@name}&e={@empty}', { url: true }, 'a.ashx?n=张三 %26 {@id}&e='],
  ['a.ashx?s={@size}', { url: true }, 'a.ashx?s=3,5%2B (50%25) %231'],
  ['a.ashx?s={@note}', { url: true }, 'a.ashx?s=see%0Ahttp%3A//a.b:80/c?d=e'],
  ['a.ashx?k={@key}&s={@size}', { url: true, encoded: true }, 'a.ashx?k=a%2Fb%3D&s=3,5%2B (50%25) %231'],
  ['{@address}', { url: true }, '/sysa/a.asp?ord=1'],
  ['{@unknown}', {}, '{@unknown}'],
])('fills %s', (template, options, result) =>
  expect(fillTemplate(template, (name) => values[name], options)).toBe(result),
);
