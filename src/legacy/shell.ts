/** Sets the older shell up in a page, in the place of the client's. */
import '@/shell/theme.css';
import { registerCommands } from '@/shell/commands';
import { bringCleaner } from '@/shell/formatted-text';
import { languageMembers } from '@/shell/language';
import * as markup from '@/shell/markup';
import { installDialogs } from './dialogs';
import { installEnvironment } from './environment';
import { installHeader } from './header';
import { installInputs } from './inputs';
import { installLinks } from './links';
import { installMenu } from './menu';
import { installMessages } from './messages';
import { installRequests } from './net';
import { installPageValues } from './page-values';
import { installPullBars } from './pull-bars';
import { installRouter } from './router';
import { installScripts, takeScript } from './scripts';
import { installServices } from './services';
import { installStart } from './start';
import { app, info, page, ui } from './surface';
import { installTexts } from './text';
import { installWindowList } from './window-list';
import { installWindows } from './windows';

export function installOlderShell(): void {
  bringCleaner(markup);
  Object.assign(window, languageMembers, { app, ui, info });
  installEnvironment();
  installTexts();
  installDialogs();
  installHeader();
  installMessages();
  installRequests();
  installPageValues();
  installWindows();
  installWindowList();
  installRouter();
  installLinks();
  installScripts();
  installServices();
  installMenu();
  installPullBars();
  installInputs();
  installStart();
  // What scripts of the server may call here, beside the commands of every page.
  registerCommands({
    refreshAddPage: (data: unknown) => page.refreshAddPage(data),
    refreshAddContractPage: () => page.refreshAddContractPage(),
    SysAddNetListItem: (id: unknown) => page.SysAddNetListItem(id),
    'app.closeWindowForServer': () => app.closeWindowForServer(),
    'app.trggerClick': (name: string) => app.trggerClick(name),
    'app.RegEvent': (id: string, values?: Record<string, unknown>) => app.RegEvent(id, values),
    'ui.OpenURLAsNet': (url: string) => ui.OpenURLAsNet(url),
    'ui.alert': (text: string) => ui.alert(text),
    'app.alert': (text: string) => app.alert(text),
  });
  takeScript();
}
