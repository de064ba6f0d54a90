/**
 * The assist unit of a line decides what can be edited on its card. Another one changes other cells of the row: the
 * server says which.
 */
import { type CellEvent, cellsOfRow, tellOfCell } from '@/document/cell-callback';
import { plainCell } from '@/document/cells';
import { shownList } from '@/document/detail-list';
import { beginAct, heldIn, isEnteredOn } from '@/document/entries';
import { eventName } from '@/document/field-callback';
import { fieldNamed } from '@/document/form-fields';
import { writeEntry } from '@/document/line-formulas';
import { writtenValue } from '@/document/numbers';
import { isEmpty, isSet } from '@/document/values';
import { showAnswered } from '@/editor/kept-fields';
import type { QuantityRecord } from '@/fields/quantity-control';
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

const isAssistNum = (name?: string | null) => name?.toLowerCase() === 'assistnum';

/** Tells the server of a changed cell. What is typed into the assist quantity from now on stands while it can be edited. */
export function tellOfLine(cell: Field, position: number, event: Partial<CellEvent> = {}): void {
  const act = beginAct();
  tellOfCell(cell, position, {
    ...cellsOfRow,
    ...event,
    take({ newdatas }, at, list, { scripttext }) {
      const { details, rowKey = '' } = list.cards[at]!;
      const { dbname = '', value } = details.find(({ dbname }) => isAssistNum(dbname)) ?? {};
      const stands = !isEmpty(value) && isEnteredOn(rowKey, dbname, act) && canEditQuantity(scripttext);
      const news = newdatas?.map((one) =>
        stands && isAssistNum(one.celldbname) ? { ...one, newvalue: value } : one,
      );
      window.updateMxCallData(news, scripttext, at, list);
    },
  });
}

/**
 * Of goods that come in, only the server can tell how many there are of the assist unit: it is asked when another one is
 * chosen, and when the quantity has been left with another number.
 */
export function unitQuestions(
  event?: Partial<CellEvent>,
): Pick<FormHooks, 'changeCallback' | 'handleFieldFormul'> {
  /** The line whose quantity is being typed, and what it held before. */
  let typed: { row?: string; held: string } | undefined;

  function changeCallback(unit: Field, position: number): void {
    if (eventName(unit)?.includes('ChangeAssistUnit')) tellOfLine(unit, position, event);
  }

  return {
    changeCallback,
    handleFieldFormul(field: QuantityRecord, position = -1) {
      const { card, line } = shownList(window.newApp ?? {}).lineAt(position) ?? {};
      const { dbname = '', isInFocus, isKnown } = field;
      if (!card || !line || dbname !== card.infos.pNum.dbname) return writeEntry(field, position);
      const held = () =>
        [dbname, 'AssistNum']
          .map((name) => heldIn({ value: plainCell(line.get(name)) as Field['value'] }))
          .join();
      const isTyped = typed?.row === card.rowKey;
      if (isInFocus && !isTyped) typed = { row: card.rowKey, held: held() };
      writeEntry(field, position);
      if (isInFocus) return;
      const isSame = isTyped ? typed!.held === held() : isKnown;
      typed = undefined;
      const unit = fieldNamed(card.details, 'AssistUnit');
      if (!isSame && isSet(unit?.value)) changeCallback(unit!, position);
    },
  };
}

export const unitHooks: Pick<FormHooks, 'dealFeildAttribute' | 'updateMxCallData'> = {
  dealFeildAttribute: (groups) => decideDisplays(groups, unitRules),

  updateMxCallData(values, script, position, list = shownList(window.newApp ?? {})) {
    const card = list.cards[position];
    if (!card) return;
    for (const { celldbname, newvalue } of values ?? []) {
      const name = celldbname?.toLowerCase() ?? '';
      const isNamed = ({ dbname }: Field) => dbname?.toLowerCase() === name;
      for (const { dbname = '' } of list.list!.headers.filter(isNamed)) list.set(card, dbname, newvalue);
      const { pInfos, pNum } = card.infos;
      if (name === 'assistunitname') {
        const counted = card.details.filter(({ dbname }) => isAssistNum(dbname));
        for (const cell of counted) cell.unit = String(newvalue ?? '');
      }
      for (const cell of [...card.details, ...pInfos, pNum].filter(isNamed)) {
        showAnswered(cell, isEmpty(newvalue) ? newvalue : writtenValue(cell, newvalue));
        if (cell.dbname === 'AssistNum' && card.details.includes(cell)) {
          cell.display = canEditQuantity(script) ? 'editable' : 'disedit';
        }
      }
    }
  },
};
