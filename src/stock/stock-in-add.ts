/** A stock-in whose lines are scanned one by one. The page over the camera runs this script, too, and takes one code. */
import type { RowSet } from '@/document/default-hooks';
import { writeEntry } from '@/document/line-formulas';
import { Answers } from '@/editor/answers';
import { type EditorScript, form } from '@/editor/editor-script';
import { rowSetCommand } from '@/editor/row-sets';
import { postCode } from '@/editor/scan-posts';
import { scannedCodes } from '@/editor/scanned-codes';
import { t } from '@/shell/language';
import type { Carried, ToolButton } from '@/shell/page-document';
import { receiveScans } from '@/shell/scanner';
import { takeAppliedCodes } from './apply-scan';
import { mergeRows } from './merged-rows';
import { StockPage } from './stock-page';

export function stockInAdd(): EditorScript {
  const codes = scannedCodes(async (code) => {
    const answer = await postCode(window.getvirurl('add.ashx'), code, {
      company: '0',
      invoiceType: '0',
    });
    if (answer?.scripttext) window.scanOverlay?.end();
  });
  takeAppliedCodes();
  const lines = new Answers('stockInLines');
  lines.take<RowSet | null>('listViewAddRows', (rows) => {
    if (rows && window.newApp) mergeRows(rows);
  });
  return {
    form: { page: StockPage },
    hooks: {
      loadScript() {
        if (window.newApp) {
          Object.assign(form(), { fromtype: 'kuinbill', editCbName: 'kuinbill', isSuportSideslip: false });
        } else if (window.scanOverlay) window.scanOverlay.hasFoot = false;
        receiveScans((code) => window.getResult(code));
      },
      getIntoScanfPage(document) {
        lines.expect();
        return window.LoadBillScanfBox(document);
      },
      getResult(code) {
        if (!code) return;
        void codes.send(code);
        codes.holdForm();
      },
      addSacnTools() {
        const title = t('扫一扫');
        const button: ToolButton & Carried = {
          action: '_client',
          bottomvisible: true,
          caption: title,
          cmdkey: 'bill.doscan',
          commtypesign: 'scanbutton',
          dbname: 'sys_global_pages',
          ico: 'scan',
          method: 'post',
          shortcutkey: 'ctrl_s',
          target: '_blank',
          title,
          uitype: 'button',
          url: 'window.getIntoScanfPage()',
          visible: true,
        };
        (form().bill.cmdbuttons ??= []).push(button);
      },
      handleFieldFormul: writeEntry,
    },
    // The form isn't saved before these are in it. The page over the camera hands them to the form below.
    commands: rowSetCommand((rows) => {
      if (!window.newApp) app.sendMessage('listViewAddRows', rows);
      else if (rows) mergeRows(rows);
    }),
  };
}
