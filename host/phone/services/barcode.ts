import type { BarcodeMark } from '@/bridge/runtime';
import type { Page } from '../page.ts';
import { notice, tell } from '../screens.ts';
import { last, views } from '../web-views.ts';
import { t } from '../words.ts';
import type { Service } from './service.ts';

/** The camera view that reads codes. The page lays its own scan screen over it once it is shown. */
export const barcode: Service = (action, args, page) => {
  if (action === 'create') {
    const [answerId, place, , , , permission] = args as [string, number[] | null, ...unknown[]];
    page.camera = { answerId, place, on: false };
    explainPermission(permission);
  } else if (action === 'start' && page.camera) {
    page.camera = { ...page.camera, on: true };
    page.call('appendAndroidView');
  } else if (action === 'close') {
    page.camera = null;
  }
};

let explained = '';

/** A phone asks once whether the camera may be used; the page says what for. */
export function explainPermission(text: unknown): void {
  if (explained || typeof text !== 'string' || !text) return;
  const { title, msg } = JSON.parse(text) as { title: string; msg: string };
  explained = `${title}${t('：')}${msg}`;
  if (msg) tell(explained);
}

/** The camera is off: nobody has to know any more what it is for. */
export function endExplanation(): void {
  if (notice.value === explained) notice.value = '';
}

/** The page whose camera is on; the latest start counts. */
export const scanningPage = (): Page | undefined =>
  last(views, ({ page }) => page?.camera?.on)?.page ?? undefined;

const QR = 0;

export function readByCamera(page: Page, code: string): void {
  const mark: BarcodeMark = { format: QR, code };
  page.answer(page.camera?.answerId, mark, undefined, true);
}
