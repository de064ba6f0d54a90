/** Products scanned into a stocktaking. The form below adds them to the count, and reports what it has added. */
import { reactive } from 'vue';
import type { ScanScript } from '@/editor/editor-script';
import { type OverlayDocument, ScanOverlay } from '@/editor/scan-overlay';
import { postCode } from '@/editor/scan-posts';
import { scanPlaces, totalOf } from '@/editor/scan-quantity';
import { scannedCodes } from '@/editor/scanned-codes';
import { t } from '@/shell/language';
import TotalBar from './TotalBar.vue';

const tellAdded = () => ui.toast(`${t('加入盘点成功')}！`);

export class CountScan extends ScanOverlay {
  listen(document: OverlayDocument): void {
    super.listen(document);
    app.addMessageEvent<boolean>('pdplanIsAdd', (isKnown) => {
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
  const codes = scannedCodes((code) =>
    postCode(window.getvirurl('StocktakingAdd.ashx'), code, { company: '0', invoiceType: '0' }),
  );
  app.addMessageEvent<Report>('refreshScanNum', ([quantity, , title]) => {
    tellAdded();
    taken.text = totalOf([taken.text, quantity]);
    taken.title = title;
  });
  return {
    hooks: { getResult: (code) => void (code && codes.send(code)) },
    commands: {
      AddScanfItem(event: 'a' | 'add') {
        if (event === 'a') taken.text = scanPlaces('0') ?? 0;
        taken.title = '';
        window.scanOverlay?.draw(TotalBar, { taken });
      },
    },
  };
}
