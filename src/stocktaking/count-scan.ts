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
  /** The code that was posted last. */
  posted: ReadCode | undefined = undefined;
  /** Those whose products the form looks at. It reports on one after the other, and twice on a new product. */
  readonly handedOver: ReadCode[] = [];
  private isAdded = false;

  /** A code is ticked when its product counts. */
  private settle(isTaken: boolean): void {
    const code = this.handedOver.shift() ?? this.posted;
    if (code) code.isTicked = isTaken;
  }

  /** The form has counted a product, or a number of new ones. */
  takeReport(added: unknown): void {
    if (!this.isAdded || !Number(added)) this.settle(true);
    this.isAdded = false;
  }

  listen(document: OverlayDocument): void {
    super.listen(document);
    app.addMessageEvent<boolean>('pdplanIsAdd', (isKnown) => {
      this.settle(!isKnown);
      this.isAdded = !isKnown;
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

const overlay = () => window.scanOverlay as CountScan;

/** The quantity just counted, the number of new products, and the name of the product. */
type Report = [quantity: string | number, products: unknown, title: string];

export function countScan(): ScanScript {
  const taken = reactive({ title: '', label: '数量', text: '0' as string | number });
  const codes = scannedCodes((code, read) => {
    overlay().posted = read;
    return postCode(window.getvirurl('StocktakingAdd.ashx'), code, { company: '0', invoiceType: '0' });
  });
  codes.ticksAtOnce = false;
  app.addMessageEvent<Report>('refreshScanNum', ([quantity, added, title]) => {
    overlay().takeReport(added);
    tellAdded();
    taken.text = totalOf([taken.text, quantity]);
    taken.title = title;
  });
  return {
    hooks: {
      getResult: (code) => void (code && codes.send(code)),
      ScanfResultAddList(...line) {
        const { posted, handedOver } = overlay();
        if (posted && line[2]?.rows?.length) handedOver.push(posted);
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
