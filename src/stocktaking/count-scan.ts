/** Products scanned into a stocktaking. The form below adds them to the count, and reports what it has added. */
import { reactive } from 'vue';
import { defaultHooks } from '@/document/default-hooks';
import type { ScanScript } from '@/editor/editor-script';
import { type OverlayDocument, ScanOverlay } from '@/editor/scan-overlay';
import { postCode } from '@/editor/scan-posts';
import { scanPlaces, totalOf } from '@/editor/scan-quantity';
import { type ReadCode, scannedCodes } from '@/editor/scanned-codes';
import { t } from '@/shell/language';
import TotalBar from './TotalBar.vue';

const tellAdded = () => ui.toast(`${t('加入盘点成功')}！`);

export class CountScan extends ScanOverlay {
  /** The codes whose products the form looks at. It reports on one after the other. */
  readonly handedOver: ReadCode[] = [];

  /** A code is ticked when its product counts. */
  settle(isTaken: boolean): void {
    const code = this.handedOver.shift();
    if (code) code.isTicked = isTaken;
  }

  listen(document: OverlayDocument): void {
    super.listen(document);
    app.addMessageEvent<boolean>('pdplanIsAdd', (isKnown) => {
      this.settle(!isKnown);
      if (isKnown) ui.toast(`${t('不可重复添加')}！`);
      else {
        tellAdded();
        this.show('add');
      }
    });
  }

  begin(): void {
    this.show('a');
  }
}

/** The quantity just counted, the number of new products, and the name of the product. */
type Report = [quantity: string | number, products: unknown, title: string];

export function countScan(): ScanScript {
  const taken = reactive({ title: '', label: '数量', text: '0' as string | number });
  const overlay = () => window.scanOverlay as CountScan;
  let posted: ReadCode;
  const codes = scannedCodes((code, read) => {
    posted = read;
    return postCode(window.getvirurl('StocktakingAdd.ashx'), code, { company: '0', invoiceType: '0' });
  });
  codes.ticksAtOnce = false;
  app.addMessageEvent<Report>('refreshScanNum', ([quantity, products, title]) => {
    // Of a new product, the form has said before that it counts.
    if (!Number(products)) overlay().settle(true);
    tellAdded();
    taken.text = totalOf([taken.text, quantity]);
    taken.title = title;
  });
  return {
    hooks: {
      getResult: (code) => void (code && codes.send(code)),
      ScanfResultAddList(...line) {
        if (line[2]?.rows?.length) overlay().handedOver.push(posted);
        defaultHooks.ScanfResultAddList(...line);
      },
    },
    commands: {
      AddScanfItem(event: 'a' | 'add') {
        if (event === 'a') taken.text = scanPlaces('0') ?? 0;
        taken.title = '';
        window.scanOverlay?.draw(TotalBar, { taken });
      },
    },
  };
}
