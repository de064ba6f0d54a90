/** An approver changes the amount of a line in a dialog. */
import { shownList } from '@/document/detail-list';
import type { CardField } from '@/document/detail-rows';
import { MOST } from '@/fields/number-input';
import { windowDocument } from '@/shell/surface';
import type { EditorPage } from '@/editor/editor-page';

export class ApprovedAmount {
  isOpen = false;
  text = '';
  /** What was accepted last, put back when an entry is refused. */
  lastValue = '';

  private field: CardField = {};
  private position = -1;

  open(field: CardField, position: number): void {
    const text = String(field.value ?? '');
    Object.assign(this, { field, position, text, lastValue: text, isOpen: true });
  }

  /** Claims may also give money back. */
  private get isValid(): boolean {
    const isClaim = windowDocument()?.url?.includes('Expenses/Reimbursement/Detail.ashx');
    return (isClaim ? /^-?\d+(?:\.\d*)?$/ : /^\d+(?:\.\d*)?$/).test(this.text);
  }

  private get entry(): string {
    return this.isValid ? this.text : '0';
  }

  /** At each key. */
  check(): void {
    const { entry, field } = this;
    const amount = Number(entry);
    const isTooMuch = (Number(field.max) && amount > Number(field.max)) || amount > MOST;
    if (Bill.isOutOfDot({ ...field, value: entry }) || isTooMuch) this.text = this.lastValue;
    else this.lastValue = entry;
  }

  leave(): void {
    this.text = this.entry;
  }

  /** Writes the amount into the row, and onto its card. */
  confirm(page: EditorPage): void {
    this.isOpen = false;
    const list = shownList(page);
    const card = list.cards[this.position];
    if (!card) return;
    const { dbname = '' } = this.field;
    list.line(card)?.set(dbname, this.entry);
    for (const line of card.infos.pInfos) {
      if (line.dbname === dbname) line.value = Bill.FormatDecimalStr(line, this.entry);
    }
  }
}
