/** Sets the shell up in a page. Every page's entry file calls this first. */
import './theme.css';
import { dialogFunctions, dialogMembers } from './dialogs';
import { languageMembers } from './language';
import { createMessagePoll, messageMembers, startMessagePoll } from './messages';
import { refreshMembers, updateFieldByKeys } from './refresh';
import { infoMembers, startFunctions } from './start';

export function installShell(): void {
  window.info = infoMembers;
  window.app = {} as AppMembers;
  window.ui = {} as UiMembers;
  Object.assign(app, messageMembers, refreshMembers, { MessagePoll: createMessagePoll() });
  startMessagePoll(app.MessagePoll);
  Object.assign(ui, dialogMembers);
  app.confirm = ui.plus_nativeUI_confirm;
  app.alertBox = () => {};
  Object.assign(window, languageMembers, dialogFunctions, startFunctions, { updateFieldByKeys });
  Object.defineProperty(String.prototype, 'ReplaceAll', {
    configurable: true,
    value(this: string, find: string, replacement: string) {
      return this.split(find).join(replacement);
    },
  });
  document.addEventListener('plusready', () => void window.___plusReady());
}
