/*
 * Installs the shell and the document helpers at once, but mounts and starts the display settings
 * only in onPageLoad.
 */
import { installDocumentHelpers } from '@/document/document';
import { mountPage } from '@/shell/page';
import { installShell } from '@/shell/shell';
import { DisplaySettings } from '@/stock/display-settings';
import DisplaySettingsView from '@/stock/DisplaySettings.vue';

installShell();
installDocumentHelpers();
window.onPageLoad = () => mountPage(new DisplaySettings(), DisplaySettingsView).start();
