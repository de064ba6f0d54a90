/** The forms on which material that production hasn't used goes back to the warehouse, or is booked as waste. */
import type { RowSet } from '@/document/default-hooks';
import type { CardField } from '@/document/detail-rows';
import { evaluate, unknownName } from '@/document/expressions';
import { fieldNamed, optionOf } from '@/document/form-fields';
import { plainCell } from '@/document/cells';
import { isEmpty } from '@/document/values';
import { Answers } from '@/editor/answers';
import { saveWithApprovers } from '@/editor/approver-save';
import { type EditorScript, form } from '@/editor/editor-script';
import { FormScan } from '@/editor/form-scan';
import { isLinePage, lineHooks, takeSavedLines } from '@/editor/line-page';
import { openPicker } from '@/editor/row-adding';
import { rowSetCommand, takeRowSet } from '@/editor/row-sets';
import { applicationRoot } from '@/shell/addresses';
import type { ListView } from '@/shell/page-document';
import { countingButton } from './counting-button';
import { leftOverChoice, type LeftOverLine } from './left-over-lines';

/** What differs between the forms. */
export interface ReturnForm {
  fromtype: string;
  /** What the button says on a new form. */
  word: string;
  /** Brings a line that was edited on a page of its own. */
  lineSaved: string;
}

export const materialReturn: ReturnForm = {
  fromtype: 'MobileReturnMaterial',
  word: '退料添加',
  lineSaved: 'MobileReturnMaterialAddMingxiData',
};

export const waste: ReturnForm = {
  fromtype: 'MobileWaste',
  word: '废料添加',
  lineSaved: 'MobileWasteAddMingxiData',
};

const SCAN_PAGE = 'MobileWasteAddScanf.ashx';
const SURPLUS = 'sysn/uview/produce/Pages/Material/MobileSurplusNumber.ashx';
/** The list of what is left has put something into the form. */
const ADDED = 'MobileReturnMaterial';

/** A quantity names its unit. Whether it can be changed may depend on the serial numbers of the line. */
function completeQuantity({ headers, rows }: ListView, quantity: CardField, place: number): void {
  const unit = optionOf(fieldNamed(headers, 'unit')?.source, quantity.unit);
  if (unit) quantity.unitname = unit.n;
  const column = fieldNamed(headers, 'num1');
  const rule = column?.dynattributes?.find(({ n }) => n === 'display');
  if (!column || !rule) return;
  const serials = plainCell(rows[place]?.[headers.findIndex(({ dbname }) => dbname === 'SerialID')]);
  // In quotes they are a text, which may be empty.
  const condition = rule.v.replace(/(["'])@SerialID\1/g, '@@SerialID');
  const operand = (name: string) => {
    if (name === '@SerialID') return String(serials ?? '');
    return name === 'SerialID' && !isEmpty(serials) ? serials : unknownName(name);
  };
  const display = evaluate(condition, operand, undefined);
  quantity.display = typeof display === 'string' && display !== 'editable' ? display : column.display;
}

export function returnForm({ fromtype, word, lineSaved }: ReturnForm): EditorScript {
  if (isLinePage()) return { hooks: lineHooks(lineSaved) };

  const scan = new FormScan({
    fromtype,
    message: 'MobileReturnMaterialAddScan',
    codePage: SCAN_PAGE,
    codeValues: () => ({ scanType: '0' }),
    keepsCompany: true,
    staysOpen: true,
    scanValues: () => Bill.NetVerGetBillCBParams(),
    opensPage: true,
  });
  const choice = leftOverChoice();
  const button = countingButton(word);
  /** Lines come from pages that both forms open. */
  const lines = new Answers('returnedMaterial');
  lines.take<RowSet | null>('listViewAddRows', (rows) => takeRowSet(rows));
  lines.take(ADDED, () => scan.refresh(true));
  takeSavedLines(lineSaved, undefined, 'entries');

  return {
    hooks: {
      loadScript() {
        scan.start(form());
        button.show();
      },
      update: button.update,
      dealList: completeQuantity,
      getResult(code) {
        lines.expect();
        return scan.takeCode(code);
      },
      getIntoScanfPage() {
        lines.expect();
        return scan.openCamera();
      },
      getIntoSdAdd() {
        lines.expect();
        const { length } = form().detailList;
        return openPicker({
          url: applicationRoot() + SURPLUS,
          envelope: window.getParams(Bill.NetVerGetBillListCBParams()),
          answers: `selectProCb=${ADDED}&showCount=${length}`,
        });
      },
      checkBoxSelect: (isTicked) => choice.tickAll(isTicked),
      confirmSelect: () =>
        void choice.confirm(window.getvirurl(SCAN_PAGE), (post) => scan.choose(post), {
          values: { scanType: '1' },
        }),
      closeMxDialog: () => choice.close(),
      confirmSp: (chosen) => void saveWithApprovers(chosen),
    },
    commands: {
      AddScanfItem(offered?: LeftOverLine[] | null) {
        if (offered?.length) choice.ask(offered);
        else if (offered) choice.close();
      },
      // The form isn't saved before these are in it.
      ...rowSetCommand(),
      'Bill.ListViewClearRows'() {},
    },
  };
}
