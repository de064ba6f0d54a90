/** A quantity that was changed over the camera after the last code: the form takes it, since no post tells the server. */
import { watch } from 'vue';
import { rowKey } from '@/document/row-key';
import { form } from '@/editor/editor-script';
import { lineNumbered } from '@/editor/same-lines';
import { scanTask } from '@/editor/scan-posts';
import { QuantityControl } from '@/fields/quantity-control';
import type { Cell } from '@/shell/page-document';

interface ScannedQuantity {
  /** The number of the line. */
  id: Cell;
  quantity: Cell;
}

const message = 'kuoutbill_quantity';

/** Tells the form below, which is fetching its lines. */
export const tellQuantity = (scanned: ScannedQuantity) => app.sendMessage(message, scanned);

export const hearOfQuantities = () =>
  app.addMessageEvent<ScannedQuantity>(message, (scanned) => takeQuantity(scanned));

/** The line may still be on its way, or come only when the form is to be saved. */
function takeQuantity({ id, quantity }: ScannedQuantity): void {
  void scanTask(async () => {
    const position = positionOf(id);
    if (position >= 0) typeQuantity(position, quantity);
    else
      watch(
        () => positionOf(id),
        (found) => typeQuantity(found, quantity),
        { once: true },
      );
  });
}

function positionOf(id: Cell): number {
  const { scannedList } = form();
  const { list } = scannedList;
  const row = lineNumbered(list, 'mxid', id) ?? lineNumbered(list, 'id', id);
  return row ? scannedList.position(rowKey(row)) : -1;
}

/** As the user would on the card. */
function typeQuantity(index: number, quantity: Cell): void {
  const page = form();
  const { pNum } = page.scannedList.cards[index]!.infos;
  const control = new QuantityControl(pNum, { index }, () => page.sumvUpdate(pNum, index));
  control.focus();
  control.typed = String(quantity);
  control.format();
}
