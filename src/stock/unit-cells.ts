/**
 * The assist unit of a line decides what can be edited on its card. Another one changes other cells of the row: the
 * server says which.
 */
import { type CellEvent, cellsOfRow, tellOfCell } from '@/document/cell-callback';
import { shownList } from '@/document/detail-list';
import { eventName } from '@/document/field-callback';
import { showValue } from '@/document/line-formulas';
import type { Field } from '@/shell/page-document';
import { decideDisplays, type DisplayRules } from './list-columns';

/** Whether a product has other units, and whether one is chosen. */
const unitRules: DisplayRules = {
  names: ['AssistUnit_HasOtherUnit', 'AssistUnit_UnitIsNull'],
  fixed: ['AssistUnit'],
};

/** What the script of the answer would do to the input of the assist quantity on the desktop page. */
const canEditQuantity = (script = '') =>
  script.includes('#AssistNum_') &&
  script.includes(".removeAttr('readonly')") &&
  !script.includes("attr('readonly','readonly')");

/** Tells the server of another unit, which may read the row as standard JSON. */
export const tellOfUnit =
  (event: Partial<CellEvent> = {}): FormHooks['changeCallback'] =>
  (field, position) => {
    if (eventName(field)?.includes('ChangeAssistUnit'))
      tellOfCell(field, position, { ...cellsOfRow, ...event });
  };

export const unitHooks: Pick<FormHooks, 'dealFeildAttribute' | 'changeCallback' | 'updateMxCallData'> = {
  dealFeildAttribute: (groups) => decideDisplays(groups, unitRules),

  changeCallback: tellOfUnit(),

  updateMxCallData(values, script, position, list = shownList(window.newApp ?? {})) {
    const card = list.cards[position];
    if (!card) return;
    for (const { celldbname, newvalue } of values ?? []) {
      const name = celldbname?.toLowerCase() ?? '';
      const isNamed = ({ dbname }: Field) => dbname?.toLowerCase() === name;
      for (const { dbname = '' } of list.list!.headers.filter(isNamed)) list.set(card, dbname, newvalue);
      const { pInfos, pNum } = card.infos;
      if (name === 'assistunitname') {
        const counted = card.details.filter(({ dbname }) => dbname?.toLowerCase() === 'assistnum');
        for (const cell of counted) cell.unit = String(newvalue ?? '');
      }
      for (const cell of [...card.details, ...pInfos, pNum].filter(isNamed)) {
        showValue(cell, newvalue);
        if (cell.dbname === 'AssistNum' && card.details.includes(cell)) {
          cell.display = canEditQuantity(script) ? 'editable' : 'disedit';
        }
      }
    }
  },
};
