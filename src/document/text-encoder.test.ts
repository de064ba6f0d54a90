import { expect, it } from 'vitest';
import { textEncoder } from './text-encoder';

it.each([
  [undefined, ''],
  ['', ''],
  [0, 'MA=='],
  ['中', 'JXU0RTJE'],
  ['a+b', 'YSUyYmI='],
])('encodes %j as the server’s pages read it', (text, code) =>
  expect(textEncoder.base64.encode(text)).toBe(code),
);
