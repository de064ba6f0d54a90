/** What a count has to hold before it is saved, and what the server may ask for then. */
import type { CardField } from '@/document/detail-rows';
import { isEmpty, isSet } from '@/document/values';
import { formCommand, repliesWith, type SaveRules } from '@/editor/saving';
import { approversOf, showApprovers } from '@/frame/approvers';
import { phrase, t } from '@/shell/language';
import { countedField, isNumber } from './count-quantities';
import type { StockCount } from './stock-count';
import { endTyping } from '@/fields/end-typing';

const isMissing = (field: CardField) =>
  isSet(field.notnull) &&
  (isEmpty(field.value) || (Bill.isSupportFormatNumber(field) && !isNumber(field.value)));

export const countRules: SaveRules = {
  command(page, button) {
    // What other pages have counted is still to be taken in.
    app.MessagePoll.TryRecSystemMessage();
    const count = page as StockCount;
    endTyping();
    count.refreshDetailList();
    const { notCountDetailList: open, countDetailList: done } = count;
    const line = [...done, ...open].find(({ details }) => details.some(isMissing));
    if (line) {
      ui.toast(phrase(line.details.find(isMissing)!.title ?? '', t('不可为空')));
      count.showLine(line);
    }
    if (line || !window.commitBillVeriffields()) return undefined;
    count.posted = count.details.cards.map((card) => ({
      rowKey: card.rowKey,
      counted: countedField(card)?.value,
    }));
    if (button.cmdkey !== 'bill.dosave') return formCommand(button, 'SysBillCallBack', button.dbname);
    if (!open.length) return formCommand(button, 'SysBillSave');
    ui.toast(t('存在未盘点产品，请全部盘点后结束'));
    return undefined;
  },

  steps: repliesWith(({ layers, command }) => {
    if (!layers.length) return undefined;
    showApprovers(approversOf(layers[0]!), command);
    return 'ends';
  }),
};
