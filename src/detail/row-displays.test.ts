import { expect, test } from 'vitest';
import type { Cell, ColumnHeader, ListView } from '@/shell/page-document';
import { showDisplays } from './row-displays';

function list(columns: Record<string, ColumnHeader>, ...rows: Cell[][]): ListView {
  const names = Object.keys(columns);
  const headers = names.map((dbname) => ({ dbname, ...columns[dbname] }));
  return { headers, rows, vheaders: [names.map((text, colindex) => ({ text, colindex }))] };
}

const checked = "script:'@NeedQC'=='0'? '---': '@NumQCBF'";

test.each<[what: string, template: string, row: [need: Cell, own: Cell], shown: Cell]>([
  ['what the condition chooses', checked, ['0', 5], '---'],
  ['the own value', checked, ['1', "a'b"], "a'b"],
  ['no 0', checked, ['1', 0], ''],
  [
    'a choice within a choice',
    "script:'@NeedQC'==1&&'@NumQCBF'!=''?'是':'@NeedQC'=='2'?'否':'?'",
    [2, 5],
    '否',
  ],
  ['the same for a stricter comparison', "script:'@NeedQC'===0?'---':'@NumQCBF'", ['0', 5], '---'],
  ['no empty text as 0', "script:'@NeedQC'==0?'---':'@NumQCBF'", ['', 5], '5'],
  ['a plain cell', "'@NeedQC'=='0'?'---':''", ['0', 5], 5],
  ['the cell of an expression about others', "script:'@x'=='0'?'---':''", ['0', 5], 5],
  ['the cell of an expression that does more', "script:alert('@NeedQC')", ['0', 5], 5],
])('a column shows %s', (_what, formathtml, row, shown) => {
  const given = list({ NeedQC: {}, NumQCBF: { formathtml } }, row);
  expect(showDisplays(given).rows).toEqual([[row[0], shown]]);
  expect(given.rows).toEqual([row]);
});

test('a column that is no quantity is empty where it names itself', () => {
  const formathtml = "script:'@NeedQC'!=='0'?'@NumYS':'---'";
  expect(showDisplays(list({ NeedQC: {}, NumYS: { formathtml } }, ['1', 5])).rows).toEqual([['1', '']]);
});

test('a column shows the subject of a document, also where its expression names another column before', () => {
  const formathtml = "script:'@sort1'=='2'?'':'@djzt'";
  expect(showDisplays(list({ sort1: {}, djzt: {}, title: { formathtml } }, [1, 'CK7', ''])).rows).toEqual([
    [1, 'CK7', 'CK7'],
  ]);
});

test('a row that can be traced on has a button; serial numbers are read out of their record', () => {
  const formathtml = "script:'@sort1'=='1'?'继续追溯':''";
  const set = JSON.stringify({ IDs: '1,2', SerialNumbers: 'A1,A2' });
  const shown = showDisplays(
    list({ sort1: {}, sorttype: { formathtml }, pyxlh: {} }, [0, '', set], [1, '', 'A3']),
  );
  expect(shown.rows).toEqual([
    [0, '', 'A1,A2'],
    [1, '继续追溯', 'A3'],
  ]);
  expect(shown.headers[1]).toMatchObject({ feildType: 'button' });
  expect(shown.vheaders![0]).toMatchObject([{ text: 'sort1' }, { text: '' }, {}]);
  expect(showDisplays({ headers: [], rows: [] })).toEqual({ headers: [], rows: [] });
  const uncaptioned = {
    ...list({ sort1: {}, sorttype: { formathtml } }, [0, '']),
    vheaders: [null as never],
  };
  expect(showDisplays(uncaptioned).rows).toEqual([[0, '']]);
});
