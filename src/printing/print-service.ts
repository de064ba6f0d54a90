/** The services of the ERP server that print: one makes files of bills, one knows the printers. */
import { readService } from '@/own-pages/service';
import { changePath } from '@/shell/addresses';
import type { RequestOptions } from '@/shell/requests';

export interface Template {
  Id: string | number;
  Title: string;
}

export interface Seal {
  id: string | number;
  title: string;
}

export interface Printer {
  printerid: string | number;
  printername: string;
}

/** The file that a template makes of a bill, and its picture. Older servers send `url` for `pdfurl`. */
export interface PrintedFile {
  pdfurl?: string;
  url?: string;
  jpegurl?: string;
  filesize?: string | number;
}

export interface Reply<Data = unknown> {
  data?: Data | null;
  list?: Printer[] | null;
  message?: string | null;
}

/** The address of a service, or of a file that is named from the application's root: "~/files/a.pdf". */
export const serverAddress = (path: string) =>
  changePath(info.hosturl, (folder) => (folder + path.replace('~/', '/')).replace(/\/sysa(?=\/|$)/, ''));

type Query = Record<string, string>;

function ask<Data>(service: string, query: Query, values?: Query, options?: RequestOptions) {
  // Every character that the log could take for the end of a password is escaped here.
  const address = `${serverAddress(service)}?${new URLSearchParams(query)}`;
  return readService<Reply<Data>>(address, window.getParams(values), options);
}

/** What the page shows of a bill: it says itself that it waits, and no tap has to. */
export const askPreview = <Data>(query: Query) =>
  ask<Data>('/SYSN/view/comm/TemplatePreview.ashx', query, undefined, { unguarded: true, loadingAnim: 0 });

export const askPrinters = (query: Query, values?: Query) =>
  ask('/SYSN/view/remoteprint/RequestHandleForMobile.ashx', query, values);
