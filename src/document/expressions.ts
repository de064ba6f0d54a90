/**
 * The server's expressions: conditions that show or lock a column, values of a column, formulas of a field.
 *
 * They never run as script. They are read as a small language of numbers, quoted texts, true and false,
 * references ("@name"), arithmetic, comparison, logic and choice. A reference gets its value when the
 * expression is evaluated, so no value can act as an operator, and no name is found inside a longer one.
 */
import { readLiteral } from '@/shell/literals';

/** `undefined` is no value at all; the empty text is one. */
export type Value = string | number | boolean | undefined;

/**
 * Gives a reference its value. What a name without one gives is the binder's choice: no value, any other
 * value, or a failure of the whole expression (`unknownName`).
 */
export type Binder = (name: string) => Value | null;

export interface Expression {
  /** The names that it refers to. "@@name" refers to "@name", as fields that users added are called. */
  names: string[];
  value: Term;
}

class ExpressionError extends Error {}

export function unknownName(name: string): never {
  throw new ExpressionError(`@${name}`);
}

/** The value of an expression, or what the caller wants for one that can't be read or evaluated. */
export function evaluate<Failure>(
  text: string,
  bind: Binder,
  failure: Failure,
  language = formulas,
): Value | Failure {
  try {
    return readExpression(text, language).value(bind);
  } catch (error) {
    if (error instanceof ExpressionError) return failure;
    throw error;
  }
}

/**
 * The result of a formula; nothing when it has no finite one. An empty operand counts as 0; a name without
 * value fails, and so does everything beyond arithmetic, a percent sign included.
 */
export function calculate(formula: string, bind: Binder): number | undefined {
  const result = arithmetic(formula, bind);
  return Number.isFinite(result) ? result : undefined;
}

/** The same, also where it is infinite or `NaN`. */
export function arithmetic(formula: string, bind: Binder): number | undefined {
  if (/[^\w\s.()+\-*/@]/.test(formula)) return undefined;
  const result = evaluate(formula, (name) => Number(bind(name) ?? unknownName(name)), undefined);
  return typeof result === 'number' ? result : undefined;
}

/**
 * The value of a column's attribute in one row. A cell is a text where the expression compares or chooses, and
 * a number elsewhere; `cell` gives nothing only for a column that the list lacks.
 */
export function attributeValue(text: string, cell: Binder): Value {
  if (!text.includes('@')) return text;
  const compares = /==|[<>?]/.test(text);
  const operand = (name: string) => {
    const value = cell(name);
    if (value === undefined) return unknownName(name);
    if (value === null || value === '') return '';
    if (compares) return String(value);
    return Number.isNaN(Number(value)) ? unknownName(name) : Number(value);
  };
  return evaluate(text, operand, '') ?? '';
}

/**
 * The value of a condition; the empty text when it can't be read. Conditions know no arithmetic, and what they join
 * gives true or false.
 */
export const evaluateCondition = (text: string, bind: Binder): Value => evaluate(text, bind, '', conditions);

/** Reads an expression, or fails with an `ExpressionError`. Each text is read once: rows and keys repeat them. */
export function readExpression(text: string, language = formulas): Expression {
  const { known } = language;
  let expression = known.get(text);
  if (!expression) known.set(text, (expression = parse(text, language)));
  if (expression instanceof ExpressionError) throw expression;
  return expression;
}

type Term = (bind: Binder) => Value;
type Operator = (left: Term, right: Term) => Term;

const onValues =
  (operate: (left: Value, right: Value) => Value): Operator =>
  (left, right) =>
  (bind) =>
    operate(left(bind), right(bind));

const onNumbers = (operate: (left: number, right: number) => Value) =>
  onValues((left, right) => operate(Number(left), Number(right)));

const isText = (value: Value) => typeof value === 'string';

/** Texts compare as texts, everything else as numbers; no value equals only no value. */
const equal = (left: Value, right: Value) =>
  left === right ||
  (left !== undefined && right !== undefined && !(isText(left) && isText(right)) && +left === +right);

const inOrder = (test: (difference: number) => boolean) =>
  onValues((left, right) => {
    if (typeof left !== 'string' || typeof right !== 'string') return test(Number(left) - Number(right));
    return test(left < right ? -1 : Number(left > right));
  });

type Operators = Record<string, Operator>;
type Signs = Record<string, (value: Value) => Value>;

const equality: Operators = {
  '==': onValues(equal),
  '!=': onValues((left, right) => !equal(left, right)),
  '===': onValues((left, right) => left === right),
  '!==': onValues((left, right) => left !== right),
};

const order: Operators = {
  '<': inOrder((difference) => difference < 0),
  '>': inOrder((difference) => difference > 0),
  '<=': inOrder((difference) => difference <= 0),
  '>=': inOrder((difference) => difference >= 0),
};

const products: Operators = {
  '*': onNumbers((left, right) => left * right),
  '/': onNumbers((left, right) => left / right),
};

/** From the loosest binding to the tightest. */
const levels: Operators[] = [
  { '||': (left, right) => (bind) => left(bind) || right(bind) },
  { '&&': (left, right) => (bind) => left(bind) && right(bind) },
  equality,
  order,
  {
    '+': onValues((left, right) =>
      isText(left) || isText(right) ? `${left ?? ''}${right ?? ''}` : Number(left) + Number(right),
    ),
    '-': onNumbers((left, right) => left - right),
  },
  { ...products, '%': onNumbers((left, right) => left % right) },
];

const not: Signs = { '!': (value) => !value };
const minus: Signs = { '-': (value) => -Number(value) };

/** What a text may hold, and the texts that have been read. */
interface Language {
  levels: Operators[];
  signs: Signs;
  known: Map<string, Expression | ExpressionError>;
}

const formulas: Language = {
  levels,
  signs: { ...not, ...minus, '+': Number },
  known: new Map(),
};

/** The rules by which lists show columns and buttons know no remainder, and a share of nothing is no number. */
export const rules: Language = {
  levels: [
    ...levels.slice(0, -1),
    { ...products, '/': onNumbers((left, right) => (right ? left / right : NaN)) },
  ],
  signs: { ...not, ...minus },
  known: new Map(),
};

const conditions: Language = {
  levels: [
    { '||': (left, right) => (bind) => Boolean(left(bind) || right(bind)) },
    { '&&': (left, right) => (bind) => Boolean(left(bind) && right(bind)) },
    { ...equality, ...order },
  ],
  signs: not,
  known: new Map(),
};

/** Whatever else a text holds becomes a token of one character, which nothing accepts. */
const TOKEN =
  /(?:\d+\.?\d*|\.\d+)(?:[eE][+-]?\d+)?|"(?:[^"\\]|\\.)*"|'(?:[^'\\]|\\.)*'|@{1,2}\w+|\b(?:true|false)\b|[=!]==?|[<>]=|&&|\|\||\S/g;

function parse(text: string, { levels, signs }: Language): Expression | ExpressionError {
  const tokens: string[] = text.split('code:').join('').match(TOKEN) ?? [];
  const names: string[] = [];
  let at = 0;

  const taken = (token: string) => tokens[at] === token && at++ >= 0;

  function choice(): Term {
    const condition = operation(0);
    if (!taken('?')) return condition;
    const first = choice();
    if (!taken(':')) fail();
    const second = choice();
    return (bind) => (condition(bind) ? first(bind) : second(bind));
  }

  function operation(level: number): Term {
    const operators = levels[level];
    if (!operators) return operand();
    let left = operation(level + 1);
    for (let operator = operators[tokens[at]!]; operator; operator = operators[tokens[at]!]) {
      at++;
      left = operator(left, operation(level + 1));
    }
    return left;
  }

  function operand(): Term {
    const token = tokens[at++] ?? fail();
    const sign = signs[token];
    if (sign) {
      const signed = operand();
      return (bind) => sign(signed(bind));
    }
    if (token === '(') {
      const inner = choice();
      return taken(')') ? inner : fail();
    }
    if (token[0] === '@' && token.length > 1) {
      const name = token.slice(1);
      names.push(name);
      return (bind) => bind(name) ?? undefined;
    }
    const value = /^[\d.]/.test(token) ? Number(token) : (readLiteral(token) as Value);
    return () => value;
  }

  function fail(): never {
    throw new SyntaxError(text);
  }

  try {
    const value = choice();
    return at === tokens.length ? { names, value } : fail();
  } catch {
    return new ExpressionError(text);
  }
}
