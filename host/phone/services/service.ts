import { ERROR, INVALID_ACTION, type Page } from '../page.ts';
import { log, tell } from '../screens.ts';

/** A service of the host: pages call its actions by name, with a list of arguments. */
export type Service = (action: string, args: unknown[], page: Page) => unknown;

type Actions = Record<string, (page: Page, ...args: never[]) => unknown>;

/** A service whose actions return what the page gets at once. */
export const direct =
  (actions: Actions): Service =>
  (action, args, page) =>
    actions[action]?.(page, ...(args as never[])) ?? null;

/** A service whose actions take their time: the first argument is the callback id that gets the answer. */
export function plugIn(name: string, actions: Actions): Service {
  return async (action, [callbackId, ...args], page) => {
    if (!Object.prototype.hasOwnProperty.call(actions, action)) {
      tell(`手机服务 ${name}.${action}`);
      page.answer(callbackId, action, INVALID_ACTION);
      return;
    }
    if (action !== 'writeLogInfo' && action !== 'loadingAnim') log(`${name}.${action}`);
    try {
      page.answer(callbackId, await actions[action](page, ...(args as never[])));
    } catch (error) {
      page.answer(callbackId, (error as Error).message, ERROR);
    }
  };
}
