/** The list of ordered goods that are still to come. */
import { listScript } from '@/cards/list-script';
import { addLine, openPage, pickerRules, showCount } from '@/purchase/receipt-picker';

listScript({
  cards: pickerRules,
  hooks: { dealButtons: showCount, buttonRequest: addLine },
});
app.OpenUrl = (url) => void openPage(url);
