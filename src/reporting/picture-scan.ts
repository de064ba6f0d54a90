/**
 * The page over the camera of a scan that ends with its first code. The camera's code goes past this page, which can
 * only read one from a picture.
 */
import type { ScanScript } from '@/editor/editor-script';
import { ScanOverlay } from '@/editor/scan-overlay';
import { t } from '@/shell/language';

export class PictureScan extends ScanOverlay {
  override hasManualEntry = false;
  override hasFoot = false;
  override tipTop = '10%';
  override hint = '请扫描派工返工单码/工序码/周转码/序列号码/批号码';

  override arrange() {
    this.tip = t('请将框框对准【条码】进行扫描');
  }
}

export const pictureScan: ScanScript = {
  hooks: {
    getResult(code) {
      app.sendMessage('scanBody', code);
      ui.close();
    },
  },
};
