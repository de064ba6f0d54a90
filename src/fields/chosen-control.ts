/** What fields share whose value is chosen instead of typed. */
import { t } from '@/shell/language';
import type { Field } from '@/shell/page-document';
import { writeChoice } from './card-row';
import { FieldControl } from './field-control';
import { noteValues } from './former-values';
import { awaitMessage, isAwaited } from './present-fields';
import { offersScan, startScan } from './scan-action';

/** What a scan found. */
export interface ScannedItem {
  id: string | number;
  name?: string;
}

export const SCANNED = 'scanBillMessage';

/** Of these fields, forms have several, each with a scan of its own. */
const manifold = ['调出仓库', '调入仓库', '入库仓库', '出库仓库', '库位'];

export class ChosenControl<Record extends Field = Field> extends FieldControl<Record> {
  /** The window message that brings a scanned item. */
  scanEvent = SCANNED;

  get position(): number | undefined {
    return this.place.position ?? this.place.index;
  }

  get shownText(): Field['text'] {
    return this.datas.text;
  }

  get placeholder(): string {
    return this.readonly ? '' : t('请选择');
  }

  /** Takes a choice into the record and, on a card, into its row. */
  take(text: Field['text'], value: Field['value']): void {
    this.msg = '';
    Object.assign(this.datas, { text, value });
    writeChoice(this.datas, this.position);
    this.noteEntry();
  }

  titleHolds(words: string[]): boolean {
    return words.some((word) => this.datas.title?.includes(t(word)));
  }

  get offersScan(): boolean {
    return !this.readonly && offersScan(this.datas.remark);
  }

  /** Window messages that bring what was scanned for whichever field. */
  get sharedScans(): string[] {
    return [SCANNED];
  }

  /** The name of the message for the next scan. */
  nextScan(): string {
    return this.titleHolds(manifold) ? SCANNED + Date.now() : SCANNED;
  }

  /** The scanner of a terminal reads codes without a tap on the field's button. */
  follow(): void {
    if (!this.offersScan || this.nextScan() !== SCANNED) return;
    this.awaitScans(this.sharedScans.filter((name) => !isAwaited(name)));
  }

  /** The scan button. */
  scanlink(): void {
    this.scanEvent = this.nextScan();
    this.awaitScans([...this.sharedScans, this.scanEvent]);
    startScan(this, this.datas.remark);
  }

  private awaitScans(names: string[]): void {
    for (const name of names) awaitMessage(this, name, (field, item: ScannedItem) => field.takeScan(item));
  }

  takeScan({ name, id }: ScannedItem): void {
    noteValues(this.datas);
    this.take(name, id);
  }
}
