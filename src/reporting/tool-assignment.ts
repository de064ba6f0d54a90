/** The tools of a single report: each row of the server's list is a card whose cells can be changed. */
import { markRaw } from 'vue';
import { fieldsOf } from '@/document/form-fields';
import type { FieldEvents } from '@/editor/field-events';
import { type FieldRule, isNamed } from '@/editor/form-place';
import { SmallForm } from '@/editor/small-form';
import { kindsOf, sheetKinds } from '@/fields/field-kinds';
import { countWhole, saveTools } from '@/packing/assigned-tools';
import type { Field, ListView, PageDocument } from '@/shell/page-document';
import { type LineCard, type LineCell, lineCards, writeCell } from './line-cards';

const events: FieldEvents<ToolAssignment> = { inputtextchange: 'sumvUpdate' };

export class ToolAssignment extends SmallForm {
  override reflect = {
    ...sheetKinds,
    ...kindsOf({
      'input-text': ['lvwindexcol'],
      'none-box': ['none'],
      'tree-box': ['linkagebox'],
      'detail-buttons': ['ScanfButtonBG'],
    }),
  };
  override formEvents = events;
  /** One field only keeps a distance, which this page has anyway. */
  override fieldRules: FieldRule[] = markRaw([{ applies: isNamed('spaceBottom') }]);
  lvw: ListView = { headers: [], rows: [] };
  billList: LineCard[] = [];

  override pageReady(document: PageDocument) {
    super.pageReady(document);
    for (const { listview } of fieldsOf(this.bill.groups)) if (listview) this.dealPageData(listview);
  }
  dealPageData(list: ListView) {
    this.billList = lineCards(list);
    this.lvw = list;
  }
  override sumvUpdate(cell?: Field, position?: number) {
    if (cell && position !== undefined) writeCell(this.lvw, cell as LineCell);
  }
  save(): Promise<void> {
    // Choices tell the page nothing.
    for (const cell of this.billList.flat()) writeCell(this.lvw, cell);
    return saveTools(this.bill, this.lvw, this.lvw.rows, countWhole);
  }
}
