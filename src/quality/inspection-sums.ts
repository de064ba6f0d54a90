/**
 * The quantities and shares of an inspection, which follow each other while the inspector types: how much was looked
 * at, how large a sample that was, and how much of it passed and failed.
 */
import { toRaw } from 'vue';
import { eventName, runClientFormula } from '@/document/field-callback';
import { readNumber, withoutNoise } from '@/document/numbers';
import { rounding } from '@/editor/rounding';
import { NumberInput } from '@/fields/number-input';
import { findPresent } from '@/fields/present-fields';
import { registerFormulas } from '@/shell/commands';
import type { Field } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';

/** Quantities, and shares in percent. The sampling rate is the share of the sample in what was looked at. */
const names = ['Recnum', 'NumQC', 'QTRate', 'OkNum', 'FailNum', 'OKRate', 'FailRate'] as const;
export type InspectionNumber = (typeof names)[number];
export type InspectionNumbers = Record<InspectionNumber, number>;

export interface InspectionKind {
  /** What passes and fails is part of a sample, not of all that was looked at. */
  isSample: boolean;
  /** The decimals of quantities, and those of shares. */
  places: number;
  ratePlaces: number;
}

/** A share of nothing is 0. */
export const share = (part: number, whole: number) => (whole ? (part / whole) * 100 : 0);

/** What follows from a number that was changed. */
export function sumsAfter(
  changed: InspectionNumber,
  numbers: InspectionNumbers,
  { isSample, places, ratePlaces }: InspectionKind,
): Partial<Record<InspectionNumber, string | number>> {
  const results: Partial<Record<InspectionNumber, string | number>> = {};
  const now = { ...numbers };
  const set = (name: InspectionNumber, value: number, decimals: number) => {
    // Decimals may be cut off, so 7.999999999999999 has to be the 8 that it stands for.
    const result = Bill.FormatNumber(withoutNoise(value), decimals);
    results[name] = result;
    now[name] = Number(result);
  };

  if (changed === 'OKRate' || changed === 'FailRate') return results;
  if (changed === 'QTRate') set('NumQC', (now.Recnum * now.QTRate) / 100, places);
  if (changed === 'Recnum' || changed === 'NumQC') set('QTRate', share(now.NumQC, now.Recnum), ratePlaces);
  const isOfSample = isSample || changed === 'NumQC' || changed === 'QTRate';
  const all = isOfSample ? now.NumQC : now.Recnum;
  if (changed === 'OkNum') set('FailNum', all - now.OkNum, places);
  else set('OkNum', all - now.FailNum, places);
  set('OKRate', share(now.OkNum, all), ratePlaces);
  set('FailRate', all && 100 - now.OKRate, ratePlaces);
  return results;
}

/** Servers write some of the names in another way. */
const others: Record<string, InspectionNumber | undefined> = { recnum: 'Recnum', NumQc: 'NumQC' };
const numberNamed = (name = ''): InspectionNumber | undefined =>
  others[name] ?? names.find((known) => known === name);
export const isInspectionNumber = (name?: string) => numberNamed(name) !== undefined;

/** Works out what follows from a field, among the fields of one product. The one that is typed into stays as it is. */
export function workOutInspection(
  fields: readonly Field[],
  typed: string,
  mode: string | number,
  places: string | number,
): void {
  const changed = numberNamed(typed);
  if (!changed) return;
  const numbers = { Recnum: 0, NumQC: 0, QTRate: 0, OkNum: 0, FailNum: 0, OKRate: 0, FailRate: 0 };
  for (const { dbname, value } of fields) {
    const name = numberNamed(dbname);
    if (name) numbers[name] = readNumber(value) || 0;
  }
  const kind = {
    isSample: Number(mode) === 1,
    places: Number(places) || 0,
    ratePlaces: windowDocument()?.header.ratebit ?? 0,
  };
  const results = sumsAfter(changed, numbers, kind);
  for (const field of fields) {
    const name = numberNamed(field.dbname);
    if (name && name !== changed) field.value = field.text = results[name] ?? numbers[name];
  }
}

/**
 * Works out what follows from the input of a field. Numbers also tell the page that they were left. Who has only looked
 * into one has entered nothing: a rounded rate would change the sample that it comes from.
 */
export function followInput(field: Field): void {
  const control = findPresent(({ datas }) => toRaw(datas) === toRaw(field));
  const isEntered = !(control instanceof NumberInput) || control.wasTyped;
  if (isEntered) runClientFormula(eventName(field) ?? '');
}

declare global {
  interface FormHooks {
    HandleFieldFormul?(typed: string, mode: string | number, places: string | number): void;
  }
}

/**
 * Lets fields ask for that with `client:HandleFieldFormul("OkNum",1,2)`: the name, 1 for a sample, and decimals. `fields`
 * gives those of the product that is typed into. Private scripts may call the function, and that for decimals, by name.
 */
export function numbersFollow(fields: () => readonly Field[]): void {
  const HandleFieldFormul: NonNullable<FormHooks['HandleFieldFormul']> = (typed, mode, places) =>
    workOutInspection(fields(), typed, mode, places);
  registerFormulas({ HandleFieldFormul });
  Object.assign(window, { HandleFieldFormul, ...rounding });
}
