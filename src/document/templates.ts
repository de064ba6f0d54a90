/** Texts and addresses of the server in which names stand for values. */
import { addressValue, isEncodedValue } from '@/shell/addresses';

/** The ways in which a name stands in a template. */
export type Placeholder = '{@name}' | '@[name]' | '@{name}' | '@name';

export interface FillOptions {
  /** The ways that count; the others are left as they stand. */
  placeholders?: Placeholder[];
  /** The result is an address, which no value may break. */
  url?: boolean;
  /** Values that are encoded for an address already go into it as they are. */
  encoded?: boolean;
  /** Only the first place of each name is filled. */
  once?: boolean;
}

const forms: Placeholder[] = ['{@name}', '@[name]', '@{name}', '@name'];
const PLACEHOLDER = /\{@(\w+)\}|@\[(\w+)\]|@\{(\w+)\}|@(\w+)/g;

/** Fills a template. A name to which `valueOf` gives nothing stays; what a value holds is not looked into. */
export function fillTemplate(
  template: string,
  valueOf: (name: string) => unknown,
  { placeholders = ['{@name}'], url = false, encoded = false, once = false }: FillOptions = {},
): string {
  const filled = new Set<string>();
  return template.replace(PLACEHOLDER, (placeholder: string, ...names: (string | undefined)[]) => {
    const form = names.findIndex((name) => name !== undefined);
    const name = names[form]!;
    if (!placeholders.includes(forms[form]!) || (once && filled.has(name))) return placeholder;
    const value = valueOf(name);
    if (value === undefined) return placeholder;
    filled.add(name);
    // A template that is nothing but a name stands for the whole address.
    const isReady = placeholder === template || (encoded && isEncodedValue(value));
    return url && !isReady ? addressValue(value) : String(value ?? '');
  });
}
