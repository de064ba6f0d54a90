/** Forms on which goods go out: an application for it, or at once. */
import { saveWithApprovers } from '@/editor/approver-save';
import { updateCardCell, updateEditedCell } from '@/editor/cell-updates';
import { type EditorScript, form } from '@/editor/editor-script';
import { tellText } from '@/editor/field-answers';
import { FormScan } from '@/editor/form-scan';
import { type LinePrices, type PricedLines, takeLinePrices } from '@/editor/line-prices';
import { rowTexts } from '@/editor/row-texts';
import { savingBar } from '@/frame/bottom-bar';
import { leavePage } from '@/shell/leaving';
import { deviceScan } from './device-codes';
import { showColumns } from './list-columns';
import { placeScans, takeFormWarehouse } from './place-scan';
import { hearOfQuantities } from './scanned-quantity';
import { stockOutLines } from './stock-out-lines';
import { StockPage } from './stock-page';

/** The pages of lines send it when they have saved. */
const message = 'kuoutbill';

const pricedLines: PricedLines = {
  key: 'mxid',
  columns: ['Num1', 'PriceIncludeTax', 'PriceAfterTax', 'Money1', 'MoneyAfterTax'],
};

export function stockOutApplication(): EditorScript {
  const scan = new FormScan({
    fromtype: 'kuoutbill',
    message,
    codePage: 'MobileKuoutScan.ashx?fromtype=kuoutbill',
    asksPlainly: true,
  });
  return {
    form: { page: StockPage },
    hooks: {
      loadScript() {
        scan.start(form());
        hearOfQuantities();
        form().bottomTools = savingBar('确认');
      },
      async getResult(code) {
        await scan.takeCode(code);
        // Other pages run the script for a single code.
        if (code && !window.newApp) void leavePage();
      },
      getIntoScanfPage: () => void scan.openCamera(),
      changeCallbackEvent: tellText,
      handleFieldFormul: stockOutLines.handleFieldFormul,
      confirmSp: (choice) => void saveWithApprovers(choice),
      ...placeScans({ bill: 'kuout', takeWarehouse: takeFormWarehouse }),
      getIntoKwScanfPage: undefined,
    },
    commands: {
      AddScanfItem: () => scan.showLines(),
      UpdateMobilContractDetailFields: (lines?: LinePrices[]) => takeLinePrices(pricedLines, lines),
      'ListView.SVR_UpdateCellsValue': updateCardCell,
    },
  };
}

export function directStockOut(): EditorScript {
  const { scan, commands } = deviceScan({
    fromtype: 'kuoutbill',
    message: 'directkuout',
    codePage: 'DirectKuoutScan.ashx?fromtype=kuoutbill',
    asksPlainly: true,
  });
  return {
    form: { page: StockPage },
    hooks: {
      loadScript() {
        scan.start(form());
        form().editCbName = message;
        app.addMessageEvent(message, () => scan.refresh());
        form().bottomTools = savingBar('确认出库');
      },
      getResult: (code) => void scan.takeCode(code),
      getIntoScanfPage: () => void scan.openCamera(),
      getSelectProductCallback: (groups) =>
        showColumns(groups, ({ dbname }) => (dbname === 'xlh' ? { display: 'editable' } : undefined)),
      changeCallbackEvent: tellText,
      ...stockOutLines,
      ...placeScans({ bill: 'kuout', checksItself: true }),
    },
    commands: { ...commands, ...rowTexts(), 'ListView.SVR_UpdateCellsValue': updateEditedCell },
  };
}
