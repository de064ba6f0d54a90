import { shallowReactive } from 'vue';
import type { HostView } from './web-views.ts';

export type PageWindow = Window & typeof globalThis;

export const OK = 1;
export const INVALID_ACTION = 7;
export const ERROR = 9;

/** The camera view that a page has started. */
export interface Camera {
  answerId: string;
  /** Left, top, width and height of the page element that it covers. */
  place: number[] | null;
  on: boolean;
}

/** A document in a web view, with all that the host holds for it. A reload begins a new one. */
export class Page {
  loaded = false;
  /** The page has asked for the loading animation. */
  busy = false;
  statusBar = '#ffffff';
  /** Takes back the colour that the page has set in the running task. */
  regainStatusBar?: () => void;
  camera: Camera | null = null;
  /** The rich-text editor that has the focus, with the format at its cursor. */
  editor: { id: unknown; format: Record<string, unknown> } | null = null;
  /** The page's broadcast receivers, each for one action, and the actions of its intent filters. */
  receivers: { action?: string; callbackId: string }[] = [];
  readonly filters = new Map<unknown, string>();
  /** By web view: the callback id that takes its events, and the events that the page wants. */
  readonly watched = new Map<string, { callbackId: string; events: Set<string> }>();

  constructor(
    readonly view: HostView,
    readonly window: PageWindow,
  ) {}

  watch(uuid: string, callbackId: string): void {
    this.watched.set(uuid, { callbackId, events: new Set() });
  }

  /** Hands an answer to a callback of the page. Nothing happens when the page has given no callback id. */
  answer(callbackId: unknown, message?: unknown, status = OK, keepCallback = false): void {
    if (!callbackId) return;
    const text = JSON.stringify({ status, message, keepCallback });
    this.run((window) => {
      window.host?.bridge.callbackFromNative(String(callbackId), window.JSON.parse(text));
    });
  }

  /** Calls a global function of the page, when it has one of that name. */
  call(name: string, ...args: unknown[]): void {
    const text = JSON.stringify(args);
    this.run((window) => {
      const member = (window as unknown as Record<string, unknown>)[name];
      if (typeof member === 'function') member.apply(window, window.JSON.parse(text));
    });
  }

  /** Answers a command of a test page, which keeps callbacks of its own. */
  answerCommand(id: string | undefined, outcome: 'success' | 'fail', value: unknown): void {
    if (id) this.run(({ callbacks }) => callbacks?.[id]?.[outcome](value));
  }

  evaluate(script: string): void {
    this.run((window) => window.eval(script));
  }

  /** Everything reaches the page as a task of its own, as long as the page is there. */
  private run(task: (window: PageWindow) => void): void {
    setTimeout(() => {
      if (this.view.page?.window === this.window) task(this.window);
    });
  }
}

export const createPage = (view: HostView, window: PageWindow) => shallowReactive(new Page(view, window));
