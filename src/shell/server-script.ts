/**
 * Carries out the script text of server answers.
 *
 * The text was written for the server's desktop client and never runs as a program: it is read as statements,
 * and those that call a command known here, or one that the page registered, are carried out.
 */
import { type Callable, scriptCommand } from './commands';
import { type Call, readCall, readLiteral, split } from './literals';

/** The commands of every page. They are looked up on the named surface when they are called. */
const shellCommands = new Set([
  'ui.toast',
  'ui.showToast',
  'ui.success',
  'ui.error',
  'ui.waiting',
  'ui.warning',
  'ui.other',
  'ui.close',
  'ui.Redirect',
  'ui.approveConfirm',
  'MobileOrderAddQuestion',
  'app.RefreshPage',
  'app.DataVerificationShowAlert',
  'app.uiConfirm',
  'app.PopMessage',
  'app.sendMessage',
  'app.OpenUrl',
  'Bill.ListViewAddRows',
  'ScanfResultAddList',
  'SVR_ShowCellsVerifyInfo',
  'ListView.SVR_ShowCellsVerifyInfo',
  'ListView.SVR_ShowCellsVerifyInfoAndScroll',
  'templatePrint',
]);

/**
 * Runs the recognised commands of a script, in order, and tells whether there were any. Fails when the text
 * can't be read as statements (then nothing runs) or when a command fails (then the rest doesn't run).
 */
export function runServerScript(script: string | null | undefined): boolean {
  const values = new Map<string, unknown>();
  let recognised = false;
  for (const statement of split(script ?? '', ';').map(withoutPrefix)) {
    if (declare(statement, values)) continue;
    const call = readCall(statement);
    const command = call && findCommand(call.name);
    if (!call || !command) continue;
    recognised = true;
    command(...(readArguments(call, values) as never[]));
  }
  return recognised;
}

/** Whether server scripts can call this name on this page. */
export const isCommand = (name: string) => findCommand(withoutPrefix(name)) !== undefined;

const withoutPrefix = (statement: string) =>
  statement
    .trim()
    .replace(/^\(\s*app\s*\|\|\s*parent\.app\s*\)\./, 'app.')
    .replace(/^window\./, '');

/** What pages read after a run: the numbered values, the totals that a scan starts with, the most of a discount. */
const published = /^(?:__js_v_\w+|ScanfItem|KDsumv)$/;

function declare(statement: string, values: Map<string, unknown>): boolean {
  const [, name, value] = /^(?:var\s+)?([\w$]+)\s*=(?!=)([\s\S]*)$/.exec(statement) ?? [];
  if (name === undefined || value === undefined) return false;
  const known = value.trim();
  try {
    values.set(name, values.has(known) ? values.get(known) : readLiteral(value));
  } catch {
    return true; // A declaration for the desktop page: no value that a command could take.
  }
  // Other names stay here, so that none can touch the page.
  if (published.test(name)) (window as unknown as Record<string, unknown>)[name] = values.get(name);
  return true;
}

function findCommand(name: string): Callable | undefined {
  const own = scriptCommand(name);
  if (own || !shellCommands.has(name)) return own;
  const path = name.split('.');
  const member = path.pop()!;
  let owner = window as unknown as Record<string, unknown> | undefined;
  for (const step of path) owner = owner?.[step] as Record<string, unknown> | undefined;
  const command = owner?.[member];
  return typeof command === 'function' ? (command.bind(owner) as Callable) : undefined;
}

function readArguments({ args }: Call, values: Map<string, unknown>): unknown[] {
  return args.map((arg) => {
    if (values.has(arg)) return values.get(arg);
    if (arg.startsWith('$ID(')) return findElement(arg);
    try {
      return readLiteral(arg);
    } catch {
      return undefined; // An expression for the desktop page.
    }
  });
}

/** Reads `$ID("a") || $ID("b")`: the first element that exists. */
function findElement(expression: string): HTMLElement | null {
  for (const reference of expression.split('||')) {
    const [, id] = /^\s*\$ID\(\s*["']([^"']*)["']\s*\)\s*$/.exec(reference) ?? [];
    const element = id ? document.getElementById(id) : null;
    if (element) return element;
  }
  return null;
}
