/*
 * Installs the shell, then leaves startPrinting for the page load to call.
 */
import { startPrinting } from '@/printing/start';
import { installShell } from '@/shell/shell';

installShell();
window.onPageLoad = startPrinting;
