import { expect, test } from 'vitest';
import { installDocumentHelpers } from '@/document/document';
import { openFakePage } from '@/shell/fake-page';
import type { DocumentBody, Field, Group } from '@/shell/page-document';
import { dealCallbackData } from './renewed-fields';

const group = (...fields: Field[]): Group => ({ fields });
const old = (id: string): Field => ({ id, value: 'old' });
const made = [group({ id: 'a', value: 'new' }, { id: 'd', value: 'new' }), group({ id: 'c', value: 'new' })];

test.each<[string, DocumentBody, string[]]>([
  ['a callback', { callback: { newbill: { groups: [...made, group()] } } }, ['new', 'new', 'old']],
  ['a bill', { bill: { groups: made } }, ['new', 'new', 'old']],
  ['a callback without a bill', { callback: {}, bill: { groups: made } }, ['old', 'old', 'old']],
  ['nothing', {}, ['old', 'old', 'old']],
])('fields are renewed from %s where they stand already', (_, body, expected) => {
  openFakePage();
  installDocumentHelpers();
  // The field "c" stands in another group than its answer, one of the fields is missing, and one is there twice.
  const form = [group(old('a'), undefined as never, old('a'), old('c'))];
  const [{ fields }] = dealCallbackData({}, { header: {}, body }, form) as [Group];
  expect(fields.flatMap((field) => field?.value ?? [])).toEqual(expected);
});
