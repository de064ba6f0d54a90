import { beforeEach, expect, test } from 'vitest';
import { installDocumentHelpers } from '@/document/document';
import { openFakePage } from '@/shell/fake-page';
import { type InspectionNumber, sumsAfter, workOutInspection } from './inspection-sums';

beforeEach(() => {
  openFakePage({ qvml: { header: { ratebit: 2 }, body: {} } });
  installDocumentHelpers();
});

const nothing = { Recnum: 0, NumQC: 0, QTRate: 0, OkNum: 0, FailNum: 0, OKRate: 0, FailRate: 0 };
const all = { isSample: false, places: 2, ratePlaces: 2 };
const sample = { ...all, isSample: true };

test.each([
  ['OkNum', { Recnum: 100, OkNum: 95 }, all, { FailNum: '5.00', OKRate: '95.00', FailRate: '5.00' }],
  ['FailNum', { NumQC: 20, FailNum: 2 }, sample, { OkNum: '18.00', OKRate: '90.00', FailRate: '10.00' }],
  [
    'Recnum',
    { Recnum: 100, FailNum: 3 },
    all,
    { OkNum: '97.00', OKRate: '97.00', FailRate: '3.00', QTRate: '0.00' },
  ],
  [
    'QTRate',
    { Recnum: 200, QTRate: 10, FailNum: 2 },
    all,
    { NumQC: '20.00', OkNum: '18.00', OKRate: '90.00', FailRate: '10.00' },
  ],
  // Decimals are cut off, but not those of binary fractions: 322.99999999999994 is 323.
  [
    'QTRate',
    { Recnum: 200, QTRate: 3.95 },
    { ...all, places: 0 },
    { NumQC: 7, OkNum: 7, OKRate: '100.00', FailRate: '0.00' },
  ],
  [
    'QTRate',
    { Recnum: 2000, QTRate: 16.15 },
    { ...all, places: 0 },
    { NumQC: 323, OkNum: 323, OKRate: '100.00', FailRate: '0.00' },
  ],
  // A share of nothing.
  ['NumQC', {}, all, { QTRate: '0.00', OkNum: '0.00', OKRate: '0.00', FailRate: '0.00' }],
  ['OKRate', { Recnum: 1, OKRate: 5 }, all, {}],
] as [InspectionNumber, object, typeof all, object][])('%s of %o', (changed, numbers, kind, results) => {
  expect(sumsAfter(changed, { ...nothing, ...numbers }, kind)).toEqual(results);
});

test('the fields of a product follow the one that is typed into, however the server writes their names', () => {
  const fields = [
    { dbname: 'recnum', value: '1,000.00' },
    { dbname: 'NumQc', value: '200.' },
    { dbname: 'QTRate', value: '' },
    { dbname: 'title', value: '轴承' },
  ];
  workOutInspection(fields, 'NumQc', '1', 2);
  expect(fields.map(({ value }) => value)).toEqual([1000, '200.', '20.00', '轴承']);
});
