/** What field components tell the page, and the members of the page that hear it. */
import { ignoresSaves, isBusy, onceDeleted } from '@/frame/commands';
import type { EditorPage } from './editor-page';

/** Events, each with the name of a member. Variants of the page have further ones. */
export type FieldEvents<Page = EditorPage> = Record<string, keyof Page & string>;

/** From the fields of the form. */
export const formEvents: FieldEvents = {
  listcallback: 'listCallback',
  applytypecallback: 'listCallback',
  applyusercallback: 'applyCallback',
  sharechange: 'shareChange',
  supcallback: 'supcallback',
  gongxucallback: 'gongxuCallback',
  inputtextchange: 'sumvUpdate',
  inputtextend: 'updateProduct',
  inputfocuschange: 'inputfocuschange',
  addresscallback: 'addressCallback',
  kuoutperson: 'kuoutperson',
  checkoptionchange: 'checkOptionChange',
  editpaydetail: 'editPayDetail',
};

/** From the fields on a card, with the position of the card. */
export const cardEvents: FieldEvents = {
  applyusercallback: 'mxFildCallbackFun',
  changefeildcallback: 'changeFeildCallback',
  deleteitem: 'deleteitem',
  editpaydetail: 'editPayDetail',
  inputtextchange: 'sumvUpdate',
  inputtextend: 'updateProduct',
  selectcar: 'selectcar',
};

/** From the buttons above a detail list, with which rows are added. */
const addEvents: FieldEvents = {
  procb: 'registerProCb',
  sdadd: 'sdAdd',
  scanadd: 'scanAdd',
  htadd: 'htAdd',
  bjadd: 'bjAdd',
};

type Handler = (...args: unknown[]) => void;

/** Handlers for `v-on`. Members are looked up when they are called: scripts replace them. */
export function handlers(page: EditorPage, events: Record<string, string>): Record<string, Handler> {
  const members = page as unknown as Record<string, Handler>;
  const found: Record<string, Handler> = {};
  for (const event of Object.keys(events)) {
    found[event] = (...args) => void members[events[event]!]!(...args);
  }
  return found;
}

/** Those of the buttons above a detail list. A tap that comes while a line is being deleted counts once that has gone. */
export function addHandlers(page: EditorPage): Record<string, Handler> {
  const found = handlers(page, addEvents);
  for (const event of ['sdadd', 'htadd', 'bjadd']) {
    const add = found[event]!;
    found[event] = async (...args) => {
      // What else is on its way, the page looks at itself.
      const isDeleting = isBusy() && !ignoresSaves();
      if (!isDeleting || (await onceDeleted(async () => true))) add(...args);
    };
  }
  return found;
}
