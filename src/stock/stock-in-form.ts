/** Forms on which goods are stocked in: an application for it, or at once. */
import { saveWithApprovers } from '@/editor/approver-save';
import { updateCardCell } from '@/editor/cell-updates';
import { type EditorScript, form } from '@/editor/editor-script';
import { rowTexts } from '@/editor/row-texts';
import { savingBar } from '@/frame/bottom-bar';
import { deviceScan } from './device-codes';
import { showMarks } from './list-columns';
import { formWarehouse, type PlaceForm, placeScans } from './place-scan';
import { isSerialEntry, serialCommands, takeSerials } from './serial-entry';
import { unitHooks, unitQuestions } from './unit-cells';
import { StockPage } from './stock-page';

/** What differs between the forms. */
export interface StockInForm {
  /** The server page that takes codes. */
  scanPage: string;
  /** The button that saves. */
  confirm: string;
  /** Whether the bottom bar shows what the goods are worth. */
  hasAmount: boolean;
  /** Columns that belong to the code of a device. */
  deviceColumns: string[];
  places: PlaceForm;
  /** The server looks at each serial number that is scanned. */
  checksSerials?: boolean;
}

export const application: StockInForm = {
  scanPage: 'MobileKuinApplyScan.ashx',
  confirm: '确认',
  hasAmount: false,
  deviceColumns: ['UDI'],
  places: { bill: 'kuin' },
};

export const direct: StockInForm = {
  scanPage: 'DirectKuinScan.ashx?fromtype=kuinbill',
  confirm: '确认入库',
  hasAmount: true,
  deviceColumns: ['UDI', 'mjph'],
  places: { bill: 'kuin', checksItself: true },
  checksSerials: true,
};

export function stockInForm(kind: StockInForm): EditorScript {
  const takeSerial = takeSerials();
  const { scan, commands } = deviceScan({
    fromtype: 'kuinbill',
    message: 'kuinbill',
    codePage: kind.scanPage,
    asksPlainly: true,
  });
  return {
    form: { page: StockPage },
    hooks: {
      loadScript() {
        scan.start(form());
        form().bottomTools = savingBar(kind.confirm, kind.hasAmount ? undefined : { nums: '0' });
      },
      getResult(code) {
        if (kind.checksSerials && isSerialEntry()) takeSerial(code);
        else void scan.takeCode(code);
      },
      getIntoScanfPage: () => scan.openCamera(),
      getSelectProductCallback: (groups) => showMarks(groups, kind.deviceColumns),
      ...unitHooks,
      ...unitQuestions({ isPlain: true }),
      ...placeScans(kind.places),
      ...(!kind.hasAmount && applicationHooks),
    },
    commands: {
      ...commands,
      'ListView.SVR_UpdateCellsValue': updateCardCell,
      ...serialCommands,
      ...(kind.hasAmount && rowTexts()),
    },
  };
}

/** Only the quantity is summed up, and approvers are asked for. */
const applicationHooks: EditorScript['hooks'] = {
  update() {},
  hidePrice: true,
  getCk1: () => String(formWarehouse() ?? ''),
  confirmSp: (choice) => void saveWithApprovers(choice),
};
