/** The page over the camera while work is reported: the report below takes the codes, and says what to do next. */
import type { ScanScript } from '@/editor/editor-script';
import { runScript } from '@/frame/reply-steps';
import { closeOpenersCamera } from '@/shell/scanning';

interface Hint {
  TipMsg?: string;
}

export const reportStart = (): ScanScript => ({
  hooks: { getResult: (code) => app.sendMessage('scanBody', code) },
  commands: {
    AddScanfItem({ TipMsg = '' }: Hint) {
      const overlay = window.scanOverlay!;
      overlay.hasManualEntry = overlay.hasFoot = false;
      overlay.tip = TipMsg;
      app.addMessageEvent<string>('scanResult', (script) => {
        // The camera goes with this page.
        if (script.includes('ui.close(')) closeOpenersCamera();
        runScript(script);
      });
    },
  },
});
