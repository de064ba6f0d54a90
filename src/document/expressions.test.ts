import { describe, expect, it } from 'vitest';
import {
  attributeValue,
  calculate,
  evaluate,
  evaluateCondition,
  readExpression,
  rules,
  unknownName,
} from './expressions';

const cells: Record<string, string | number | null> = {
  a: '1',
  ab: 5,
  empty: '',
  nothing: null,
  word: "it's || 1",
  date: '2024-05-06',
  '@own': 7,
};
const bind = (name: string) => cells[name];

describe('expressions', () => {
  it.each<[string, unknown]>([
    ['1 + 2 * 3 - 4 / 2', 5],
    ['-(2 + 3) % 4', -1],
    ['.5 + 1.5e1', 15.5],
    ['10 - 3 - 2', 5],
    ['@ab + 1', 6],
    ['@a + 1', '11'],
    ['@@own', 7],
    ["'a' + 1.50", 'a1.5'],
    ['"5" == 5 && "5" !== 5 && "a" === \'a\'', true],
    ["'' == 0 && true == 1", true],
    ["'10' < '9' && 10 > '9' && !('x' < 1) && !('x' >= 1) && 'x' != 1", true],
    ['@missing == @missing2 && @missing != 0 && !(@missing < 1)', true],
    ["@nothing || 'other'", 'other'],
    ["'0' && 'true'", 'true'],
    ["@a == 2 ? 'two' : @ab == 5 ? 'five' : 'none'", 'five'],
    ["code:@word == 'x' || @word", "it's || 1"],
    ["'\\'' + \"?:\"", "'?:"],
  ])('%s', (text, value) => expect(evaluate(text, bind, 'failed')).toBe(value));

  it.each([
    '',
    '1 +',
    '(1',
    '1 2',
    'name',
    '1 toString 2',
    'alert(1)',
    '@!a',
    '@a.length',
    'a = 1',
    "'open",
    '1 ? 2',
  ])('fails on %j', (text) => expect(evaluate(text, bind, 'failed')).toBe('failed'));

  it.each<[string, unknown]>([
    ["@word && 'x'", true],
    ['@empty || 0', false],
    ["!@empty && 1 == true && 'a' < 'b' ? 'yes' : 'no'", 'yes'],
    ['@ab + 1', ''],
    ['-1', ''],
    ['@ab ==', ''],
  ])('%s as a condition', (text, value) => expect(evaluateCondition(text, bind)).toBe(value));

  it.each<[string, unknown]>([
    ['@ab / 2 > 2', true],
    ["@ab / @empty > 2 ? 'over' : 'within'", 'within'],
    ['@ab % 2', 'failed'],
  ])('%s as a rule', (text, value) => expect(evaluate(text, bind, 'failed', rules)).toBe(value));

  it('fails on an unknown name where the binder says so, and lets other errors through', () => {
    expect(evaluate('1 + @x', unknownName, 0)).toBe(0);
    expect(() =>
      evaluate(
        '@x',
        () => {
          throw new Error('broken');
        },
        0,
      ),
    ).toThrow('broken');
    expect(readExpression('@a * @@own').names).toEqual(['a', '@own']);
  });
});

it.each<[string, number | undefined]>([
  ['@ab * @a + 0.5', 5.5],
  ['(@ab + @a) * 2', 12],
  ['@empty * @ab', 0],
  ['@ab / @empty', undefined],
  ['@word * 2', undefined],
  ['@missing * 2', undefined],
  ['@ab % 2', undefined],
  ['@ab > 2', undefined],
  ['', undefined],
])('the formula %s gives %s', (formula, result) => expect(calculate(formula, bind)).toBe(result));

it.each<[string, unknown]>([
  ['code:plain', 'code:plain'],
  ["code:@a == 1 ? 'readonly' : 'hidden'", 'readonly'],
  ["@empty == '' && @nothing == '' ? 'none' : 'shown'", 'none'],
  ["@word == 1 ? 'a' : 'b'", 'b'],
  ['@a + @ab', 6],
  ['@date', ''],
  ["@missing == 1 ? 'a' : 'b'", ''],
])('the attribute %s gives %j', (text, value) => expect(attributeValue(text, bind)).toBe(value));
