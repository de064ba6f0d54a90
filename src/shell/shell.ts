/** Sets the shell up in a page. Every page's entry file calls this first. */
import './theme.css';
import { businessCardMembers } from './business-card';
import { dialogFunctions, dialogMembers } from './dialogs';
import { editorFunctions } from './editor-functions';
import { GB2312ToUtf8 } from './encoding';
import { envelopeFunctions } from './envelope';
import { Reg } from './input-rules';
import { languageMembers } from './language';
import { createMessagePoll, messageMembers, startMessagePoll } from './messages';
import { refreshMembers, updateFieldByKeys } from './refresh';
import { requestFunctions, requestMembers } from './requests';
import { richContentFunctions } from './rich-content';
import { routerMembers } from './router';
import { scanningFunctions } from './scanning';
import { layerConfirm, serverPageMembers } from './server-pages';
import { serviceFunctions, serviceMembers } from './services';
import { infoMembers, startFunctions } from './start';

export function installShell(): void {
  window.info = infoMembers;
  window.app = {} as AppMembers;
  window.ui = {} as UiMembers;
  const { app: openers, ui: redirects } = serverPageMembers;
  Object.assign(app, messageMembers, refreshMembers, requestMembers, serviceMembers, openers);
  Object.assign(ui, dialogMembers, routerMembers, businessCardMembers, redirects);
  app.confirm = ui.plus_nativeUI_confirm;
  app.alertBox = () => {};
  app.MessagePoll = createMessagePoll();
  startMessagePoll(app.MessagePoll);
  Object.assign(window, languageMembers, dialogFunctions, startFunctions, scanningFunctions);
  Object.assign(window, envelopeFunctions, requestFunctions, serviceFunctions);
  Object.assign(window, editorFunctions, { editorMap: {} });
  Object.assign(window, richContentFunctions, { updateFieldByKeys, layerConfirm, GB2312ToUtf8, Reg });
  window.addRequestHeaders();
  // oxlint-disable-next-line no-extend-native -- Private scripts call it on texts.
  Object.defineProperty(String.prototype, 'ReplaceAll', {
    configurable: true,
    // Private scripts may bring their own.
    writable: true,
    value(this: string, find: string, replacement: string) {
      return this.split(find).join(replacement);
    },
  });
  document.addEventListener('plusready', () => void window.___plusReady());
}
