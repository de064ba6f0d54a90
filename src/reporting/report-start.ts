/** The page over the camera while work is reported: the report below takes the codes, and says what to do next. */
import type { ScanScript } from '@/editor/editor-script';
import { codesForBelow } from '@/editor/scanned-codes';
import { runScript } from '@/frame/reply-steps';
import { closeOpenersCamera } from '@/shell/scanning';

interface Hint {
  TipMsg?: string;
}

export function reportStart(): ScanScript {
  const codes = codesForBelow();
  return {
    hooks: {
      getResult(code) {
        codes.pending = 1;
        codes.read(code);
        app.sendMessage('scanBody', code);
      },
    },
    commands: {
      AddScanfItem({ TipMsg = '' }: Hint) {
        const overlay = window.scanOverlay!;
        overlay.hasManualEntry = overlay.hasFoot = false;
        overlay.tip = TipMsg;
        app.addMessageEvent<string>('scanResult', (script) => {
          codes.pending = 0;
          // The camera goes with this page.
          if (script.includes('ui.close(')) closeOpenersCamera();
          runScript(script);
        });
      },
    },
  };
}
