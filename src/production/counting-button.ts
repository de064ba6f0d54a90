/** The button that saves a form of materials says how many there are. */
import { form } from '@/editor/editor-script';
import { type BottomButton, savingBar } from '@/frame/bottom-bar';
import { t } from '@/shell/language';
import { windowDocument } from '@/shell/surface';

/** For the private script of the form, given what its button says on a new one. */
export function countingButton(word: string) {
  const text = () => {
    const isChanged = windowDocument()?.body.bill?.uistate === 'modify';
    // A product stands above its materials, and is none of them.
    const { length } = form()
      .details.rawCards()
      .filter(({ isParentNode }) => !isParentNode);
    return `${t(isChanged ? '保存修改' : word)}(${length})`;
  };
  return {
    show() {
      // The page sums quantities up where it finds one.
      if (windowDocument()?.body.bill?.name) form().bottomTools = savingBar(text(), { nums: '1.00' });
    },
    update() {
      const [button] = form().bottomTools.btns as BottomButton[];
      if (button) button.text = text();
    },
  };
}
