import { type Callable, registerCommands, registerFormulas } from './commands';

export interface PrivateScript {
  /** Functions that pages and components call by name when they are defined, and page functions to replace. */
  hooks?: Partial<Window & typeof globalThis>;
  /** What server scripts may call on this page. */
  commands?: Record<string, Callable>;
  /** What a field's "client:" event may call. */
  formulas?: Record<string, Callable>;
}

/** Publishes what the private script of a server page adds to, or changes on, the page that shows it. */
export function privateScript({ hooks = {}, commands = {}, formulas = {} }: PrivateScript): void {
  Object.assign(window, hooks);
  registerCommands(commands);
  registerFormulas(formulas);
}
