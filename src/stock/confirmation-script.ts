/**
 * Goods that come in or go out are confirmed, and scanned into the confirmation: the server keeps a list of what was
 * scanned for each bill. Moves between warehouses are forms of the same server pages.
 */
import { verifyTexts } from '@/document/default-hooks';
import { fieldsOf, lastNamed } from '@/document/form-fields';
import { updateEditedCell, updateFieldCell } from '@/editor/cell-updates';
import { type EditorScript, form } from '@/editor/editor-script';
import type { FormScan } from '@/editor/form-scan';
import { rowTexts } from '@/editor/row-texts';
import { addressValue } from '@/shell/addresses';
import { t } from '@/shell/language';
import type { ColumnHeader, Field, Group } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import { deviceScan } from './device-codes';
import { showColumns, type ShownColumn } from './list-columns';
import { placeScans } from './place-scan';
import { isSerialEntry, serialCommands, takeSerials } from './serial-entry';
import { stockOutLines } from './stock-out-lines';
import { unitHooks, unitQuestions } from './unit-cells';
import { StockPage } from './stock-page';

declare global {
  interface PageRoot {
    /** The kind of a stock-in; 6 stands for returned goods. */
    sort1?: Field['value'];
  }
}

const valueOf = (name: string, groups: Group[] = form().bill.groups ?? []) =>
  lastNamed(fieldsOf(groups), name)?.value;

/** The bill, as its pages know it. */
const ofBill = (page: string) => `${page}?ord=${addressValue(windowDocument()?.body.bill?.ord)}`;

/** Other pages that run the script have scanners of their own, or none. */
function startScan(scan: FormScan, others: string[]): void {
  const title = windowDocument()?.body.bill?.ui?.title ?? window.newApp?.topbarTitle;
  if (others.some((word) => title === t(word))) scan.follow(form());
  else scan.start(form());
}

const isMove = (title: string) => windowDocument()?.body.bill?.ui?.title === t(title);

// Goods that come in

export function stockInConfirmation(): EditorScript {
  const { scan, commands } = deviceScan({
    fromtype: 'kuinbill',
    message: 'kuinexec',
    codePage: ofBill('KuinExec.ashx'),
    cameraPage: () => ofBill('KuinScan.ashx'),
    marksChange: 'always',
  });
  const takeSerial = takeSerials();
  return {
    form: { page: StockPage },
    hooks: {
      loadScript() {
        startScan(scan, ['调拨入库']);
        Bill.GetLvwData = postAllLines(Bill.GetLvwData);
        window.ListView = verifyTexts('last');
        if (isMove('调拨入库')) Object.assign(form(), { isHideDelete: true, isHideEdit: true });
      },
      getResult: (code) => (isSerialEntry() ? takeSerial(code) : void scan.takeCode(code)),
      getIntoScanfPage: () => void scan.openCamera(),
      getSelectProductCallback(groups) {
        const kind = valueOf('sort1', groups);
        if (kind !== undefined) window.newApp!.sort1 = kind;
        return showColumns(groups, marksOfArrival);
      },
      ...unitHooks,
      ...unitQuestions(),
      ...placeScans({ bill: 'kuin', checksItself: true }),
    },
    commands: { ...commands, ...serialCommands, 'ListView.SVR_UpdateCellsValue': updateFieldCell },
  };
}

function marksOfArrival({ dbname = '', display }: ColumnHeader): ShownColumn | undefined {
  if (dbname === 'WareHousePositionID') return { place: 'beforeDevice', display: 'editable' };
  if (dbname === 'mjph') return { place: 'last' };
  const name = dbname.toLowerCase();
  if (name !== 'ph' && name !== 'xlh') return undefined;
  const { topbar, sort1 } = window.newApp!;
  const isMoved = topbar?.topbarTitle === t('调拨入库') && name === 'xlh' && display === 'hidden';
  // Returned goods have the marks that they went out with.
  const isKept = String(sort1) === '6';
  return { place: 'beforeDevice', display: isMoved ? 'readonly' : isKept ? display : 'editable' };
}

/** The user has ticked what comes in: the ticks that the server gave the lines don't count. */
const postAllLines =
  (textOf: BillMembers['GetLvwData']): BillMembers['GetLvwData'] =>
  (list) =>
    textOf(list.id === 'kuinlist' ? { ...list, ui: { ...list.ui, mobileonlysavechecked: 0 } } : list);

// Goods that go out

export function stockOutConfirmation(): EditorScript {
  const codePage = withOwnParameters(ofBill('KuoutExec.ashx'));
  const query = new URLSearchParams(codePage.split('?')[1]);
  const { scan, commands } = deviceScan({
    fromtype: 'kuoutbill',
    message: 'kuoutexec',
    codePage,
    codeValues: () => ({
      company: query.get('company') ?? '0',
      invoiceType: query.get('invoiceType') ?? '0',
    }),
    cameraPage: () => `${ofBill('KuoutScan.ashx')}&ck_id=${addressValue(valueOf('ck'))}`,
    marksChange: 'byOthers',
    renewsForm: true,
  });
  return {
    form: { page: StockPage },
    hooks: {
      loadScript() {
        startScan(scan, ['编辑序列号', '调拨出库']);
        if (isMove('调拨出库')) form().isHideDelete = true;
      },
      getResult: (code) => void scan.takeCode(code),
      getIntoScanfPage: () => void scan.openCamera(),
      getCk1: () => valueOf('Ck1')?.toString(),
      getSelectProductCallback: (groups) => showColumns(groups, marksOfDispatch),
      ...stockOutLines,
      ...placeScans({ bill: 'kuout', checksItself: true, takesKind: true }),
    },
    commands: { ...commands, ...rowTexts(), 'ListView.SVR_UpdateCellsValue': updateEditedCell },
  };
}

function marksOfDispatch({ dbname }: ColumnHeader): ShownColumn | undefined {
  if (dbname === 'ph') return { place: 'last', display: 'editable' };
  return dbname === 'xlh' ? { display: 'editable' } : undefined;
}

/** What the page's own address says beside the bill goes with each code, as it is written there. */
function withOwnParameters(address: string): string {
  const [, ...parameters] = (windowDocument()?.url ?? '').split('#')[0]!.split(/[?&]/);
  return parameters
    .filter((parameter) => /^[^=]+=/.test(parameter))
    .reduce((url, parameter) => {
      const [name] = parameter.split('=');
      return url.includes(`${name}=`) ? url : `${url}&${parameter}`;
    }, address);
}
