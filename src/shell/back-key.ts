/**
 * The phone's back key. The host offers it to the page in front as Escape, and closes the page unless something that lies
 * over it takes the key, or the page itself.
 */

interface Layer {
  isOpen(): boolean;
  /** What the key does. */
  leave(): void;
}

/** The topmost last. */
let layers: Layer[] = [];
/** What the page does with a key that nothing over it takes. */
let page: Layer | undefined;

export function takeBackKey(layer: Layer): void {
  layers = [...layers.filter(({ isOpen }) => isOpen()), layer];
  document.addEventListener('keydown', goBack);
}

export function takePageBackKey(layer: Layer): void {
  page = layer;
  document.addEventListener('keydown', goBack);
}

function goBack(event: KeyboardEvent): void {
  const top = [page, ...layers].filter((layer) => layer?.isOpen()).pop();
  if (event.key !== 'Escape' || !top) return;
  event.preventDefault();
  top.leave();
}
