/** Addresses in which names stand for what the form holds. */
import { fieldsOf } from '@/document/form-fields';
import { fillTemplate } from '@/document/templates';
import { t } from '@/shell/language';
import type { Field } from '@/shell/page-document';
import { form } from './editor-script';

/** Nothing that counts: 0, empty or blank. */
const isNothing = (value: Field['value']) => value === undefined || Number(value) === 0;

/** Fills an address. Where the form lacks a value, the user reads what to do, and there is no address. */
export function formAddress(template: string, missing: string): string | undefined {
  const { groups } = form().bill;
  if (!groups?.length) return template;
  const values = new Map(fieldsOf(groups).map(({ dbname, value }) => [dbname, value]));
  let isComplete = true;
  const address = fillTemplate(
    template,
    (name) => {
      const value = values.get(name);
      isComplete &&= !isNothing(value);
      return value;
    },
    { placeholders: ['{@name}', '@name', '@[name]'], url: true },
  );
  if (isComplete) return address;
  ui.toast(t(missing));
  return undefined;
}
