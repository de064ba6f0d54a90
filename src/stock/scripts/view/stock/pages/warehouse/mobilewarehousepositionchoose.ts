/** The page over the camera on which a storage location is scanned: the page below takes the code by itself. */
import { privateScript } from '@/shell/private-script';
import { closeOpenersCamera } from '@/shell/scanning';
import { currentWindow } from '@/shell/surface';

privateScript({
  hooks: {
    getResult(code) {
      if (!code) return;
      closeOpenersCamera();
      currentWindow()?.close();
    },
  },
});
