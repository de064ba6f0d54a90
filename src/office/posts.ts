/** Posts of colleagues: what they speak of, what is said to them, and how they are opened. */
import { cardCell, type ListCard } from '@/cards/card';
import { textOf } from '@/cards/row-cards';
import { plainEnvelope } from '@/frame/plain-envelope';
import { refuseAnswer } from '@/own-pages/service';
import { openServerPage } from '@/shell/server-pages';
import { applicationRoot } from '@/shell/addresses';
import { postChange, postWithoutAsking } from '@/shell/consent';
import { stored } from '@/shell/native';
import type { BillRecord, PageDocument } from '@/shell/page-document';
import type { RequestOptions } from '@/shell/requests';
import { openWritten } from '@/shell/written-links';

/** A comment as the list shows it. */
interface PostComment {
  name?: string | null;
  /** Who is answered. */
  callname?: string | null;
  intro?: string | null;
}

/** The latest comments on a post, and how many there are. */
export interface Thread {
  ord: string | number;
  total?: string | number;
  comments?: PostComment[] | null;
}

/** What a post in the list has in a column. */
export const cellText = (card: ListCard, column: string): string => textOf(cardCell(card, column));

/** The bill in a document, which names the member that holds it. */
export const billIn = ({ body }: PageDocument): BillRecord | undefined =>
  (body as Record<string, BillRecord | undefined> | undefined)?.[body.model ?? 'bill'];

const COMMENTS = 'sysn/json/officeManage/interaction/ListOfComment.ashx';
const REPLIES = 'sysa/mobilephone/officemanage/interaction/add.asp?__msgId=replysave';

/** The threads of posts, in the order in which these are named. */
export async function fetchThreads(values: object, options?: RequestOptions): Promise<Thread[]> {
  const url = applicationRoot() + COMMENTS;
  const threads = await postWithoutAsking<Thread[]>(url, plainEnvelope({ ...values }), options);
  return Array.isArray(threads) ? threads : refuseAnswer(threads);
}

export const sendComment = (ord: unknown, intro: string) =>
  postChange(applicationRoot() + REPLIES, plainEnvelope({ ord, __msgid: 'reply', intro }));

export const opening = (model: 'bill' | 'report') => ({ model, action: 'init', session: stored('session') });

// The document that a post speaks of

export interface Linked {
  name: string;
  url: string;
}

/** The name of the document stands in an element, whose `url` leads to it. */
export function linkedDocument(markup = ''): Linked | undefined {
  if (!markup.includes('url=')) return undefined;
  const { body } = new DOMParser().parseFromString(markup, 'text/html');
  const element = body.querySelector('[url]');
  const url = element?.getAttribute('url');
  return url ? { name: element!.textContent.trim(), url } : undefined;
}

/** Its address lies below the application's root, however many steps lead up to that. */
export function openLinked({ url }: Linked): unknown {
  const address = applicationRoot() + url.replace(/^[./]+/, '');
  return openWritten(address, () => openServerPage(address, opening('report')));
}
