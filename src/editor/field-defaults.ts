/** What fields start with on forms that take all defaults when they open. */
import { linkTitles } from '@/document/form-fields';
import type { Field } from '@/shell/page-document';
import { chosen } from './form-renewal';

export const hasDefault = ({ defvalue }: Field) => typeof defvalue === 'string' && defvalue !== '';

/** A field starts with its default, and shows what that is called. */
export function takeDefault(field: Field): void {
  const { uitype, defvalue } = field;
  if (uitype === 'linkbox') field.text = linkTitles(field);
  if (hasDefault(field)) field.value = defvalue;
  if (uitype === 'selectbox' && hasDefault(field)) field.text = chosen(field).text ?? field.text;
  if (uitype === 'textbox') field.text = field.value ?? field.text;
}
