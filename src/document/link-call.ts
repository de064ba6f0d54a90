/** Calls in server text that describe a link: `script:app.CLinkHtml('title','address',listRight,detailRight)`. */
import { readCall, readLiteral } from '@/shell/literals';
import { fillTemplate } from './templates';

type LinkArguments = Parameters<typeof app.CLinkHtml>;

/**
 * The arguments of the call, of which only the first `count` are read; nothing for any other text. In them "@name" stands
 * for the cell of a column, and stays where `valueOf` gives nothing.
 */
export function linkArguments(
  text: string,
  valueOf: (name: string) => unknown,
  count = 4,
): LinkArguments | undefined {
  const quoted = (name: string) => {
    const value = valueOf(name);
    return value === undefined ? undefined : String(value ?? '').replace(/[\\'"]/g, '\\$&');
  };
  const call = fillTemplate(text, quoted, { placeholders: ['@name'] });
  const { name, args = [] } = readCall(call.replace(/^\s*script:/, '')) ?? {};
  if (name !== 'app.CLinkHtml' || args.length !== 4) return undefined;
  try {
    // An empty cell leaves its place empty.
    return args.slice(0, count).map((arg) => arg && readLiteral(arg)) as LinkArguments;
  } catch {
    return undefined;
  }
}
