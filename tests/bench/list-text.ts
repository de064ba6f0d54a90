/**
 * How long a bill's list takes to become the text that is posted. Every command and most changes of a field
 * post the whole list, so this must stay far below what a user notices, and grow no faster than the rows.
 */
import { reactive } from 'vue';
import type { Cell, ColumnHeader, ListView } from '../../src/shell/page-document.ts';
import { listTextToPost } from '../../src/document/card-values.ts';
import { cellContent } from '../../src/document/cells.ts';
import type { CardField, DetailCard } from '../../src/document/detail-rows.ts';
import { fakeCard } from '../../src/document/fake-card.ts';
import { rowKey } from '../../src/document/row-key.ts';

const COLUMNS = 30;
/** The columns that cards show, those that they edit among them. */
const SHOWN = 12;
const EDITED = 6;
const RUNS = 21;

Object.assign(globalThis, {
  window: {
    loadInternationalWord: (word: string) => word,
    loadChineseWord: (word: string) => word,
  },
});

function cell(row: number, column: number): Cell {
  if (column === 0) return 100000 + row;
  // Two columns hold encoded cells, one of them in the form without quotes.
  if (column === 4) {
    return `__json:{fieldvalue:"${row}",text:"主仓库 A-${row}",links:[{title:"A-${row}",url:"../../x.ashx?ord=${row}"}]}`;
  }
  if (column === 5) {
    const options = [
      { n: '个', v: 1 },
      { n: '箱', v: 2 },
    ];
    return `__json:${JSON.stringify({ fieldvalue: (row % 2) + 1, text: '', source: { options } })}`;
  }
  return column % 3 ? `${row}.${column}` : '';
}

/** A page as an editor holds it: reactive, with a card for every row, built from its cells. */
function pageWith(count: number): PageRoot {
  const places = Array.from({ length: COLUMNS }, (_, place) => place);
  const headers: ColumnHeader[] = places.map((index) => ({ dbname: `column${index}`, index, cansave: 1 }));
  const rows = Array.from({ length: count }, (_, row) => places.map((column) => cell(row, column)));
  const listview: ListView = { id: 'lines', headers, rows, showmaps: places.slice(0, SHOWN) };
  const field = { dbname: 'lines', uitype: 'listview', listview };
  const edited = headers.slice(SHOWN - EDITED - 2, SHOWN - 2);
  const detailList = rows.map((row): DetailCard => ({
    ...fakeCard({}, { rowKey: rowKey(row) }),
    details: edited.map((header) => ({
      ...header,
      value: cellContent(row[header.index!]).value as CardField['value'],
    })),
  }));
  return reactive({ bill: { groups: [{ title: '明细', fields: [field] }] }, lvwData: field, detailList });
}

const ms = (time: number) => `${time.toFixed(1)} ms`.padStart(10);

console.log('List view to text, with card values\n  rows     first    median     worst   text');
for (const count of [250, 500, 1000, 2000, 4000]) {
  const page = pageWith(count);
  const times: number[] = [];
  let length = 0;
  for (let run = 0; run < RUNS; run++) {
    page.detailList![run]!.details[0]!.value = `${run}.50`;
    const start = performance.now();
    length = listTextToPost(page, page.lvwData!.listview!)!.length;
    times.push(performance.now() - start);
  }
  const [first = 0] = times;
  times.sort((one, other) => one - other);
  const shown = [first, times[RUNS >> 1]!, times[RUNS - 1]!].map(ms).join('');
  console.log(`${String(count).padStart(6)}${shown}  ${Math.round(length / 1024)} kB`);
}
