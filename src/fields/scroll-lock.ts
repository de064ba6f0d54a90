import { onBeforeUnmount, watch } from 'vue';

/** What lies over the page now. */
const layers = new Set<object>();

/** Keeps the page from scrolling while something lies over it; with several, until the last one has gone. */
export function useScrollLock(isOpen: () => boolean): void {
  const layer = {};
  const update = (isThere: boolean) => {
    if (isThere) layers.add(layer);
    else if (!layers.delete(layer)) return;
    window.changeBodyScroll?.(layers.size > 0);
  };
  watch(isOpen, update, { immediate: true });
  onBeforeUnmount(() => update(false));
}
