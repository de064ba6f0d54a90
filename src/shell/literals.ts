/**
 * Reads literals and calls out of server text. Nothing here runs anything: a text is cut into statements and
 * arguments, and only literal values are read.
 */
import parseJson5 from 'json5/lib/parse.js';

const closing: Record<string, string> = { '(': ')', '[': ']', '{': '}' };

/** Cuts a text at a separator that stands outside quotes, brackets and braces; fails when one doesn't close. */
export function split(text: string, separator: string): string[] {
  const parts: string[] = [];
  const open: string[] = [];
  let quote = '';
  let start = 0;
  for (let i = 0; i < text.length; i++) {
    const char = text[i]!;
    if (quote) {
      if (char === '\\') i++;
      else if (char === quote) quote = '';
    } else if (char === '"' || char === "'") quote = char;
    else if (closing[char]) open.push(closing[char]);
    else if (char === ')' || char === ']' || char === '}') {
      if (open.pop() !== char) throw new SyntaxError(`Unexpected ${char} in server text`);
    } else if (char === separator && open.length === 0) {
      parts.push(text.slice(start, i));
      start = i + 1;
    }
  }
  if (quote || open.length) throw new SyntaxError('Server text ends inside quotes or brackets');
  return [...parts, text.slice(start)];
}

/** The first statement of a script; nothing of one that can't be read. */
export function firstStatement(script: string): string {
  try {
    return split(script, ';')[0]!;
  } catch {
    return '';
  }
}

/** Member names without quotes, in the places of names. */
const bareNames = /([{,]\s*)([A-Za-z_$][\w$]*)\s*:/g;

/** Quoted texts, and the word for an absent value, which stands where a value may. */
const TEXT_OR_ABSENT = /"[^"\\]*(?:\\[^][^"\\]*)*"|'[^'\\]*(?:\\[^][^'\\]*)*'|\bundefined\b(?!\s*:)/g;
const ABSENT = '\0absent';

const withoutBreaks = (quoted: string) =>
  quoted.replace(/\\[^]|[\r\n]/g, (char) => ({ '\r': '\\r', '\n': '\\n' })[char] ?? char);

/** Reads what servers write beyond JSON5: line breaks inside quotes, and absent values in lists and records. */
function readLoosely(literal: string): unknown {
  const text = literal.replace(TEXT_OR_ABSENT, (found) =>
    found === 'undefined' ? JSON.stringify(ABSENT) : withoutBreaks(found),
  );
  return parseJson5(text, (_, value: unknown) => {
    if (value === ABSENT) return undefined;
    // The reader leaves a gap for an absent cell, which most loops would skip.
    return Array.isArray(value) ? Array.from(value) : value;
  });
}

/**
 * Reads a literal: JSON, also with single quotes, bare member names, line breaks in texts and absent values. Fails
 * on anything else.
 */
export function readLiteral(text: string): unknown {
  const literal = text.trim();
  if (literal === 'undefined') return undefined;
  try {
    // The platform's reader is many times faster than the tolerant one, and lists of a thousand rows are read.
    // Where the pattern hits inside a text, no JSON is left.
    return JSON.parse(literal.replace(bareNames, '$1"$2":'));
  } catch {
    return readLoosely(literal);
  }
}

/** Reads a literal where an unreadable text only means that there is none. */
export function tryLiteral<T = unknown>(text: unknown): T | undefined {
  if (typeof text !== 'string' || !text.trim()) return undefined;
  try {
    return readLiteral(text) as T;
  } catch {
    return undefined;
  }
}

export interface Call {
  name: string;
  /** The arguments as they are written. */
  args: string[];
}

/** Reads one call of a named function; nothing when the text is anything else. */
export function readCall(text: string): Call | undefined {
  const [, name, args] =
    /^\s*([A-Za-z_$][\w$]*(?:\.[A-Za-z_$][\w$]*)*)\s*\(([\s\S]*)\)\s*;?\s*$/.exec(text) ?? [];
  if (name === undefined || args === undefined) return undefined;
  try {
    return { name, args: args.trim() ? split(args, ',').map((arg) => arg.trim()) : [] };
  } catch {
    return undefined;
  }
}
