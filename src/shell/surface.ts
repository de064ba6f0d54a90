/**
 * The named surface: the objects through which private scripts, server text and the host reach this client.
 *
 * Each module declares the members that it defines, by merging them into these interfaces, and installs them
 * when the page starts. Callers always look a member up when they call it, since a page or its private script
 * may have replaced it.
 */
import type { WebView } from '@/bridge/runtime';
import type { BillRecord, Field, ListView, PageDocument } from './page-document';

declare global {
  /** The shell's services for pages and scripts. */
  interface AppMembers {
    /** The table from the keys of tool buttons to bill commands. */
    actionReflect: Record<string, string | undefined>;
  }
  /** What pages show to the user or open for them. */
  interface UiMembers {
    /** Closes the page after half a second, in which a toast can be read. */
    close(): void;
  }
  /** The client and its surroundings. */
  interface InfoMembers {
    hosturl: string;
  }
  /** The document helpers, each declared where it is defined. */
  interface BillMembers {}

  /** What shell, components and private scripts read of a page's root; a page has those that it needs. */
  interface PageRoot {
    bill?: BillRecord;
    qvml?: PageDocument;
    /** The list of a list page. */
    listview?: ListView;
    /** The field that holds the current detail list. */
    lvwData?: Field | null;
    topbar?: { topbarTitle?: string };
    /** The window message that pages opened from this one send after a successful save. */
    editCbName?: string;
    getListData?(conditions?: unknown): void;
    getQueryCondition?(): unknown;
  }

  var app: AppMembers;
  var ui: UiMembers;
  var info: InfoMembers;
  var Bill: BillMembers;
  /** The root of the page, once the page has made it. */
  var newApp: PageRoot | undefined;

  /** The functions by which a page and its private script reach each other: those of every page, ... */
  interface PageHooks {}
  /** ... those of forms, ... */
  interface FormHooks extends PageHooks {}
  /** ... of lists, ... */
  interface ListHooks extends PageHooks {}
  /** ... and of the pages over the camera. A name may have other arguments on pages of another kind. */
  interface ScanHooks extends PageHooks {}

  /** Most modules serve forms, so a hook of `window` is that of a form; the other kinds look up their own. */
  interface Window extends FormHooks {
    /** First the page document, then, once the page has started, its web view. */
    __currwin?: PageDocument | PageWindow;
  }
}

/** What a page receives from the page that opened it. */
export interface WindowExtras {
  qvml?: PageDocument;
  /** The server page that the document came from. */
  url?: string;
  /** What the opener hands to a picker, above all the window message for its answer. */
  querystring?: { cbName?: string; dbname?: string; caption?: string } & Record<string, unknown>;
  qvmodel?: string;
  qvaction?: string;
  isback?: 1;
  lmsrlTop?: false;
  lMenuData?: null;
}

export type PageWindow = WebView & WindowExtras;

/** The page's own web view; nothing outside the host. */
export function currentWindow(): PageWindow | undefined {
  return window.host?.webview?.currentWebview();
}

/** The document that the page was opened with. */
export function windowDocument(): PageDocument | undefined {
  return currentWindow()?.qvml;
}
