/** For tests: a page of plans with a document. Tests mock the module of `post`. */
import { flushPromises } from '@vue/test-utils';
import { vi } from 'vitest';
import type { Component } from 'vue';
import { installDocumentHelpers } from '@/document/document';
import { fieldComponents } from '@/fields/components';
import { mountPage } from '@/shell/page';
import { type FakePage, openFakePage } from '@/shell/fake-page';
import type { BillRecord, DocumentHeader, PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';

export const posted = vi.mocked(post);
export const host = 'http://erp/sysa';

/** Cards are drawn as they come near the screen. Here, all are. */
class AlwaysNear {
  observe(): void {}
  disconnect(): void {}
}

export interface FakePlan<Page> extends FakePage {
  page: Page;
  /** The messages that the page has sent. */
  sent(): unknown[];
  /** What the page shows, with one blank between texts. */
  text(): Promise<string>;
  /** What the dialog says that is open. It is closed then. */
  told(): Promise<string | undefined>;
}

async function text(): Promise<string> {
  await flushPromises();
  const texts: string[] = [];
  const walk = document.createTreeWalker(document.getElementById('app')!, NodeFilter.SHOW_TEXT);
  while (walk.nextNode()) texts.push(walk.currentNode.textContent!.trim());
  return texts.filter(Boolean).join(' ');
}

async function told(): Promise<string | undefined> {
  await flushPromises();
  const boxes = Array.from(document.querySelectorAll<HTMLElement>('#app .msg-mask'));
  const box = boxes.find(({ style }) => style.display !== 'none');
  const text = box?.querySelector('.msg-body')?.textContent?.trim();
  box?.querySelector<HTMLElement>('.message-button')?.click();
  await flushPromises();
  return text;
}

export function openPlan<Page extends { onPageLoad(): void }>(
  state: Page,
  view: Component,
  bill: BillRecord,
  header: DocumentHeader = {},
): FakePlan<Page> {
  vi.stubGlobal('IntersectionObserver', AlwaysNear);
  const url = `${host}/mobilephone/officemanage/plan/content.asp?ord=1`;
  const qvml = { header, body: { model: 'bill', action: 'init', bill }, url };
  const phone = openFakePage({ qvml, url }, { hosturl: host, session: 's1' });
  info.hosturl = host;
  installDocumentHelpers();
  const send = vi.spyOn(app, 'sendMessage');
  Object.assign(ui, { toast: vi.fn(), success: vi.fn(), CQVMLPageHandle: vi.fn() });
  const page = mountPage(state, view, fieldComponents);
  page.onPageLoad();
  return { ...phone, page, told, sent: () => send.mock.calls.map(([name]) => name), text };
}

/** Has the next request wait until the function gives its answer, or a failure. */
export function holdAnswer(): { come(body: object): void; fail(): void } {
  let settle!: (answer: PageDocument | Promise<never>) => void;
  posted.mockReturnValueOnce(new Promise((resolve) => void (settle = resolve)));
  return {
    come: (body) => settle({ header: {}, body }),
    fail: () => settle(Promise.reject(new Error('offline'))),
  };
}
