/** Serial numbers scanned one after the other. The page below takes or refuses each, and says so. */
import { reactive } from 'vue';
import { form, type ScanScript } from '@/editor/editor-script';
import { type OverlayDocument, ScanOverlay } from '@/editor/scan-overlay';
import { savingBar } from '@/frame/bottom-bar';
import { windowDocument } from '@/shell/surface';
import TotalBar from './TotalBar.vue';

/** Whether a list searches for the code: nothing is collected for it. */
const isSearch = ({ url = '' }: OverlayDocument) =>
  ['mobilephone/storeManage/kuin/list', 'mobilephone/storeManage/kuout/list'].some((page) =>
    url.includes(page),
  );

export class SerialScan extends ScanOverlay {
  unreadNotice = '';

  arrange(document: OverlayDocument): void {
    this.hasFoot = this.hasManualEntry = !isSearch(document);
    super.arrange(document);
  }

  listen(document: OverlayDocument): void {
    super.listen(document);
    app.addMessageEvent('tipMsg', (notice) => ui.toast(notice));
    app.addMessageEvent('updateSerial', (code) => this.show(code));
  }

  begin(): void {
    if (this.hasFoot) this.show('');
  }
}

export function serialScan(): ScanScript {
  const taken = reactive({ text: '', count: 0 });
  return {
    hooks: {
      /** On the form of a stocktaking. */
      loadScript() {
        const page = form();
        page.fromtype = page.editCbName = 'pandbill';
        page.bottomTools = savingBar('扫描完毕');
      },
      getResult(code) {
        if (!code) return;
        if (isSearch(windowDocument() ?? {})) window.scanOverlay?.end();
        app.sendMessage('addSerial', code);
      },
    },
    commands: {
      AddScanfItem(code: string) {
        if (code) taken.count++;
        taken.text = code;
        window.scanOverlay?.draw(TotalBar, { taken });
      },
    },
  };
}
