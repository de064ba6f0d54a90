/**
 * The older shell's `app`, `ui` and `info`. Older pages find them where others find those of the client shell, but they have
 * members of their own. So the modules of this room import these, and each declares here what it adds.
 */
import type { PageDocument } from '@/shell/page-document';
import type { PageWindow } from '@/shell/surface';

/** The page's services. */
export interface OlderApp {
  info: OlderInfo;
}
/** What the page shows, and the windows that it opens. */
export interface OlderUi {}
/** The client and its surroundings. */
export interface OlderInfo {}
/** What older pages call, define or read by name alone. */
export interface OlderPage {
  __currwin: PageWindow | null;
  /** What the page does, once its document is there and once its header stands. */
  onPageInit?(): void;
  onPageLoad?(): void;
  /** The host's page for forms. */
  bill?: Record<string, unknown> & { qvml?: PageDocument };
}

export const info = {} as OlderInfo;
export const app = { info } as OlderApp;
export const ui = {} as OlderUi;
export const page = window as unknown as OlderPage;

/** Members whose value is worked out when they are read stay so. */
export function addMembers<T extends object>(target: T, members: Partial<T>): void {
  Object.defineProperties(target, Object.getOwnPropertyDescriptors(members));
}

export const elementById = (id: string): HTMLElement | null => document.getElementById(id);

/** Puts something in the place of all that an element holds. */
export function fill(element: Element, ...content: (Node | string)[]): void {
  element.textContent = '';
  element.append(...content);
}
