/** What the pages of notices share. */
import { cardCell, type ListCard } from '@/cards/card';
import { plainEnvelope } from '@/frame/plain-envelope';

export const belowHost = (path: string) => `${info.hosturl}/${path}`;

/** Nothing of the page goes along. */
export const noticeEnvelope = () =>
  plainEnvelope({ ClientHostUrl: info.hosturl, __RealDomJSON: '' }, 'report', 'init');

/** The question before a notice is deleted. */
export const DELETION = '确定要删除当前公告内容吗';

// The notices of a list

export const ordOf = (card: ListCard) => String(cardCell(card, 'ord') ?? '');

/** The server counts the readers. */
export const isUnread = (card: ListCard) => String(cardCell(card, 'RNum')) === '0';
