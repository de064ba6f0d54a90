/** On a new report of work, the process and the worker can be scanned. */
import type { EditorScript } from '@/editor/editor-script';
import { scanItem } from '@/editor/item-scan';
import { postCode } from '@/editor/scan-posts';
import type { ScannedItem } from '@/fields/chosen-control';
import { currentWindow } from '@/shell/surface';
import { processPage } from './process-page';

interface ScannedProcess extends ScannedItem {
  WPName?: string;
}

function scanWith(page: string): void {
  const url = window.getvirurl(currentWindow()?.url).replace(/\/[^/?]*(?:\?.*)?$/, `/${page}`);
  void scanItem(url, (code) => postCode(url, code, { scanType: '0' }));
}

export function reportScans(): EditorScript {
  app.addMessageEvent<ScannedProcess | null>('returnCkData', (found) => {
    if (found) app.sendMessage('scanBillSelectBoxMessage', { ...found, text: found.WPName });
  });
  app.addMessageEvent<ScannedItem | null>('returnRYData', (found) => {
    if (found) app.sendMessage('scanBillMessage', found);
  });
  return {
    form: processPage,
    hooks: {
      getIntoGXScanfPage: () => scanWith('GXScan.ashx'),
      getIntoRYScanfPage: () => scanWith('RYScan.ashx'),
    },
    // Scripts for other clients close their sheet.
    commands: { 'bill.half.close'() {} },
  };
}
