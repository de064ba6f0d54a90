/** The buttons of a project's phases: each is posted with its row. */
import { toRaw } from 'vue';
import type { CardItem } from '@/cards/card';
import { pageBelowRoot } from '@/cards/phase-cells';
import { followScript, requestRowButton } from '@/cards/row-buttons';
import { openAddress } from '@/frame/server-links';
import type { Field } from '@/shell/page-document';
import type { Consent } from '@/shell/questions';
import type { DetailPage } from './detail-page';
import { detailHooks } from './hooks';
import { type PhaseCard, phaseCards } from './phases';

/** The phases in a field. Their buttons are posted with the rows of its list. */
export function readPhases(page: DetailPage, field?: Field): PhaseCard[] {
  // Keeping the list draws nothing anew.
  toRaw(page).phaseList = toRaw(field?.listview);
  return phaseCards(field);
}

export const requestPhaseButton = (page: DetailPage, button: CardItem, consent?: Consent): Promise<void> =>
  requestRowButton(page, button, { list: page.phaseList ?? page.listview, consent, follow });

const follow = followScript((path) => openAddress(pageBelowRoot(path)));

/** Hands the user's answer to the server's question over; tells whether there was a question. */
export function answerPhaseQuestion(value: Consent['value']): boolean {
  const { buttonConfirmData, sysbreakscriptitem_: id } = window;
  const { buttonRequest } = detailHooks();
  if (!buttonRequest || !buttonConfirmData || !id) return false;
  void buttonRequest(buttonConfirmData, { id, value });
  return true;
}
