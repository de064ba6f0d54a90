import { expect, test } from 'vitest';
import { languageText, openFakePage } from '@/shell/fake-page';
import type { PageDocument } from '@/shell/page-document';
import { axisText, bigNumberTransform, format } from './number-text';

const open = (language?: string) =>
  void openFakePage({ qvml: { language } as PageDocument }, { language: language ?? null });

test('amounts are short texts: two decimals at most, and from 10,000 on a unit word', () => {
  open();
  const texts: [number | string, string][] = [
    [0, '0'],
    [12.5, '12.5'],
    ['1234.567', '1,234.57'],
    [9999.999, '10,000'],
    [-123456, '-123,456'],
    [10000, '1.00万'],
    [12345678, '1,234.57万'],
    [99999999, '10,000.00万'],
    [100000000, '1.00亿'],
    [2500000000000, '2.50万亿'],
    [100000000000000000, '100,000.00万亿'],
  ];
  expect(texts.map(([value]) => [value, bigNumberTransform(value)])).toEqual(texts);
  expect([1234567.891, -1234, 123].map(format)).toEqual(['1,234,567.891', '-1,234', '123']);
});

test('the ticks of an axis are cut', () => {
  open();
  const texts: [number, string][] = [
    [0.5, '0.5'],
    [9999, '9999'],
    [-50000, '-50000'],
    [10500, '1万'],
    [19999, '1.9万'],
    [100000, '10万'],
    [99999999, '9999万'],
    [150000000, '1.5亿'],
    [1000000000000, '10000亿'],
  ];
  expect(texts.map(([value]) => [value, axisText(value)])).toEqual(texts);
});

test('English pages count in thousands', () => {
  open(languageText({ 万: 'K', 亿: '×10M' }));
  expect([15000, 123456789].map((value) => bigNumberTransform(value))).toEqual(['15.00K', '12.35×10M']);
  expect([12345, 150000, 12345678].map(axisText)).toEqual(['12K', '150K', '12340K']);
});
