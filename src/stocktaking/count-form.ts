/** What server scripts, fields and bars call on the form of a count. */
import type { EditorScript } from '@/editor/editor-script';
import { askAboutCode } from '@/editor/scan-posts';
import { scannedCodes } from '@/editor/scanned-codes';
import { runScript } from '@/frame/reply-steps';
import { t } from '@/shell/language';
import { isTerminal } from '@/shell/native';
import type { Cell, Field } from '@/shell/page-document';
import { pause } from '@/shell/pause';
import { receiveScans } from '@/shell/scanner';
import { placeScans } from '@/stock/place-scan';
import { addLine } from './added-lines';
import { countType } from './count-quantities';
import type { StockCount } from './stock-count';
import { endTyping } from '@/fields/end-typing';

declare global {
  interface FormHooks {
    /** The warehouse that is counted; an empty text when none is chosen. */
    getCKId?(): Field['value'];
    /** How it is counted: "1" or "2". */
    getSort1?(): string;
  }
}

const count = () => window.newApp as StockCount;

/** Milliseconds in which the screen is drawn anew. */
const FRAME = 17;

export function countForm(): EditorScript {
  const places = placeScans({ bill: 'kuout' });
  const codes = scannedCodes(async (code) => {
    const { countKey } = count();
    // The code is on the screen before a long count is written out for the server.
    await pause(FRAME);
    const url = window.getvirurl('StocktakingAdd.ashx');
    const { body } = await askAboutCode(url, code, { company: '0', invoiceType: '0' });
    if (count().countKey === countKey) runScript(body?.callback?.scripttext);
  });
  return {
    hooks: {
      loadScript: () =>
        receiveScans((code) => (count().warehouse ? window.getResult(code) : ui.toast(t('请选择仓库')))),
      getResult(code) {
        if (!code) return;
        // The code counts on top of it.
        endTyping();
        void codes.send(code);
        codes.holdForm();
      },
      startscan: () => count().openCamera(),
      btmToolsBtnEvent: (button) => void count().runButton(button),
      getCKId: () => count().warehouse,
      getSort1: countType,
      updateBillGroup: (groups) => count().takeNewList(groups),
      dealHtm: () => count().hideHtml(),
      getIntoCkScanfPage: (...scan) =>
        void count().switchWarehouse(() => places.getIntoCkScanfPage?.(...scan)),
      ScanfResultAddList(...line) {
        if (line[2]?.rows?.length) return addLine(count(), line);
        app.sendMessage('pdplanNotAllow', true);
        if (isTerminal()) ui.toast(t('不是已选仓库中的产品'));
      },
    },
    commands: {
      'ListView.SVR_UpdateCellsValue': (_list: string, row: unknown, column: string, value: Cell) =>
        count().updateCell(row, column, value),
      'ListView.SVR_ShowCellsVerifyInfo': (...info: Parameters<PageHooks['SVR_ShowCellsVerifyInfo']>) =>
        window.SVR_ShowCellsVerifyInfo(...info),
    },
  };
}
