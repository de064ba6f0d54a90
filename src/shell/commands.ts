/** Functions that server text may call by name. */
export type Callable = (...args: never[]) => unknown;

/** What server scripts may call on this page beyond the shell's own commands. */
const scriptCommands = new Map<string, Callable>();

/** What a field's "client:" event may call. */
const clientFormulas = new Map<string, Callable>();

/** What markup of the server may call when it is tapped. */
const markupTaps = new Map<string, Callable>();

const register = (table: Map<string, Callable>) => (commands: Record<string, Callable>) => {
  for (const name of Object.keys(commands)) table.set(name.replace(/^window\./, ''), commands[name]!);
};

/** Lets server scripts call these on this page; a name of the shell's is replaced. */
export const registerCommands = register(scriptCommands);
export const registerFormulas = register(clientFormulas);
export const registerTaps = register(markupTaps);

export const scriptCommand = (name: string) => scriptCommands.get(name);
export const clientFormula = (name: string) => clientFormulas.get(name);
export const markupTap = (name: string) => markupTaps.get(name);
