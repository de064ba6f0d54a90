/** The list of ordered goods that are still to come. */
import { listScript } from '@/cards/list-script';
import { openBelowRoot } from '@/list/page-command';
import { addLine, pickerRules, showCount } from '@/purchase/receipt-picker';

listScript({
  cards: pickerRules,
  hooks: { dealButtons: showCount, buttonRequest: addLine },
});
app.OpenUrl = (url) => void openBelowRoot(url);
