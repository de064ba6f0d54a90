/** Sets the document editor up. Its functions are there before the private script, which may replace them. */
import type { Component } from 'vue';
import { takeIntoForm } from '@/document/seen-choices';
import { isNotSupportEditState } from './card-columns';
import { dealListview, keepCards } from './detail-cards';
import { form } from './editor-script';
import { dealPageData, syncBill } from './form-answers';
import { type OpenedForm, startPage, startscan } from './page-start';
import { askAgain, runBottomButton } from './saving';

export function installEditor(
  choose: () => OpenedForm | Promise<OpenedForm>,
  components: Record<string, Component>,
): void {
  const functions = {
    dealListview: (_page, groups, answer) => dealListview(form(), groups, answer),
    dealPageData: (answer) => takeIntoForm(() => keepCards(form(), () => dealPageData(form(), answer))),
    syncBill: (groups) => syncBill(form(), groups),
    btmToolsBtnEvent: (button) => void runBottomButton(form(), button),
    confirmDialog: (answer, origin) => askAgain(form(), answer, origin),
    isNotSupportEditState,
    startscan,
    onPageLoad: () => startPage(choose, components),
  } satisfies Partial<Window>;
  Object.assign(window, functions);
}
