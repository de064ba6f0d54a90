import { onBeforeUnmount, watch } from 'vue';

/** What lies over the page now, the topmost last, with what its back key does. */
const layers = new Map<object, () => void>();

/** The host hands on the phone's back key as Escape, and closes the page unless something here took it. */
function goBack(event: KeyboardEvent): void {
  if (event.key !== 'Escape') return;
  event.preventDefault();
  [...layers.values()].pop()!();
}

/**
 * Keeps the page from scrolling while something lies over it; with several, until the last one has gone. The back key
 * closes the topmost, and not the page.
 */
export function useScrollLock(isOpen: () => boolean, close: () => void): void {
  const layer = {};
  const update = (isThere: boolean) => {
    if (isThere) layers.set(layer, close);
    else if (!layers.delete(layer)) return;
    window.changeBodyScroll?.(layers.size > 0);
    if (layers.size) document.addEventListener('keydown', goBack);
    else document.removeEventListener('keydown', goBack);
  };
  watch(isOpen, update, { immediate: true });
  onBeforeUnmount(() => update(false));
}
