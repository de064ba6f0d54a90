/*
 * Pins down how source text is cut at separators, read as a plain value and taken apart as a call,
 * with the inputs that have to be turned down.
 */
import { expect, test } from 'vitest';
import { readCall, readLiteral, split, tryLiteral } from './literals';

test('separators inside quotes and brackets cut nothing', () => {
  expect(split(`a(';"');b([1;2],{x:")"});c`, ';')).toEqual([`a(';"')`, `b([1;2],{x:")"})`, 'c']);
  // The escaped quote doesn't end its string, but the quote after an escaped backslash does.
  expect(split(String.raw`'a\';b';"\\";c`, ';')).toEqual([String.raw`'a\';b'`, String.raw`"\\"`, 'c']);
  // In turn: an open quote, an open bracket, a bracket closed by the wrong kind, and one that was
  // never opened.
  for (const open of [`a('b`, 'a(1', 'a(1])', 'a)'])
    expect(() => split(open, ';'), open).toThrow(SyntaxError);
});

test('literals are read, and nothing else', () => {
  expect(readLiteral(`{headers:[{name:'a'}],"rows":[[1,null,true]]}`)).toEqual({
    headers: [{ name: 'a' }],
    rows: [[1, null, true]],
  });
  expect(readLiteral(`{note:"a, b: c","other":'{d: e}'}`)).toEqual({ note: 'a, b: c', other: '{d: e}' });
  expect(readLiteral(`{note:"a, b: c"}`)).toEqual({ note: 'a, b: c' });
  expect(readLiteral(' undefined ')).toBeUndefined();
  // The strict comparison tells an absent key from an undefined one: "a" has to be gone, while
  // undefined in a row keeps its place.
  expect(readLiteral(`{a:undefined,b:'undefined: "x"',rows:[[undefined,1]]}`)).toStrictEqual({
    b: 'undefined: "x"',
    rows: [[undefined, 1]],
  });
  // The doubled backslash becomes one, followed by a plain "n"; the real line break inside the
  // quotes stays.
  expect(readLiteral(String.raw`"C:\\n` + '\r\nnext"')).toBe('C:\\n\r\nnext');
  for (const code of ['alert(1)', '{a:b}', '1+1', '`a`', '(()=>1)()', '{get a(){return 1}}'])
    expect(tryLiteral(code), code).toBeUndefined();
});

test('a call is one call of a named function', () => {
  // Arguments stay source text, quotes included, and are not yet read as values.
  expect(readCall(` ui.toast("a,b", {c:[1,2]}, x) ; `)).toEqual({
    name: 'ui.toast',
    args: ['"a,b"', '{c:[1,2]}', 'x'],
  });
  expect(readCall('ui.close()')).toEqual({ name: 'ui.close', args: [] });
  for (const text of ['a(1)+b(2)', 'a(1)(2)', 'x=a(1)', 'a', '$("#x").hide()', ''])
    expect(readCall(text), text).toBeUndefined();
});
