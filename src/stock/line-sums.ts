/** Keeps quantity, price and amounts right on the page of a stock-in line while the user types. */
import { calculate } from '@/document/expressions';
import { eventName } from '@/document/field-callback';
import { fieldsOf } from '@/document/form-fields';
import { type FormulaCall, formulaCall, showValue } from '@/document/line-formulas';
import { readNumber } from '@/document/numbers';
import { form } from '@/editor/editor-script';
import type { Field } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';

type Places = 'money' | 'number' | 'price' | 'asCalled';
type Rules = Record<string, Record<string, [formula: string, places: Places]>>;

/** What follows from the change of a column. */
const sums: Rules = {
  num1: { money1: ['@price1*@num1', 'money'], AssistNum: ['@num1*@assistBl', 'number'] },
  price1: { money1: ['@price1*@num1', 'asCalled'] },
  money1: { price1: ['@money1/@num1', 'price'] },
};

/** Some lines have a second price. */
const secondSums: Rules = {
  ...sums,
  num1: { ...sums.num1, money2: ['@price2*@num1', 'money'] },
  price2: { money2: ['@price2*@num1', 'price'] },
  money2: { price2: ['@money2/@num1', 'price'] },
};

/** What differs between the pages. */
export interface LineKind {
  rules: Rules;
  /** Other names of columns. */
  aliases: Record<string, string>;
  /** How formulas of the server call the quantity; without one, the page has no such formulas. */
  quantity?: string;
}

const aliases = { Num1: 'num1', Price1: 'price1', Money1: 'money1', AssistBl: 'assistBl' };

export const lineOfApplication: LineKind = { rules: sums, aliases, quantity: 'Num1' };
export const lineOfStockIn: LineKind = { rules: sums, aliases: {}, quantity: 'num1' };
export const lineOfList: LineKind = { rules: secondSums, aliases: {} };

/** Fields that count as 0 without a value; the server can't save a line that lacks them. */
const zeros = ['assistBl', 'AssistNum', 'js'];

const QUANTITY = 'num1';

type Numbers = Map<string, number>;

export class LineSums {
  /** The field whose formula ran last keeps what was typed into it. */
  private typedFormula = '';

  constructor(private readonly kind: LineKind) {}

  /** Before the page takes its document. */
  fillZeros(): void {
    for (const field of fieldsOf(windowDocument()?.body.bill?.groups)) {
      if (zeros.includes(this.columnOf(field.dbname)) && !field.value) field.value = '0';
    }
  }

  change(field: Field): void {
    const call = formulaCall(field);
    if (call && (this.kind.quantity || eventName(field)?.includes('client:'))) this.workOut(call);
  }

  private columnOf(name = ''): string {
    return this.kind.aliases[name] ?? name;
  }

  private isSum(column: string): boolean {
    return column in this.kind.rules || zeros.includes(column);
  }

  private isFormulaField(column: string): boolean {
    return Boolean(this.kind.quantity) && column.includes('formula_');
  }

  private workOut({ column: typed, places = 0, formula }: FormulaCall): void {
    const numbers = this.numbersNow();
    const results: Record<string, string | number> = {};
    const follows = this.kind.rules[this.columnOf(typed)];
    for (const [column, [text, kind]] of Object.entries(follows ?? {})) {
      const result = calculate(text, (name) => numbers.get(name) ?? 0);
      // Nothing is divided by 0.
      if (result !== undefined) results[column] = Bill.FormatNumber(result, decimals(kind, places));
    }
    if (!follows && formula && this.kind.quantity) {
      const [target = '', expression = ''] = formula.split('=');
      const column = this.columnOf(target.replace('@', '').trim());
      const result = calculate(expression, (name) => this.operand(numbers, name));
      if (result === undefined) return;
      this.typedFormula = typed;
      results[column] = Bill.FormatNumber(result, decimals('number'));
      if (column === QUANTITY) {
        this.write(results, new Map(), typed);
        return this.workOut({ column, places });
      }
    }
    this.write(results, numbers, typed);
  }

  private numbersNow(): Numbers {
    const numbers: Numbers = new Map();
    for (const { dbname, value } of fieldsOf(form().bill.groups)) {
      const column = this.columnOf(dbname);
      const number = readNumber(value ?? '');
      if (zeros.includes(column)) numbers.set(column, number || 0);
      else if (this.isSum(column) || this.isFormulaField(column)) numbers.set(column, number);
    }
    return numbers;
  }

  /** What formulas of the server may name. */
  private operand(numbers: Numbers, name: string): number | null {
    if (name === this.kind.quantity) return numbers.get(QUANTITY) ?? 0;
    return this.isFormulaField(name) ? (numbers.get(name) ?? null) : null;
  }

  /** Writes all fields but the one that is typed into: results as they were worked out, the others as numbers. */
  private write(results: Record<string, string | number>, numbers: Numbers, typed: string): void {
    for (const field of fieldsOf(form().bill.groups)) {
      const { dbname = '' } = field;
      const column = this.columnOf(dbname);
      const isFormula = this.isFormulaField(column);
      if (dbname === typed || (isFormula && dbname === this.typedFormula)) continue;
      const number = numbers.get(column);
      const value =
        results[column] ??
        (isFormula && number !== undefined ? Bill.FormatNumber(number, decimals('number')) : number);
      if (value !== undefined && !Number.isNaN(Number(value))) showValue(field, value);
    }
  }
}

function decimals(places: Places, called = 0): number {
  const { moneybit, numberbit, pricebit } = windowDocument()?.header ?? {};
  return (
    Number({ money: moneybit, number: numberbit, price: pricebit?.store, asCalled: called }[places]) || 0
  );
}
