/** Sets the document editor up. Its functions are there before the private script, which may replace them. */
import { type Component, reactive } from 'vue';
import { isNotSupportEditState } from './card-columns';
import { dealListview, keepCards } from './detail-cards';
import type { EditorPage } from './editor-page';
import { dealPageData, syncBill } from './form-answers';
import { startPage, startscan } from './page-start';
import { askAgain, runBottomButton } from './saving';

export function installEditor(
  state: EditorPage,
  view: Component,
  components: Record<string, Component>,
): void {
  const page = reactive(state) as EditorPage;
  const functions = {
    dealListview: (_page, groups, answer) => dealListview(page, groups, answer),
    dealPageData: (answer) => keepCards(page, () => dealPageData(page, answer)),
    syncBill: (groups) => syncBill(page, groups),
    btmToolsBtnEvent: (button) => void runBottomButton(page, button),
    confirmDialog: (answer, origin) => askAgain(page, answer, origin),
    isNotSupportEditState,
    startscan,
    onPageLoad: () => startPage(state, view, components),
  } satisfies Partial<Window>;
  Object.assign(window, functions);
}
