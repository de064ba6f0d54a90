/**
 * Keeps the numbers of a line right while the user types on the page on which it is edited. What follows from the
 * change of a column is told as a table; the server's columns may bring formulas of their own.
 */
import { calculate } from '@/document/expressions';
import { eventName } from '@/document/field-callback';
import { fieldNamed, fieldsOf } from '@/document/form-fields';
import {
  callOf,
  type FormulaArguments,
  type FormulaCall,
  formulaCall,
  showValue,
} from '@/document/line-formulas';
import { decimals, follow, type Results, type Rules } from '@/document/line-rules';
import { readNumber } from '@/document/numbers';
import { isEmpty } from '@/document/values';
import type { Field } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import { type EditorScript, form } from './editor-script';

/** What differs between the pages. */
export interface LineKind {
  rules: Rules;
  /** Other names of columns. */
  aliases?: Record<string, string>;
  /** Fields that count as 0 without a value; the server can't save a line that lacks them. */
  zeros?: readonly string[];
  /** Numbers that nothing follows from. */
  others?: readonly string[];
  /** Numbers that are only read. */
  given?: readonly string[];
  /** What a field shows whose formula gives no number. Without it, the field stays as it is. */
  noNumber?: string;
  /** A number that stays is left as it was written. */
  keepsDecimals?: boolean;
  /** A field that is empty or 0 counts as what it started with; but a line may be taxed at 0 %. */
  takesDefaults?: boolean;
  /** How formulas of the server call the quantity; without one, the page has no such formulas. */
  quantity?: string;
  /** They also go with the quantity itself, before its own rules; and all that they name follows each change. */
  startsWithFormula?: boolean;
  /** What was typed into the field of a formula is written anew with the next change. */
  rewritesFormulas?: boolean;
  /** Whether anything follows from a change at all. */
  accepts?(call: FormulaCall, numbers: Numbers): boolean;
  /** The rule of a change that depends on other numbers, or on the formula that comes with it. */
  ruleFor?(typed: string, numbers: Numbers, formula?: string): string;
  /** What a table can't tell: changes the numbers that its formulas start from, and gives results of its own. */
  prepare?(typed: string, numbers: Numbers, places: number): Results;
  /** Goes on once all has been written. */
  end?(typed: string, numbers: Numbers, call: FormulaCall): void;
}

const QUANTITY = 'num1';

export type Numbers = Map<string, number>;

export class LineCalculation {
  /** The field whose formula ran last keeps what was typed into it. */
  private typedFormula = '';
  /** The field that somebody typed into last; an answer of the server may come between two keys. */
  private entered = '';

  constructor(protected readonly kind: LineKind) {}

  /** For private scripts: what events and scripts of the server may call. */
  get calls(): Pick<EditorScript, 'commands' | 'formulas'> {
    const HandleFieldFormul = (...args: FormulaArguments) => this.run(callOf(...args));
    return { commands: { HandleFieldFormul }, formulas: { HandleFieldFormul } };
  }

  /** Before the page takes its document. */
  fillZeros(): void {
    for (const field of fieldsOf(windowDocument()?.body.bill?.groups)) {
      if (this.isZero(this.columnOf(field.dbname)) && !field.value) field.value = '0';
    }
  }

  /** Works out what follows from a field; what that is may be told otherwise than by its event. */
  change(field: Field, call = this.eventOf(field)): void {
    this.entered = field.dbname ?? '';
    if (call) this.run(call);
  }

  private eventOf(field: Field): FormulaCall | undefined {
    const counts = this.kind.quantity || eventName(field)?.includes('client:');
    return counts ? formulaCall(field) : undefined;
  }

  /** The same for a column that an event or a script of the server names. */
  private run(call: FormulaCall): void {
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
    const { rules, others, given } = this.kind;
    return column in rules || this.isZero(column) || [others, given].some((names) => names?.includes(column));
  }

  private isFormulaField(column: string): boolean {
    return Boolean(this.kind.quantity) && column.includes('formula_');
  }

  /**
   * Puts a number into a field as if it had been typed there; a page without the field does without it. The entry that
   * somebody may be in the middle of stays as it is.
   */
  take(column: string, value: Results[string], places: number): void {
    const field = fieldsOf(form().bill.groups)
      .filter(({ dbname }) => this.columnOf(dbname) === column)
      .pop();
    if (!field) return;
    showValue(field, value);
    const entry = fieldNamed(fieldsOf(form().bill.groups), this.entered);
    const typed = entry !== field && entry && { value: entry.value, text: entry.text };
    this.workOut({ column, places });
    if (typed) Object.assign(entry, typed);
  }

  private workOut(call: FormulaCall): void {
    const { column: typed, places = 0, formula } = call;
    const { rules, accepts, ruleFor, prepare, end, startsWithFormula, noNumber } = this.kind;
    const numbers = this.numbersNow(call);
    if (!numbers || accepts?.(call, numbers) === false) return;
    const changed = this.columnOf(typed);
    const follows = rules[ruleFor?.(changed, numbers, formula) ?? changed];
    const results: Results = {};
    if (formula && this.kind.quantity && (!follows || (startsWithFormula && changed === QUANTITY))) {
      const [column, result] = this.resultOf(formula, numbers) ?? [];
      if (!column) return;
      if (!follows) this.typedFormula = typed;
      if (!follows || this.isNumber(column) || this.isFormulaField(column)) results[column] = result!;
      numbers.set(column, Number(result));
      if (!follows && column === QUANTITY) {
        this.write(results, new Map(), call);
        this.workOut({ column, places });
        return this.forgetFormula();
      }
    }
    Object.assign(results, prepare?.(changed, numbers, places));
    const followed = follow(follows ?? {}, (name) => numbers.get(name) ?? 0, places, noNumber);
    for (const column of Object.keys(followed)) numbers.set(column, Number(followed[column]));
    this.write(Object.assign(results, followed), numbers, call);
    this.forgetFormula();
    end?.(changed, numbers, call);
  }

  private forgetFormula(): void {
    if (this.kind.rewritesFormulas) this.typedFormula = '';
  }

  /** The column that a formula of the server gives, and what it gives. */
  private resultOf(formula: string, numbers: Numbers): [column: string, result: Results[string]] | undefined {
    const [target = '', expression = ''] = formula.split('=');
    const result = calculate(expression, (name) => this.operand(numbers, name));
    if (result === undefined) return undefined;
    return [this.columnOf(target.replace('@', '').trim()), Bill.FormatNumber(result, decimals('number'))];
  }

  /** What the line holds. Nothing follows from a change of one that can't be counted with. */
  protected numbersNow(_call: FormulaCall): Numbers | undefined {
    const numbers: Numbers = new Map();
    for (const { dbname, value, defvalue } of fieldsOf(form().bill.groups)) {
      const column = this.columnOf(dbname);
      const isUntaxed = column === 'taxRate' && readNumber(value) === 0 && !isEmpty(value);
      const isOwn = !this.kind.takesDefaults || isUntaxed || readNumber(value);
      const number = readNumber((isOwn ? value : defvalue) ?? '');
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
  protected write(results: Results, numbers: Numbers, { column: typed }: FormulaCall): void {
    for (const field of fieldsOf(form().bill.groups)) {
      const { dbname = '' } = field;
      const column = this.columnOf(dbname);
      const isFormula = this.isFormulaField(column);
      if (column === this.columnOf(typed) || this.kind.given?.includes(column)) continue;
      if (isFormula && dbname === this.typedFormula) continue;
      const number = numbers.get(column);
      const value =
        results[column] ??
        (isFormula && number !== undefined ? Bill.FormatNumber(number, decimals('number')) : number);
      if (value === undefined || Number.isNaN(Number(value))) continue;
      const isSame = value === number && !isEmpty(field.value) && readNumber(field.value) === number;
      if (!isSame || !this.kind.keepsDecimals) showValue(field, value);
    }
  }
}
