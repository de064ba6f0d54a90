/** The scan engine of hand-held terminals, which broadcasts every code that it reads to all pages. */
import type { WebView } from '@/bridge/runtime';
import { receiverProxy, scanAction, scanExtra } from '@/bridge/scanner-names';
import { isTerminal, tryHost } from './native';
import { pagesAbove } from './open-page';
import { CAMERA_LAYER } from './scanning';
import { currentWindow } from './surface';

let take: ((code: string) => void) | undefined;

/**
 * Hands the codes that the terminal reads to the page, as long as it is the one in front, or only has its camera over
 * it. What lies over the camera gets none. A later call replaces the earlier one. Phones have no scan engine: nothing
 * happens there.
 */
export function receiveScans(onCode: (code: string) => void): void {
  if (!isTerminal() || isCameraLayer(currentWindow())) return;
  const isFirst = !take;
  take = onCode;
  // Without a receiver only the scanner is missing. There is no second try, which could leave two.
  if (isFirst) tryHost(register);
}

function register(): void {
  const { android } = window.host!;
  const activity = android.runtimeMainActivity();
  const receiver = android.implements(receiverProxy, {
    onReceive(_context, intent) {
      // Other programs may send the same broadcast without a code.
      const code = intent.getStringExtra(scanExtra);
      if (!code || !isInFront()) return;
      take?.(code);
      // Some pages send the code to themselves as a message. It shows at once, without waiting for the timer.
      app.MessagePoll.TryRecSystemMessage();
    },
  });
  const IntentFilter = android.importClass('android.content.IntentFilter')!;
  const filter = new IntentFilter();
  filter.addAction(scanAction);
  activity.registerReceiver(receiver, filter);
}

const isInFront = () => pagesAbove().every(isCameraLayer);

/** Whether what a scan has found is for this page: the one in front, where what lies over the camera doesn't count. */
export const takesFindings = () => !isCameraLayer(currentWindow()) && isInFront();

const isCameraLayer = (view: WebView | undefined) => view?.id === CAMERA_LAYER;
