/**
 * Keeps the numbers of a line right while the user types on the page on which it is edited. What follows from the
 * change of a column is told as a table; the server's columns may bring formulas of their own.
 */
import { calculate } from '@/document/expressions';
import { eventName } from '@/document/field-callback';
import { fieldsOf } from '@/document/form-fields';
import { type FormulaCall, formulaCall, showValue } from '@/document/line-formulas';
import { decimals, follow, type Results, type Rules } from '@/document/line-rules';
import { readNumber } from '@/document/numbers';
import type { Field } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import { form } from './editor-script';

/** What differs between the pages. */
export interface LineKind {
  rules: Rules;
  /** Other names of columns. */
  aliases?: Record<string, string>;
  /** Fields that count as 0 without a value; the server can't save a line that lacks them. */
  zeros?: readonly string[];
  /** Numbers that nothing follows from. */
  others?: readonly string[];
  /** How formulas of the server call the quantity; without one, the page has no such formulas. */
  quantity?: string;
  /** What a table can't tell: changes the numbers that its formulas start from, and gives results of its own. */
  prepare?(typed: string, numbers: Numbers, places: number): Results;
}

const QUANTITY = 'num1';

export type Numbers = Map<string, number>;

export class LineSums {
  /** The field whose formula ran last keeps what was typed into it. */
  private typedFormula = '';

  constructor(private readonly kind: LineKind) {}

  /** Before the page takes its document. */
  fillZeros(): void {
    for (const field of fieldsOf(windowDocument()?.body.bill?.groups)) {
      if (this.isZero(this.columnOf(field.dbname)) && !field.value) field.value = '0';
    }
  }

  /** Works out what follows from a field; what that is may be told otherwise than by its event. */
  change(field: Field, call = formulaCall(field)): void {
    if (!call || !(this.kind.quantity || eventName(field)?.includes('client:'))) return;
    try {
      this.workOut(call);
    } catch (error) {
      // The server's tables can't be read: what was typed stands alone.
      if (!(error instanceof SyntaxError)) throw error;
    }
  }

  private columnOf(name = ''): string {
    return this.kind.aliases?.[name] ?? name;
  }

  private isZero(column: string): boolean {
    return Boolean(this.kind.zeros?.includes(column));
  }

  private isNumber(column: string): boolean {
    const { rules, others } = this.kind;
    return column in rules || this.isZero(column) || Boolean(others?.includes(column));
  }

  private isFormulaField(column: string): boolean {
    return Boolean(this.kind.quantity) && column.includes('formula_');
  }

  private workOut({ column: typed, places = 0, formula }: FormulaCall): void {
    const numbers = this.numbersNow();
    const changed = this.columnOf(typed);
    const results = this.kind.prepare?.(changed, numbers, places) ?? {};
    const follows = this.kind.rules[changed];
    const followed = follow(follows ?? {}, (name) => numbers.get(name) ?? 0, places);
    for (const column of Object.keys(followed)) numbers.set(column, Number(followed[column]));
    Object.assign(results, followed);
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
      if (this.isZero(column)) numbers.set(column, number || 0);
      else if (this.isNumber(column) || this.isFormulaField(column)) numbers.set(column, number);
    }
    return numbers;
  }

  /** What formulas of the server may name. */
  private operand(numbers: Numbers, name: string): number | null {
    if (name === this.kind.quantity) return numbers.get(QUANTITY) ?? 0;
    return this.isFormulaField(name) ? (numbers.get(name) ?? null) : null;
  }

  /** Writes all fields but the one that is typed into: results as they were worked out, the others as numbers. */
  private write(results: Results, numbers: Numbers, typed: string): void {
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
