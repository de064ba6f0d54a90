import { expect, test, vi } from 'vitest';
import { reactive } from 'vue';
import { clone } from '@/shell/clone';
import { lateMembers } from './late-members';

const makeLate = lateMembers('name', 'lines');

function lateRecord() {
  const make = vi.fn(() => ({ name: 'tea', lines: ['a'] }));
  const record: { count: number; name?: string; lines?: string[] } = { count: 1 };
  makeLate(record, make);
  return { record, make };
}

test('members are made once, when something first asks for one', () => {
  const { record, make } = lateRecord();
  const shown = reactive(record);
  expect(shown.count).toBe(1);
  expect(make).not.toHaveBeenCalled();
  expect(shown.lines).toEqual(['a']);
  shown.lines!.push('b');
  expect([record.name, record.lines]).toEqual(['tea', ['a', 'b']]);
  expect(make).toHaveBeenCalledOnce();
});

test.each<[string, (record: object) => object]>([
  ['JSON', (record) => JSON.parse(JSON.stringify(record)) as object],
  ['a clone', clone],
  ['its members', (record) => ({ ...record })],
])('a copy through %s has all members', (_, copy) => {
  expect(copy(lateRecord().record)).toMatchObject({ count: 1, name: 'tea', lines: ['a'] });
});

test('a member that is set leaves the others as they are made', () => {
  for (const wrap of [(record: object) => record, reactive]) {
    const { record } = lateRecord();
    Object.assign(wrap(record), { name: 'coffee' });
    expect(record).toMatchObject({ name: 'coffee', lines: ['a'] });
  }
});
