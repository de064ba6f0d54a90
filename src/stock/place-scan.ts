/**
 * Scanning the warehouse or the storage location of a field. The server checks each code; the script of its answer
 * sends the place that it stands for as a window message.
 */
import { fieldsOf } from '@/document/form-fields';
import { SCANNED, type ScannedItem } from '@/fields/chosen-control';
import { noteValues } from '@/fields/former-values';
import type { ScanningField } from '@/fields/scan-action';
import { addressValue, applicationRoot } from '@/shell/addresses';
import { t } from '@/shell/language';
import type { Field } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import { form } from '@/editor/editor-script';
import { scanItem } from '@/editor/item-scan';
import { postCode } from '@/editor/scan-posts';
import { WAREHOUSE, warehouseOf } from '@/editor/storage-locations';

/** How the forms of one kind scan places. */
export interface PlaceForm {
  /** The kind of bill that warehouses are scanned for. */
  bill: string;
  /** The button may name another kind: then the scan page checks its codes in any case. */
  takesKind?: boolean;
  /**
   * The page names the address at which codes are checked, and the server decides whether a location may do without a
   * warehouse. Otherwise the scan pages check their codes.
   */
  checksItself?: boolean;
  /** Where else codes of warehouses are checked. */
  warehouseCheck?: string;
  /** The warehouse whose locations are scanned, where it isn't the form's. */
  warehouse?(): Field['value'];
  /** Takes a warehouse in the place of the field whose button was tapped. */
  takeWarehouse?(found: WarehouseFound): void;
}

interface WarehouseFound extends ScannedItem {
  ckName?: string;
}

interface LocationFound extends ScannedItem {
  kwName?: string;
}

/** The warehouse of a form. */
export const formWarehouse = () => warehouseOf(form())?.value;

/** The field for the warehouse of the whole form takes what was scanned, whichever button was tapped. */
export function takeFormWarehouse({ id, ckName }: WarehouseFound): void {
  for (const field of fieldsOf(form().bill.groups)) {
    if (field.dbname !== WAREHOUSE) continue;
    noteValues(field);
    Object.assign(field, { value: id, text: ckName });
  }
  form().sumvUpdate();
}

/** The hooks that the scan buttons of fields call. */
export function placeScans(place: PlaceForm): Pick<PageHooks, 'getIntoCkScanfPage' | 'getIntoKwScanfPage'> {
  /** The message for which the field waits. Other pages hear of the answer too, and have no field for it. */
  let asking = '';
  const answer = (found: ScannedItem, name: string | undefined) => {
    if (asking) app.sendMessage(asking, { ...found, name });
    asking = '';
  };
  app.addMessageEvent<WarehouseFound | null>('returnCkData', (found) => {
    if (found && asking && place.takeWarehouse) place.takeWarehouse(found);
    else if (found) answer(found, found.ckName);
  });
  app.addMessageEvent<LocationFound | null>('returnKwData', (found) => {
    if (found) answer(found, found.kwName);
  });

  async function scan(field: ScanningField | undefined, page: string, check?: string): Promise<void> {
    const url = applicationRoot() + page;
    const held = () => (field?.datas as Field | undefined)?.value;
    const before = held();
    const take = (code: string) => {
      // Scripts may ask for the form's own warehouse without naming its field.
      asking = field?.scanEvent || SCANNED;
      return postCode(check ?? url, code, {}, new Map());
    };
    await scanItem(url, take, () => held() === before);
  }

  return {
    getIntoCkScanfPage(field, complete, type) {
      const flag = `complete=${addressValue(complete)}`;
      const own = place.warehouseCheck && window.getvirurl(place.warehouseCheck);
      const kind = place.takesKind && type;
      const check = place.checksItself && !kind ? withFlag(namedCheck(), flag) : own;
      const page = `SYSN/view/store/CkScan.ashx?Billtype=${addressValue(kind || place.bill)}`;
      void scan(field, complete === undefined ? page : `${page}&${flag}`, check);
    },
    getIntoKwScanfPage(field, complete, type) {
      const warehouse = String((place.warehouse ?? formWarehouse)() ?? '');
      if (warehouse === '0' || (!warehouse && !place.checksItself)) return ui.toast(t('请先选择仓库'));
      const page = `KwScan.ashx?Billtype=${addressValue(type)}`;
      const flag = `complete=${addressValue(complete)}`;
      const check = `${page}&CK=${addressValue(warehouse)}&${flag}`;
      const folder = 'SYSN/view/store/';
      const address = place.checksItself
        ? window.getvirurl(`../${check}`)
        : applicationRoot() + folder + check;
      return void scan(field, `${folder}${page}&${flag}`, address);
    },
  };
}

const withFlag = (url: string, flag: string) =>
  url.includes('?') && !url.includes('complete=') ? `${url}&${flag}` : url;

/** The address that the header's script sets on its element; without one, that of the page itself. */
function namedCheck(): string {
  const script = windowDocument()?.header?.scripttext ?? '';
  const [, address] = /el\.setAttribute\("url",\s*"([^"]*)"\);/.exec(script) ?? [];
  return window.getvirurl(address);
}
