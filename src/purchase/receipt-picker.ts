/** The list of ordered goods from which those that have come are picked, one by one, for a receipt. */
import type { CardItem } from '@/cards/card';
import type { CardRule, Step } from '@/cards/card-rules';
import { calledLink, line, markupLink, picture, title } from '@/cards/card-steps';
import { requestRowButton } from '@/cards/row-buttons';
import { runScript } from '@/frame/reply-steps';
import type { ListPage } from '@/list/list-page';
import { countAddition } from '@/list/page-messages';
import { t } from '@/shell/language';
import type { PageDocument } from '@/shell/page-document';

const page = () => window.newApp as ListPage | undefined;

// Cards

/** The column that tells the lines of orders apart. */
const KEY = 'orderDetailId';

const addButton: Step = ({ card }) => {
  const { cols, row } = card.sourceData;
  const itemIdIndex = cols.findIndex(({ dbname }) => dbname === KEY);
  const post = { url: 'callback', callback: 'CheckProMobileCallBack', commitText: 'Add' };
  return (
    card.buttons.push({ type: 'panel', text: 'nbsp', ...post, itemIdIndex, itemId: row[itemIdIndex] }) > 0
  );
};

export const pickerRules: CardRule[] = [
  [{ column: 'productPhoto' }, picture],
  [{ column: 'ptitle' }, title],
  [{ column: 'RowNumber' }, addButton],
  [{}, markupLink, calledLink, line],
];

// The bar with the count

export function showCount(answer?: PageDocument): void {
  const list = page();
  if (!list) return;
  const { nullnumhtml } = answer?.body?.report?.listview?.ui ?? {};
  const nums = Bill.FormatRound((nullnumhtml as string) || '0', Bill.dot.number ?? 0);
  const btn = { id: '', dbname: '', style: '', caption: t('选好了'), type: 'confirm' };
  list.isAddProductNotClass = true;
  list.bottomBtns = { proInfo: { nums, price: '' }, btn };
}

// Adding

/** The receipt below takes each line at once. */
export async function addLine(button: CardItem): Promise<void> {
  const list = page();
  if (!list) return;
  const follow = (script: string) => {
    if (script.includes('ui.toast(')) {
      if (script.toLowerCase().includes(t('成功').toLowerCase())) {
        app.sendMessage('sd-select-product');
        countAddition(list);
      }
      runScript(script);
    } else if (script.startsWith('app.OpenUrl(')) runScript(script);
  };
  await requestRowButton(list, button, { list: list.listview, follow });
}
