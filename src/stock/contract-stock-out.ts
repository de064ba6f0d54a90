/**
 * Goods of a contract go out: the user ticks its lines. A line is edited on a page of its own, which runs this script,
 * too, and hands the line back without telling the server.
 */
import { nameOf } from '@/document/bill-values';
import { fieldsOf } from '@/document/form-fields';
import { showValue } from '@/document/line-formulas';
import { isEmpty } from '@/document/values';
import { updateEditedCell } from '@/editor/cell-updates';
import { type EditorScript, form } from '@/editor/editor-script';
import { tellText } from '@/editor/field-answers';
import { FormScan } from '@/editor/form-scan';
import { t } from '@/shell/language';
import type { Cell, PageDocument } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import { rowTexts } from './row-texts';

const SAVED = 'mcontractkuoutbillMingxiData';

/** A line by the names of its columns, and its place in the list. */
interface SavedLine extends Partial<Record<string, unknown>> {
  rowIndex?: number;
}

export function contractStockOut(): EditorScript {
  const scan = new FormScan({
    fromtype: 'mcontractkuout',
    message: 'mcontractkuoutmobilebillscan',
    codeAddress: 'ChanceMobileBillScan.ashx?fromtype=caigoubill',
  });
  app.addMessageEvent<SavedLine | null>(SAVED, (line) => line && takeLine(line));
  return {
    hooks: {
      loadScript() {
        scan.follow(form());
        const { caption, ui } = windowDocument()?.body.bill ?? {};
        form().isEditModel = !(caption || ui?.title)?.includes(t('编辑'));
      },
      getResult: (code) => void scan.takeCode(code),
      productfinish: handBack,
      changeCallbackEvent: tellText,
    },
    commands: { ...rowTexts(), 'ListView.SVR_UpdateCellsValue': updateEditedCell },
  };
}

function handBack(): void {
  const { rowIndex } = windowDocument() as PageDocument & SavedLine;
  const line: SavedLine = {};
  for (const field of fieldsOf(form().bill.groups)) {
    const { value, text, listview } = field;
    line[nameOf(field)] = listview ? Bill.GetLvwData(listview) : isEmpty(value) ? (text ?? '') : value;
  }
  app.sendMessage(SAVED, { ...line, rowIndex });
  ui.close();
}

/** Columns that the page of the line doesn't have stay as they are. */
function takeLine({ rowIndex = -1, ...line }: SavedLine): void {
  const { details } = form();
  const card = details.cards[rowIndex];
  if (!card) return;
  const { pNum, pInfos } = card.infos;
  const named = (column = '') => Object.prototype.hasOwnProperty.call(line, column);
  for (const { dbname = '' } of details.list?.headers ?? []) {
    if (named(dbname)) details.set(card, dbname, line[dbname] as Cell);
  }
  for (const cell of [...card.details, ...pInfos, pNum].filter(({ dbname }) => named(dbname))) {
    showValue(cell, line[cell.dbname!] as Cell);
  }
  form().sumvUpdate();
}
