/** How a count is saved, and what the server may ask for then. */
import { formCommand, repliesWith, type SaveRules } from '@/editor/saving';
import { approversOf, showApprovers } from '@/frame/approvers';
import { t } from '@/shell/language';
import { countedField } from './count-quantities';
import type { StockCount } from './stock-count';
import { endTyping } from '@/fields/end-typing';
import { maySave } from '@/shell/save-check';

export const countRules: SaveRules = {
  command(page, button) {
    // What other pages have counted is still to be taken in.
    app.MessagePoll.TryRecSystemMessage();
    const count = page as StockCount;
    endTyping();
    count.refreshDetailList();
    if (!maySave()) return undefined;
    count.posted = count.details.cards.map((card) => ({
      rowKey: card.rowKey,
      counted: countedField(card)?.value,
    }));
    if (button.cmdkey !== 'bill.dosave') return formCommand(button, 'SysBillCallBack', button.dbname);
    if (!count.notCountDetailList.length) return formCommand(button, 'SysBillSave');
    ui.toast(t('存在未盘点产品，请全部盘点后结束'));
    return undefined;
  },

  steps: repliesWith(({ layers, command }) => {
    if (!layers.length) return undefined;
    showApprovers(approversOf(layers[0]!), command);
    return 'ends';
  }),
};
