/** What the private script of a server page adds to, or changes on, the page that shows it. */
import { type Callable, registerCommands, registerFormulas, registerTaps } from './commands';

/** The rooms of the pages have a function for the scripts of each kind, such as `editorScript`. */
export interface PrivateScript<Hooks extends PageHooks = PageHooks> {
  /** Functions that pages and components call by name when they are defined, and page functions to replace. */
  hooks?: Partial<Hooks>;
  /** What server scripts may call on this page. */
  commands?: Record<string, Callable>;
  /** What a field's "client:" event may call. */
  formulas?: Record<string, Callable>;
  /** What words in the markup of the server may call when they are tapped. */
  taps?: Record<string, (tapped: HTMLElement) => unknown>;
}

/** Publishes a script. */
export function privateScript<Hooks extends PageHooks>(script: PrivateScript<Hooks>): void {
  const { hooks = {}, commands = {}, formulas = {}, taps = {} } = script;
  Object.assign(window, hooks);
  registerCommands(commands);
  registerFormulas(formulas);
  registerTaps(taps);
}
