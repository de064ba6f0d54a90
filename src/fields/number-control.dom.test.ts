/*
 * Checks how NumberControl writes out the number a record brings, and what typing, leaving,
 * formulas and the check before a save do to it. Each test builds a control from a record on a
 * fresh form with two decimals. Where a user is played, edit enters the texts one after the other
 * and then leaves the input, so that the bounds and decimals of the end apply. Reading the events
 * or toasts of the form also empties them, so a second reading holds only what came since the
 * first.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import type { Field } from '@/shell/page-document';
import { edit, type FakeForm, openFakeForm } from './fake-form';
import { NumberControl } from './number-control';

type Value = Field['value'];

const custom = '!B__SysCusmf_1';

let form: FakeForm;

beforeEach(() => {
  form = openFakeForm({ numberbit: 2, moneybit: 2 });
});

describe('a number field', () => {
  // The number 0 gives way to a default of 5, whereas the text "0" counts as written and becomes
  // "0.00". With an empty default, takeDefaults sets a bare 0, which written() hands on without
  // decimals. A custom field is the other way round: its default replaces even a sent 7, unless
  // valfilled is set.
  it.each<[what: string, field: Field, value: Value]>([
    ['takes its own places', { value: 12, numbit: 3 }, '12.000'],
    ['takes its default for the number 0', { value: 0, defvalue: '5' }, '5.00'],
    ['keeps a zero that was written', { value: '0', defvalue: '5' }, '0.00'],
    ['shows a plain 0 where the default is empty', { defvalue: '' }, 0],
    ['stays empty without a default', {}, ''],
    ['takes the places of rates with a percent sign', { value: '12.345', unit: '%', ratebit: 1 }, '12.3'],
    ['drops what is no number', { dbname: '!Gxbz_1', value: 'abc' }, ''],
    ['starts a custom field with its default', { dbname: custom, value: '7', defvalue: '5' }, '5.00'],
    ['unless it was filled in', { dbname: custom, value: '7', defvalue: '5', valfilled: true }, '7.00'],
    ['or has no default', { dbname: custom, value: '7' }, '7.00'],
  ])('%s', (_what, field, value) => {
    expect(form.show(NumberControl, field).datas.value).toBe(value);
  });

  // The record starts with "100.00" as its text. plainText must therefore test for an empty value
  // and not for a falsy one: with a result of 0, the plain "value or text" would show the old
  // text.
  it('shows the result of a formula with its places, also when that is 0', () => {
    const rate = { value: '100', unit: '%', ratebit: 2, formula: '@a/@b*100%' };
    const control = form.show(NumberControl, rate);
    const shown = [92.8571, 0].map((result) => {
      control.datas.value = result;
      return control.plainText;
    });
    expect(shown).toEqual(['92.86', '0.00']);
  });

  // The spread carries along what the first control left in the record. From a fresh record with 7
  // and a default of 5, the custom field would start with 5.00 again, and the entry would be lost.
  it('keeps what the user entered when an answer puts a copy of its record in its place', () => {
    const { datas } = form.show(NumberControl, { dbname: custom, defvalue: '5' });
    datas.value = '7';
    expect(form.show(NumberControl, { ...datas }).datas.value).toBe('7.00');
  });

  // Typing and leaving have different rules. While typing, 1000 over a maximum of 100 silently
  // gives way to the last accepted 100, and "12.345" to "12.34" with a toast. On leaving, 5 under
  // a minimum of 10 becomes the bound itself, the number 10 without decimals. "1e" still counts as
  // 1, but "1e5" as 0.
  it.each<[what: string, field: Field, texts: string[], value: Value, ...toasts: string[]]>([
    ['keeps its value when nothing is typed', { value: '5' }, [], '5.00'],
    ['keeps an empty one, too', {}, [], ''],
    ['keeps its value when all is deleted', { value: '5' }, ['1', ''], '5.00'],
    ['refuses further decimals', { title: '数量' }, ['12.34', '12.345'], '12.34', '数量 小数位超长'],
    ['takes only numbers', { value: '5' }, ['1', '1a', '1.2', '1.2.3'], '1.20'],
    ['finds the number in a pasted text', {}, ['约 1,200.5 元'], '1200.50'],
    ['but no number in a date or a fraction', { value: '5' }, ['2024-01-02', '1/2'], '5.00'],
    ['reads what an input method writes', {}, ['１２。５'], '12.50'],
    ['takes a half', {}, ['.', '.5'], '0.50'],
    ['isn’t negative', {}, ['-', '-3'], '0.00'],
    ['has no exponent', { value: '5' }, ['1', '1e', '1e5'], '0.00'],
    ['unless it was so before', { value: '-3' }, [], '-3.00'],
    ['doesn’t pass its maximum', { max: 100 }, ['100', '1000'], '100.00'],
    ['has no minimum where that is next to nothing', { min: '1e-7' }, ['0'], '0.00'],
    ['rises to its minimum', { min: 10 }, ['5'], 10, '不可低于下限:10'],
    ['rises to it when it is left empty', { min: 10 }, [], 10, '不可低于下限:10'],
    ['starts again from 0', { dbname: 'Completions', value: '3', defvalue: '8' }, ['0'], '8'],
    ['has the places of a rate', { uitype: 'ratebitbox', numbit: 3 }, ['0.5'], '0.500'],
  ])('%s', (_what, field, texts, value, ...toasts) => {
    const control = form.show(NumberControl, field);
    edit(control, ...texts);
    // Value and text must agree after leaving, since either of them may be shown.
    expect([control.datas.value, control.datas.text]).toEqual([value, value]);
    // Rows without a toast also claim that none was shown.
    expect(form.toasts()).toEqual(toasts);
  });

  it('is empty while it has the focus, and tells of what is typed and of the end', () => {
    const control = form.show(NumberControl, { value: '5' }, { index: 3, rowindex: 1 });
    control.focus();
    expect([control.typed, control.datas.value]).toEqual(['', '5.00']);
    // The device takes the focus away and gives it back.
    control.format();
    control.focus();
    // The input was left untouched within the 500 ms of BOUNCE, so format() returns before it
    // tells of an end.
    expect(form.events()).toEqual([]);
    control.typed = '7';
    expect(form.events()).toEqual([['inputtextchange', 3, 1]]);
    control.format();
    // 7 and "7.00" are the same number, so leaving tells only of the end and of no further change.
    expect(form.events()).toEqual([['inputtextend', 3, 1]]);
    expect([control.typed, control.datas.value]).toEqual(['7.00', '7.00']);
  });

  it.each([
    ['that holds again what it did', { value: '5' }, ['7', '']],
    ['at its minimum', { min: 10 }, ['5']],
  ])('tells of a number %s once more than of what was typed', (_what, field, texts) => {
    edit(form.show(NumberControl, field), ...texts);
    // One change for each typed text, and one for leaving: there the value goes from empty back to
    // 5.00, or from 5 up to 10. The page has computed with the typed number and must hear of the
    // other.
    const changes = [...texts, 'left'].map(() => ['inputtextchange']);
    expect(form.events()).toEqual([...changes, ['inputtextend']]);
  });

  it('clamps what a script has set when it is left', () => {
    const control = form.show(NumberControl, { max: 100 });
    control.datas.value = 150;
    edit(control);
    expect(control.datas.value).toBe(100);
    expect(form.toasts()).toEqual(['不可高于上限:100']);
  });

  // A late maximum doesn't limit typing, so 10 is accepted at first and becomes 8 only at the end.
  it('tells of a late maximum when it is left', () => {
    const control = form.show(NumberControl, { max: 8, isMaxLate: true });
    edit(control, '1', '10');
    expect([control.datas.value, form.toasts()]).toEqual([8, ['不可高于上限:8']]);
  });

  it('is checked by the page’s script first, which speaks for itself', () => {
    const control = form.show(NumberControl, { caption: '数量', notnull: true });
    expect(control.submitValidate(true)).toBe(false);
    expect([control.msg, form.toasts()]).toEqual(['数量不可为空', ['数量不可为空']]);
    control.datas.value = '0';
    // A zero counts as filled in, although the field must not be empty.
    expect([control.submitValidate(true), control.msg]).toEqual([true, '']);
    // When the hook refuses, the control keeps its own toast back, but the check still fails.
    window.checkNum = () => false;
    expect([control.submitValidate(true), form.toasts()]).toEqual([false, []]);
  });
});
