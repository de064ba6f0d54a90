/** Fields of a new document that are seen, or not, whatever its server says. */
import type { Group } from '@/shell/page-document';
import { fieldsOf } from '@/document/form-fields';

const hidden = ['filedescription', 'ismore', 'setmore', 'attachvalidate'];

export function hideFields(groups: Group[]): void {
  for (const field of fieldsOf(groups)) if (hidden.includes(field.dbname ?? '')) field.visible = false;
}

/** The same on any page that shows the form; there, the secrecy can always be set. */
export function settleFields(groups: Group[]): void {
  hideFields(groups);
  for (const field of fieldsOf(groups)) if (field.dbname === 'filesecret') field.visible = true;
}
