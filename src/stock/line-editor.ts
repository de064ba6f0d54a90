/** The page on which a line of a stock-in is edited. */
import { type EditorScript, form } from '@/editor/editor-script';
import { placeScans } from './place-scan';
import { fieldsOf, heldBy, lastNamed } from '@/document/form-fields';
import { type LineKind, LineCalculation } from '@/editor/line-calculation';
import { rounding } from '@/editor/rounding';
import { lineOfApplication } from './line-rules';

/** A line that lacks a warehouse of its own is for that of the form. */
function warehouse() {
  return heldBy(lastNamed(fieldsOf(form().bill.groups), 'ck'));
}

export function lineEditor(kind: LineKind): EditorScript {
  const calculation = new LineCalculation(kind);
  const { commands, formulas } = calculation.calls;
  const { getIntoKwScanfPage } = placeScans({ bill: 'kuin', warehouse });
  return {
    hooks: {
      ...rounding,
      loadScript: () => calculation.fillZeros(),
      handleFieldFormul: (field) => calculation.change(field),
      // The page for serial numbers runs this script, too.
      getResult: (code) => void (code && app.sendMessage('addSerial', code)),
      ...(kind === lineOfApplication && { getIntoKwScanfPage }),
    },
    formulas,
    commands: {
      ...commands,
      ...(kind.quantity && { CAddXlhItem: () => ui.close(), onSaveXlhData: () => ui.close() }),
    },
  };
}
