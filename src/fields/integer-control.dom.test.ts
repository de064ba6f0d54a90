/*
 * Checks which value a whole number starts with and what remains after a series of inputs. Each
 * text in a series is the whole content of the input after a key, so a value that the field has
 * put there itself is part of the next text.
 */
import { expect, it } from 'vitest';
import type { Field } from '@/shell/page-document';
import { edit, openFakeForm } from './fake-form';
import { IntegerControl } from './integer-control';

type Value = Field['value'];

// The types matter, as `toBe` is strict: without `numbit` the value is a number even though the
// header asks for two decimals; with it, text.
it.each<[field: Field, value: Value]>([
  [{}, 0],
  [{ value: '7' }, 7],
  [{ value: '', defvalue: '3' }, 3],
  [{ value: '5', numbit: 2 }, '5.00'],
  [{ dbname: 'fkdays', value: '' }, ''],
])('%j starts with %j', (field, value) => {
  expect(openFakeForm({ numberbit: 2 }).show(IntegerControl, field).datas.value).toBe(value);
});

const low = ['不可低于下限:10'];
const high = '不可高于上限:50';

// After "2" rises to 10, typing 5 gives "105", which means 25, not 105. Likewise 3 and then "106"
// ends as 36, and 4 and then "105" as 45.
it.each<[what: string, field: Field, texts: string[], value: Value, ...toasts: string[]]>([
  ['rises to its minimum at once', { min: 10 }, ['5'], 10, '不可低于下限:10'],
  [
    'is typed on, and back, behind its minimum',
    { min: 10 },
    ['2', '105', '2', '1', '3', '106'],
    36,
    ...low,
    ...low,
    ...low,
  ],
  [
    'is judged as it was typed',
    { min: 10, max: 50 },
    ['7', '105', '1', '4', '105'],
    45,
    ...low,
    high,
    ...low,
  ],
  ['goes back from above its maximum', { max: 50 }, ['5', '51'], 5, '不可高于上限:50'],
  ['has nine digits', {}, ['123456789', '1234567890'], 123456789],
  ['can be given a fraction', {}, ['2', '2.', '2.5'], 2.5],
  ['is 0 for what is no number', {}, ['1e5'], 0],
  ['has no more digits than the server takes', { maxl: 3 }, ['123', '1234'], 123],
  ['of a payment term is at least 1', { dbname: 'fkdays' }, ['0'], 1],
  ['of an instalment’s term may be 0', { dbname: 'FkDays' }, ['0'], 0],
  ['stays when nothing is typed', { value: 8 }, [], 8],
  ['comes back when what was typed is deleted', { value: 8 }, ['9', ''], 8],
])('a whole number %s', (_what, field, texts, value, ...toasts) => {
  const form = openFakeForm();
  const control = form.show(IntegerControl, field);
  edit(control, ...texts);
  expect([control.datas.value, ...form.toasts()]).toEqual([value, ...toasts]);
  // Typing ends with both events even if the old value comes back, as with 8; a visit without
  // typing must report nothing at all.
  expect(form.events().slice(-2)).toEqual(texts.length ? [['inputtextchange'], ['changeitem']] : []);
});
