import { expect, it } from 'vitest';
import type { Field } from '@/shell/page-document';
import {
  DefaultNumberControl,
  type DetailedNumber,
  NumberTextControl,
  ProductionNumberControl,
  WageShareControl,
} from './detailed-number';
import { type ControlKind, edit, openFakeForm } from './fake-form';

type Kind = ControlKind<DetailedNumber>;
type Value = Field['value'];

const header = { numberbit: 2, ratebit: 1 };

it.each<[Kind: Kind, field: Field, value: Value]>([
  [NumberTextControl, { value: '7', defvalue: '3' }, '3.00'],
  [NumberTextControl, {}, '0.00'],
  [NumberTextControl, { value: 12, unit: '%' }, '12.0'],
  [ProductionNumberControl, { value: '5', defvalue: '3' }, '5.00'],
  [ProductionNumberControl, { defvalue: '3' }, '3.00'],
  [WageShareControl, { value: '5', defvalue: '0' }, '0.00'],
  [DefaultNumberControl, { value: '5', defvalue: '3', numbit: 1 }, '3.0'],
])('%s starts from %j with %j', (Kind, field, value) => {
  expect(openFakeForm(header).show(Kind, field).datas.value).toBe(value);
});

it.each<[Kind: Kind, field: Field, texts: string[], value: Value, event: unknown[], ...toasts: string[]]>([
  [NumberTextControl, { max: 100, min: 5 }, ['10', '101', '1'], '1.00', ['inputtextchange', 2]],
  [NumberTextControl, { value: 120, max: 100 }, [], 100, ['inputtextchange', 2], '不可高于上限:100'],
  [ProductionNumberControl, { value: 4 }, ['7', ''], '4.00', ['inputtextend', 2]],
  [ProductionNumberControl, { max: 3 }, ['5'], '5.00', ['inputtextend', 2]],
  [ProductionNumberControl, {}, ['-5'], '0.00', ['inputtextend', 2]],
  [NumberTextControl, { display: 'locked' }, ['7'], '7', ['inputtextchange', 2]],
])('%s with %j, after typing %j, holds %j', (Kind, field, texts, value, event, ...toasts) => {
  const form = openFakeForm(header);
  const control = form.show(Kind, field, { index: 2 });
  edit(control, ...texts);
  expect([control.datas.value, ...form.toasts()]).toEqual([value, ...toasts]);
  expect(form.events().pop()).toEqual(event);
});

it('the page hears once of a number that changes as its input is left', () => {
  const form = openFakeForm(header);
  edit(form.show(NumberTextControl, { value: 120, max: 100 }));
  expect(form.events()).toEqual([['inputtextchange']]);
});

it('nothing follows from a number that goes out of sight while it is typed into', () => {
  const form = openFakeForm(header);
  const control = form.show(NumberTextControl, { value: 5 });
  control.focus();
  control.datas.visible = false;
  control.format();
  expect(form.events()).toEqual([]);
});

it('what a number is made up of is edited where its unit says so', () => {
  const form = openFakeForm(header);
  const show = (Kind: Kind, field: Field & { clickable?: boolean }) => {
    const control = form.show(Kind, field);
    control.editDetail();
    return [control.suffix, control.hasDetails, ...form.events()];
  };
  const unit = '个<a title="x">编辑</a>';
  expect(show(NumberTextControl, { unit })).toEqual(['个', true, ['editdetail']]);
  expect(show(NumberTextControl, { unit: '<a>扫</a>' }).slice(0, 2)).toEqual(['', false]);
  expect(show(ProductionNumberControl, { unit, clickable: true })).toEqual(['', true, ['editdetail']]);
  expect(show(ProductionNumberControl, { unit })).toEqual(['', true]);
});

it('a locked number can be typed into', () => {
  const form = openFakeForm(header);
  const isTyped = (Kind: Kind, display: string) => !form.show(Kind, { display }).isPlain;
  for (const Kind of [NumberTextControl, ProductionNumberControl]) {
    expect(['locked', 'readonly', 'disedit'].map((display) => isTyped(Kind, display))).toEqual([
      true,
      false,
      false,
    ]);
  }
});
