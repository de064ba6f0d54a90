/*
 * Draws each kind of control as a cell of a list whose column has a default, once with a value of
 * its own and once without. The row's value has to win, and the default may fill in only where
 * there is none.
 */
import { expect, it } from 'vitest';
import type { Field } from '@/shell/page-document';
import { NumberTextControl, ProductionNumberControl, WageShareControl } from './detailed-number';
import { type ControlKind, openFakeForm } from './fake-form';
import type { FieldControl } from './field-control';
import { IntegerControl } from './integer-control';
import { LinkControl } from './link-control';
import { MoneyControl } from './money-control';
import { NoneControl } from './none-control';
import { NumberControl } from './number-control';
import { ProductionSelectControl } from './production-select-control';
import { RichTextControl } from './rich-text-control';
import { SelectControl } from './select-control';
import { StepperControl } from './stepper-control';
import { TreeControl } from './tree-control';

/** A column that the company has added to a list. */
const own = '@sys_mforlist_1';
/**
 * Holds both 1 and 3, so that the row's value and the default can each be chosen.
 */
const source = { options: [1, 2, 3].map((v) => ({ n: `N${v}`, v })) };

it.each<[Kind: ControlKind<FieldControl>, column?: Field]>([
  [NumberControl, { dbname: own }],
  [MoneyControl, { dbname: own }],
  [IntegerControl, { dbname: own }],
  [StepperControl],
  [StepperControl, { dbname: own }],
  [SelectControl, { dbname: own, source }],
  [TreeControl, { dbname: own }],
  [LinkControl],
  [LinkControl, { defvalue: '__json:{"fieldvalue":3}' }],
  [NoneControl],
  [RichTextControl],
  [NumberTextControl],
  [ProductionNumberControl, { dbname: own }],
  [WageShareControl],
  [ProductionSelectControl, { source }],
])('%s: a row keeps its value where its column %j has a default', (Kind, column) => {
  const { show } = openFakeForm();
  // Later spreads win: a column may replace the default '3', as the link's JSON form does, and the
  // cell adds its value last.
  const start = (cell: Field) => show(Kind, { defvalue: '3', ...column, ...cell, index: 4 }).datas.value;
  // Compared as numbers, since a value may be held as text or as a number.
  expect([start({ value: '1', text: '1' }), start({})].map(Number)).toEqual([1, 3]);
});
