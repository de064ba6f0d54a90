import { onBeforeUnmount, watch } from 'vue';
import { takeBackKey } from '@/shell/back-key';

/** What lies over the page now. */
const layers = new Set<object>();

/**
 * Keeps the page from scrolling while something lies over it; with several, until the last one has gone. The phone's back
 * key leaves the topmost, and not the page.
 */
export function useScrollLock(isOpen: () => boolean, leave: () => void): void {
  const layer = { isOpen: () => layers.has(layer), leave };
  const update = (isThere: boolean) => {
    if (isThere) {
      layers.add(layer);
      takeBackKey(layer);
    } else if (!layers.delete(layer)) return;
    window.changeBodyScroll?.(layers.size > 0);
  };
  watch(isOpen, update, { immediate: true });
  onBeforeUnmount(() => update(false));
}
