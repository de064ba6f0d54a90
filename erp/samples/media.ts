import type { Field } from '../../src/shell/page-document.ts';
import { field } from '../framework/fields.ts';
import type { Saved } from './saved.ts';

export const media = (saved: Saved): Field[] => [
  field('sign', 'signature', '签名', saved.value('signature')),
];
