import { computed, shallowReactive } from 'vue';
import type { WebViewRecord, WebViewStyle } from '@/bridge/runtime';
import type { Page } from './page.ts';

/** A web view: a page in a frame, and what its opener said about it. */
export interface HostView {
  readonly uuid: string;
  /** Names need not be unique. */
  readonly name: string;
  address: string;
  extras: object;
  style: WebViewStyle;
  /** Its place in the stack: its z-index, but never below its opener. */
  level: number;
  readonly opener: HostView | null;
  /** The web view that this one is laid over and closes with. */
  parent: HostView | null;
  visible: boolean;
  /** A new web view stays out of sight while it loads. */
  state: 'loading' | 'shown' | 'failed';
  /** Counts the loads that the host began; each has a frame of its own. */
  loads: number;
  page: Page | null;
}

/** The open web views, in the order in which they were opened. */
export const views = shallowReactive<HostView[]>([]);

export const findView = (uuid: unknown) => views.find((view) => view.uuid === uuid);

/** The last of some web views that fits. */
export const last = (from: HostView[], fits: (view: HostView) => unknown): HostView | undefined =>
  from.filter(fits).pop();

export function openView(
  given: Pick<HostView, 'uuid' | 'name' | 'address'> & Partial<Pick<HostView, 'extras' | 'style' | 'opener'>>,
): HostView {
  const view: HostView = shallowReactive({
    extras: {},
    style: {},
    opener: null,
    level: Math.max(zindexOf(given.style), given.opener?.level ?? 0),
    parent: null,
    visible: true,
    state: 'loading',
    loads: 0,
    page: null,
    ...given,
  });
  views.push(view);
  return view;
}

/** Opens a page of the client over all others, by its path from the folder "view". */
export function openClientPage(path: string): void {
  const { href } = new URL(`${path}.html`, `${location.origin}/view/`);
  openView({
    uuid: `native${Date.now()}`,
    name: path,
    address: href,
    style: { zindex: topView.value?.level },
  });
}

export function styleView(view: HostView, style: WebViewStyle): void {
  view.style = { ...view.style, ...style };
  if ('zindex' in style) view.level = zindexOf(style);
}

const zindexOf = (style?: WebViewStyle) => Number(style?.zindex) || 0;

/** Loads the page again, or another one. */
export function loadView(view: HostView, address = view.address): void {
  Object.assign(view, { address, state: 'shown', page: null, loads: view.loads + 1 });
}

/** Shows the client's error page, and keeps the address to try it again. */
export function failView(view: HostView): void {
  Object.assign(view, { state: 'failed', page: null, loads: view.loads + 1 });
}

/** Takes a web view away, with those laid over it, and tells the other pages. */
export function closeView(view: HostView): void {
  const index = views.indexOf(view);
  if (index < 0) return;
  views.splice(index, 1);
  view.page = null;
  // The camera of a page goes with what lies over it.
  if (view.parent?.page) view.parent.page.camera = null;
  raise(view, 'close');
  for (const { page } of views) {
    page?.watched.delete(view.uuid);
    page?.call('evalPopWindow', JSON.stringify({ __uuid__: view.uuid }));
  }
  for (const child of views.filter(({ parent }) => parent === view)) closeView(child);
}

/** Sends an event of a web view to the pages that listen for it. */
export function raise(view: HostView, event: string): void {
  for (const { page } of views) {
    const watch = page?.watched.get(view.uuid);
    if (watch?.events.has(event)) page!.answer(watch.callbackId, { evt: event, args: {} }, undefined, true);
  }
}

/** What pages are told about a web view. */
export const recordOf = ({ uuid, name, extras }: HostView): WebViewRecord => ({ uuid, id: name, extras });

/** The web views from the lowest to the highest; those laid over another rise and sink with it. */
export const stacked = computed(() => within(null));

function within(parent: HostView | null): HostView[] {
  const children = views.filter((view) => view.parent === parent);
  children.sort((a, b) => a.level - b.level);
  return children.flatMap((view) => [view, ...within(view)]);
}

export const topView = computed(() => last(stacked.value, (view) => view.visible));
