/**
 * How route tables are written and read. Documents come in the user's language, so the Chinese words of the
 * tables are translated before they are compared.
 */
import type { OverlayType } from './scanning';

/** What the opened page gets beside the document: see `extrasFor` in the router. */
export type ExtrasProfile = 'plain' | 'querystring' | 'list';

/** Starts the camera instead of opening a page; the overlay shows the scanning screen. */
interface Camera {
  overlay?: OverlayType;
}

export const camera = (overlay?: OverlayType): Camera => ({ overlay });

export interface Route {
  /** A page by its public path, the camera, or nothing. */
  opens: string | Camera | null;
  extras: ExtrasProfile;
  sortFields?: 'as text';
}

/** The first row whose test holds decides; a table in its place is tried first, and left when no row of it holds. */
export type Rows<Facts> = [
  test: (facts: Facts) => boolean,
  opens: Route['opens'] | Rows<Facts>,
  extras?: ExtrasProfile,
  sortFields?: 'as text',
][];

export const always = () => true;

export const url = (part: string) => (facts: { url: string }) => facts.url.includes(part);

/** The identifier of a list or form from "mobilephone" on. Servers put words of their own before that. */
export const listName = (id: string): string => `mobilephone${id.split('mobilephone')[1]}`;

export const id =
  (...names: string[]) =>
  (facts: { id: string }) =>
    names.includes(listName(facts.id));

export function findRoute<Facts>(rows: Rows<Facts>, facts: Facts): Route | undefined {
  for (const [test, opens, extras = 'plain', sortFields] of rows) {
    if (!test(facts)) continue;
    const route = Array.isArray(opens) ? findRoute(opens, facts) : { opens, extras, sortFields };
    if (route) return route;
  }
  return undefined;
}
