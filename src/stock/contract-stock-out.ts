/**
 * Goods of a contract go out: the user ticks its lines. A line is edited on a page of its own, which runs this script,
 * too, and hands the line back without telling the server.
 */
import { updateEditedCell } from '@/editor/cell-updates';
import { type EditorScript, form } from '@/editor/editor-script';
import { tellText } from '@/editor/field-answers';
import { FormScan } from '@/editor/form-scan';
import { t } from '@/shell/language';
import { windowDocument } from '@/shell/surface';
import { isLinePage, lineHooks, takeSavedLines } from '@/editor/line-page';
import { rowTexts } from '@/editor/row-texts';
import { StockPage } from './stock-page';

const SAVED = 'mcontractkuoutbillMingxiData';

export function contractStockOut(): EditorScript {
  const scan = new FormScan({
    fromtype: 'mcontractkuout',
    message: 'mcontractkuoutmobilebillscan',
    codePage: 'ChanceMobileBillScan.ashx?fromtype=caigoubill',
  });
  if (!isLinePage()) takeSavedLines(SAVED);
  return {
    form: { page: StockPage },
    hooks: {
      loadScript() {
        scan.follow(form());
        const { caption, ui } = windowDocument()?.body.bill ?? {};
        form().isEditModel = !(caption || ui?.title)?.includes(t('编辑'));
      },
      getResult: (code) => void scan.takeCode(code),
      changeCallbackEvent: tellText,
      ...lineHooks(SAVED),
    },
    commands: { ...rowTexts(), 'ListView.SVR_UpdateCellsValue': updateEditedCell },
  };
}
