import { expect, test } from 'vitest';
import { linkArguments } from './link-call';

test.each([`'`, `"`])('a title is whatever its cell holds, also between %s', (quote) => {
  const title = `5" 管 'A' \\ B`;
  const cells: Record<string, unknown> = { title, id: 7 };
  const text = `script:app.CLinkHtml('@title','a.ashx?ord=@id',1,1)`.replace(/'/g, quote);
  expect(linkArguments(text, (name) => cells[name])).toEqual([title, 'a.ashx?ord=7', 1, 1]);
});
