/**
 * Packing goods: products are scanned or chosen, the package gets its code, and its lines their serial numbers. The
 * script runs on the packing station, on the pages that lie over its camera, and on those for its serial numbers.
 */
import { fieldsOf } from '@/document/form-fields';
import { isSet } from '@/document/values';
import { type EditorScript, form } from '@/editor/editor-script';
import { askAboutCode, postForDocument, unasked } from '@/editor/scan-posts';
import { scannedCodes } from '@/editor/scanned-codes';
import { isHidden } from '@/fields/field-control';
import { addButtons } from '@/frame/detail-buttons';
import { plainEnvelope } from '@/frame/plain-envelope';
import { runScript } from '@/frame/reply-steps';
import { clone } from '@/shell/clone';
import { t } from '@/shell/language';
import { isTerminal } from '@/shell/native';
import type { Cell } from '@/shell/page-document';
import { receiveScans } from '@/shell/scanner';
import { windowDocument } from '@/shell/surface';
import { rowTexts } from '@/editor/row-texts';
import { isSerialEntry, serialCommands, takeSerials } from '@/stock/serial-entry';
import { addLines, addsLines, hasLines, takeChosenGoods } from './added-lines';
import { openGoods } from './open-goods';
import { packageIsSaved } from './package-saving';
import type { StationKind } from './station-kinds';
import { purpose, setting } from './settings';

declare global {
  interface PageRoot {
    /** The package takes no more products: the buttons that add them are gone. */
    hidesAddButtons?: boolean;
  }
  interface FormHooks {
    /** Called when the lines of the package have changed. */
    refreshDetailButtons?(): void;
  }
}

const SCAN_PAGE = 'PackWork_Mobile.ashx?';
/** Whoever scans with a phone reads that the product is in the package, and goes back to it. */
const SEEN_IN = 1000;

/** Whose serial numbers they are, as far as the address of their page says. */
function companyIn(address: string): Record<string, string> {
  const [, query] = address.split('?');
  if (query === undefined) return {};
  const values = new URLSearchParams(query);
  return { company: values.get('company') ?? '0', invoiceType: values.get('invoiceType') ?? '0' };
}

const closeScan = () => window.scanOverlay?.end();

async function askForPackage(code: string): Promise<void> {
  const values = { __sys_msgid: '', __msgid: 'ScanPackCode', __callname: 'OnScanPackCode', PackCode: code };
  const { body } = await postForDocument(window.getvirurl(SCAN_PAGE), plainEnvelope(values), unasked);
  runScript(body?.callback?.scripttext);
}

/** The page over the camera works on a copy of the station's document. */
function openCamera(message: string): void {
  const document = windowDocument();
  if (!document) return;
  form().details.writeCards();
  window.LoadBillScanfBox({ ...clone(document), cbName: message });
}

const hasAddButtons = () =>
  fieldsOf(form().bill.groups).some(
    (field) => field.dbname === 'ScanfButtonBG' && !isHidden(field) && addButtons(field).length > 0,
  );

export function stationScript(kind: StationKind): EditorScript {
  const codes = scannedCodes((code) =>
    windowDocument()?.cbName === kind.packageCode ? askForPackage(code) : addProduct(code),
  );

  const takeSerial = takeSerials(companyIn);

  async function addProduct(code: string): Promise<void> {
    await packageIsSaved();
    // The code before may have filled the package since this one was read.
    if (isFull()) return;
    const asked = purpose();
    const values = { company: '0', invoiceType: '0' };
    const { body } = await askAboutCode(window.getvirurl(SCAN_PAGE), code, values);
    if (purpose() !== asked) throw new Error('The package is for another bill by now');
    const script = body?.callback?.scripttext;
    runScript(script);
    if (!addsLines(script)) return;
    ui.toast(`${t('加入成功')}！`);
    if (!window.scanOverlay) return;
    app.sendMessage(kind.product, script);
    if (!isTerminal()) setTimeout(closeScan, SEEN_IN);
  }

  /** Nothing is packed before the station knows of which bill, and into what. */
  function isReady(): boolean {
    const notice = (!setting('BillTitle') && kind.noBill) || (!setting('packUnit') && kind.noUnit);
    if (notice) ui.toast(t(notice));
    return !notice;
  }

  const mixes = () => !kind.canForbidMixing || (setting('KuinPackMix') ?? '1') === '1';
  const isFull = () => !mixes() && hasLines();

  function takeFromTerminal(code: string): void {
    if (!isReady() || (kind.canForbidMixing && !hasAddButtons()) || isFull()) return;
    window.getResult(code);
  }

  function start(): void {
    const page = form();
    page.fromtype = kind.fromtype;
    page.editCbName = kind.product;
    page.bottomTools = { onlyHasBtns: true } as typeof page.bottomTools;
    page.sdAdd = () => (isReady() ? openGoods(kind, isFull) : undefined);
    app.addMessageEvent<string>(kind.product, runScript);
    app.addMessageEvent<string>(kind.packageCode, (code) => {
      for (const field of fieldsOf(page.bill.groups)) {
        if (field.dbname === 'PackCode') field.value = field.text = code;
      }
    });
    app.addMessageEvent<Record<string, Cell>[]>(kind.chosen, (chosen) => takeChosenGoods(chosen, isFull));
    receiveScans(takeFromTerminal);
  }

  return {
    hooks: {
      // The page over the camera calls it, too.
      loadScript: () => void (window.newApp && start()),
      getResult(code) {
        if (!code) return;
        if (kind.checksScannedSerials && isSerialEntry()) return takeSerial(code);
        void codes.send(code);
        if (window.newApp) codes.holdForm();
      },
      getIntoScanfPage: () => void (isReady() && openCamera(kind.product)),
      getIntoCkScanfPage: () => void (window.isFinishEvent() && openCamera(kind.packageCode)),
      refreshDetailButtons() {
        window.newApp!.hidesAddButtons = isFull();
      },
    },
    commands: {
      ScanfResultAddList: addLines,
      ScanPackCode(isFree: unknown, problem: string, code: string) {
        if (!isSet(isFree)) return ui.toast(problem);
        app.sendMessage(kind.packageCode, code);
        return closeScan();
      },
      ...rowTexts(),
      ...(kind.checksScannedSerials && serialCommands),
    },
  };
}
