/** Functions that server text may call by name. */
export type Command = (...args: never[]) => unknown;

/** What server scripts may call on this page beyond the shell's own commands. */
const pageCommands = new Map<string, Command>();

/** What a field's "client:" event may call. */
const clientFormulas = new Map<string, Command>();

const register = (table: Map<string, Command>) => (commands: Record<string, Command>) => {
  for (const name of Object.keys(commands)) table.set(name.replace(/^window\./, ''), commands[name]!);
};

/** Lets server scripts call these on this page; a name of the shell's is replaced. */
export const registerCommands = register(pageCommands);
export const registerFormulas = register(clientFormulas);

export const pageCommand = (name: string) => pageCommands.get(name);
export const clientFormula = (name: string) => clientFormulas.get(name);
