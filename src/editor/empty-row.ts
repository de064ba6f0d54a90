/** Has the server add an empty row to the detail list. */
import type { BillValues } from '@/document/bill-values';
import { askServer, callbackOf, fieldEvent } from '@/document/questions';
import { currentWindow } from '@/shell/surface';
import { form } from './editor-script';
import { bringRows } from './row-adding';

/** The event is what the server calls it. A double tap adds a single row. */
export function addEmptyRow(event: string): void {
  if (!window.isFinishEvent()) return;
  const question = {
    ...fieldEvent(event),
    url: window.getvirurl(currentWindow()?.url),
    complete: (posted: BillValues) => void posted.set('callctrl', 'appendrow'),
    options: { unguarded: true },
  };
  const ask = () =>
    askServer(question, (answer) => {
      const callback = callbackOf(answer);
      if (!callback) return;
      window.dealListview?.(form(), callback.newbill?.groups ?? [], callback);
      // The row comes as a message. Whatever is posted next holds it.
      app.MessagePoll.TryRecSystemMessage();
    });
  void bringRows(ask);
}
