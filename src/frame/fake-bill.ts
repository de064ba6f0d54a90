/** For tests: a bill page whose effects on the user and on other pages are noted in their order. */
import { reactive } from 'vue';
import { vi } from 'vitest';
import { installDocumentHelpers } from '@/document/document';
import { openFakePage } from '@/shell/fake-page';
import { lastRequest } from '@/shell/fake-post';
import type { BillRecord, Field, PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { windowDocument } from '@/shell/surface';

/** Tests mock the module of `post`. */
export const posted = vi.mocked(post);

export interface FakeBill {
  /** What has happened since the last look. */
  effects(): string[];
}

export function openFakeBill(bill: BillRecord = {}, root: PageRoot = {}): FakeBill {
  const qvml = {
    header: { version: 'net' },
    body: { model: 'bill', action: 'init', bill: { ui: { title: bill.caption }, groups: [], ...bill } },
    url: 'http://erp/sysn/view/order.ashx',
  };
  openFakePage({ qvml, url: qvml.url }, { hosturl: 'http://erp/sysa' });
  installDocumentHelpers();
  window.newApp = reactive({ bill: windowDocument()!.body.bill, ...root }) as PageRoot;

  const seen: string[] = [];
  const note =
    (what: string) =>
    (...args: unknown[]) =>
      void seen.push([what, ...args.filter((arg) => typeof arg === 'string')].join(' '));
  app.sendMessage = note('message');
  app.RefreshPage = note('refresh');
  app.PopMessage = note('pop-up');
  ui.toast = note('toast');
  ui.success = note('success');
  ui.close = note('close');
  ui.CQVMLPageHandle = async () => Boolean(seen.push('page'));
  return { effects: () => seen.splice(0) };
}

/** The last command, without what goes with every one of a bill. */
export function lastCommand() {
  const { url, cmdkey, cmdtxt, values } = lastRequest();
  for (const name of ['ClientHostUrl', '__billuiinfo', '__uilayout']) delete values[name];
  return { url, cmdkey, cmdtxt, values };
}

export const answerWith = (body: PageDocument['body'], more: Partial<PageDocument> = {}): PageDocument => ({
  header: { status: 0 },
  body,
  ...more,
});

export const scriptAnswer = (scripttext: string) => answerWith({ callback: { scripttext } });

export const question = (text: string, sign = 'a1b2') =>
  `<ajaxscript>var breakcallbacksign='${sign}';var result=(window.confirm(${JSON.stringify(text)})?1:0);` +
  `ajax.sendback(breakcallbacksign,result);</ajaxscript>`;

export const field = (dbname: string, value: Field['value'], more: Field = {}): Field => ({
  dbname,
  value,
  ...more,
});
