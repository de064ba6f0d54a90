/**
 * Scans machines, and the parts of one. The equipment server says what a code means: a notice is shown over the camera,
 * which reads on; all else is for the page beneath it, and ends the scan.
 */
import { fieldsOf } from '@/document/form-fields';
import type { ListPage } from '@/list/list-page';
import { changePath, storedHostUrl } from '@/shell/addresses';
import { postWithoutAsking } from '@/shell/consent';
import { t } from '@/shell/language';
import type { Cell, PageDocument } from '@/shell/page-document';
import { closeOpenersCamera } from '@/shell/scanning';
import { runServerScript } from '@/shell/server-script';
import { currentWindow, windowDocument } from '@/shell/surface';

/** Where the server for equipment answers. */
const equipmentServer = () =>
  `${changePath(storedHostUrl(), (path) => path.replace('sysa', ''))}extrasys/mesb`;

/** Asks it as the current page. */
function askServer<T>(url: string): Promise<T> {
  const { model, action } = windowDocument()?.body ?? {};
  return postWithoutAsking<T>(url, window.getParams(null, model, action), { unguarded: true });
}

/** The answer to a code: a notice, commands for the page beneath, or a row for its list. */
type Found = { body?: { data?: string | Cell[] } } | undefined;

/** Makes the scan that asks at an address, and tells the page beneath with a message. */
function scanner(message: string, addressOf: (code: string) => string | undefined) {
  let hasEnded = false;
  return async (code: string): Promise<void> => {
    const address = code && addressOf(code);
    if (!address || hasEnded) return;
    // The user has been told of a request that failed.
    const answer = await askServer<Found>(equipmentServer() + address).catch(() => undefined);
    // The camera may have read a code twice.
    if (!answer || hasEnded) return;
    if (!answer.body) return ui.toast(t('访问不太顺畅，请稍后再试'));
    const { data } = answer.body;
    if (typeof data === 'string' && data.includes('ui.toast')) return void runServerScript(data);
    hasEnded = true;
    app.sendMessage(message, data);
    closeOpenersCamera();
    currentWindow()?.close();
  };
}

// Machines

const isLink = (code: string) => code.includes('http');

/**
 * Whether a code would lead out of the folder that it is put into. Addresses take "\" for "/", and "%2e" for ".", and lose
 * blanks and control characters, which some codes end with. Some servers leave out what follows ";" in a step.
 */
const leadsUp = (code: string) =>
  code.split(/[/\\?#]/).some((step) => /^(?:\.|%2e){2}(?:;|$)/i.test(step.replace(/[^!-\uffff]/g, '')));

/** A code as the end of a path. Links are known to the server as they stand there. */
const lastStep = (code: string) =>
  code.replace(isLink(code) ? /[#\t\r\n]/g : /[%?#\\\t\r\n]/g, encodeURIComponent);

interface MachineScan {
  /** Codes of machines may be links. */
  takesLinks?: boolean;
  /** The page of the machine takes the place of the one that has scanned it. */
  givesWay?: boolean;
}

/** What the private script of a page needs on which machines are scanned: `service` says what is there for a code. */
export const machineScan = (service: string, { takesLinks, givesWay }: MachineScan = {}) => ({
  getResult: scanner('mes', (code) => {
    if (!leadsUp(code) && (takesLinks || !isLink(code))) return `/${service}/${lastStep(code)}`;
    ui.toast(t('请扫描正确识别码'));
    return undefined;
  }),
  jumpUrl: (path: string) => void openMachine(path, givesWay),
  search: showMachine,
});

/** Its presence gives the page a button for the scan. */
export const scanButton = { AddScanfItem() {} };

/** Opens a page of the equipment server. */
async function openMachine(path: string, givesWay?: boolean): Promise<void> {
  const url = equipmentServer() + path;
  const answer = await askServer<PageDocument | undefined>(url).catch(() => undefined);
  if (!answer) return;
  const text = String(answer.header?.status) === '0' && answer.body?.message?.text;
  if (text) return ui.showToast(text, 'error');
  const isShown = await ui.CQVMLPageHandle(answer, url);
  if (givesWay && isShown !== false) ui.close();
}

/** Shows what the list has of one machine. A form has nothing to look through. */
function showMachine(machine: string): void {
  const list = window.newApp as Partial<ListPage> | undefined;
  if (!list?.loadAnew || !list.sortData || !list.searchData) return;
  list.sortData.conditionVal = JSON.stringify([{ n: 'equipmentId', t: 'text', v: machine }]);
  list.sortData.scanned = machine;
  // The sheet with the filter shows it, too.
  list.sortData.condition = [...list.sortData.condition];
  list.SearchMode = 1;
  list.searchData.val = '';
  list.setSearchKey?.('');
  void list.loadAnew({});
}

// Parts

/** The machine that the form beneath is about. */
function machineInForm(): unknown {
  const base = windowDocument()?.body.bill?.groups?.filter(({ dbname }) => dbname === 'base');
  const fields = fieldsOf(base).filter(({ dbname }) => dbname === 'equipmentId');
  return fields.pop()?.value ?? '';
}

const parameter = (value: unknown) => String(value).replace(/[%&#+\t\r\n]/g, encodeURIComponent);

/** Takes the parts that are scanned as rows of the form. */
export const scanPart = scanner(
  'mesSelectProduct',
  (code) => `/appEquipment/structureScan?id=${parameter(machineInForm())}&num=${parameter(code)}`,
);
