/**
 * The camera view that reads codes: the host's service "barcode". A page has one at a time.
 *
 * | action | arguments |
 * | --- | --- |
 * | "create" | answer id, place, formats, styles, auto-decode flag, identifier |
 * | "start" | options |
 * | "close" | none |
 *
 * The place is the [left, top, width, height] of the page element to cover, or null when there is none.
 * The host sends every decoded code to the answer id and keeps the callback; the message is a `BarcodeMark`.
 */
import { host } from './globals';
import type { Barcode, BarcodeMark, BarcodeView } from './runtime';

export const createBarcode = (): Barcode => ({
  create(element, formats, styles = null, autoDecode = true, id = '') {
    const view: BarcodeView = {
      start: (options) => host().bridge.exec('barcode', 'start', [options]),
      close: () => host().bridge.exec('barcode', 'close'),
    };
    const answerId = host().bridge.callbackId(({ format, code, file }: BarcodeMark) =>
      view.onmarked?.(format, code, file),
    );
    const args = [answerId, placeOf(element), formats, styles, autoDecode, id];
    host().bridge.exec('barcode', 'create', args, { cbid: answerId });
    return view;
  },
});

function placeOf(id: string): number[] | null {
  const element = document.getElementById(id);
  if (!element) return null;
  const { getElementOffsetXInWebview: left, getElementOffsetYInWebview: top } = host().tools;
  return [left(element), top(element), element.offsetWidth, element.offsetHeight];
}
