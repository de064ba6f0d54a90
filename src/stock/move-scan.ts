/**
 * Products scanned into a move. The lines that are chosen so far come along with each code, and the answer brings them
 * with the new one. The form gets what was added at once, and what was made of the quantities in the end.
 */
import { reactive } from 'vue';
import { isEmpty, isSet } from '@/document/values';
import type { ScanScript } from '@/editor/editor-script';
import ScanBar from '@/editor/ScanBar.vue';
import { scanInto, ScanList, type ScannedRow } from '@/editor/scan-list';
import { scanPlaces, totalOf } from '@/editor/scan-quantity';
import { parseJson } from '@/shell/json';
import type { Cell } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import type { ChosenLine, LineKey } from './chosen-lines';

/** What differs between the scans. */
interface MoveScanKind {
  key: LineKey;
  /** What the scan page's own address says of the form, and each code says too. */
  query: string[];
  title?: string;
}

export const fromWarehouse: MoveScanKind = { key: 'Id', query: ['company', 'Ck1'], title: '请输入条码' };
export const forApplication: MoveScanKind = { key: 'Row_Id', query: ['company'] };

/** The scanned line as the list has it, with the quantity of all and the count of lines. */
interface MoveEntry extends ScannedRow {
  listcount?: string | number;
}

class MoveScan extends ScanList {
  /** The chosen lines as JSON text; nothing before the server has told them. */
  private chosen: string | undefined;
  /** The latest quantity of each line. */
  private readonly quantities = new Map<string, Cell>();
  private isChanged = false;

  constructor(private readonly kind: MoveScanKind) {
    super();
  }

  get codeValues(): Record<string, string> {
    const query = new URLSearchParams(windowDocument()?.url?.split('?')[1]);
    const values: Record<string, string> = { listData: this.chosen ?? '[]' };
    for (const name of this.kind.query) values[name] = query.get(name) ?? '0';
    return values;
  }

  choose(lines: string | null): void {
    this.chosen = lines || '[]';
    for (const line of this.lines) this.quantities.set(String(line[this.kind.key]), line.Num1);
    if (!this.line) this.summary = { listcount: this.lines.length };
    app.sendMessage('window.UpdateScanListData', this.chosen);
  }

  private get lines(): ChosenLine[] {
    return parseJson<ChosenLine[] | null>(this.chosen) ?? [];
  }

  take(item: ScannedRow | undefined, entry: MoveEntry): void {
    const num1 = isSet(entry.num1) ? (scanPlaces(entry.num1) ?? undefined) : entry.num1;
    this.isChanged = false;
    this.summary = { num1, listcount: entry.listcount };
    this.line = this.quantity = undefined;
    if (!item) return;
    const { id, title, unitname } = item;
    if (!isEmpty(id)) this.quantities.set(String(id), isSet(num1) ? num1 : item.num1);
    this.quantity = new this.Quantity(item.num1, (quantity) => this.change(id, quantity));
    this.line = { ...entry, title, unitname };
    this.merge({ ...entry, num1 });
  }

  private change(id: Cell, quantity: Cell): void {
    this.setQuantity(quantity);
    this.isChanged = true;
    this.quantities.set(String(id), quantity);
    const { key } = this.kind;
    const lines = this.lines.map((line) =>
      String(line[key]) === String(id) ? { ...line, Num1: quantity as string } : line,
    );
    if (this.chosen) this.chosen = JSON.stringify(lines);
  }

  get total(): string | number {
    const { num1 } = this.summary;
    return this.isChanged || num1 === undefined ? totalOf(this.quantities.values()) : num1;
  }

  /** The chosen lines are kept here: a code without an answer hasn't changed them. */
  protected async takeBack(): Promise<void> {}

  /** The form learns the quantities, where there are any. */
  protected async store(): Promise<boolean> {
    if (this.chosen) app.sendMessage('sacnSavekumovebill', this.chosen);
    return true;
  }

  /** The server's answers say what the form gets. */
  refreshForm(): void {}
}

export function moveScan(kind: MoveScanKind): ScanScript {
  const scan = reactive(new MoveScan(kind)) as MoveScan;
  return {
    hooks: {
      ...scanInto(scan).hooks,
      /** The bar is there before anything is scanned. */
      loadScript() {
        if (kind.title) window.scanOverlay!.dialogTitle = kind.title;
        window.scanOverlay!.draw(ScanBar, { list: scan });
      },
    },
    commands: {
      /** The scan may begin with the totals alone. */
      AddScanfItem(item: ScannedRow | 'null' | null, entry?: MoveEntry) {
        const given = item && typeof item === 'object' ? item : undefined;
        if (entry) scan.take(given, entry);
        else if (given) scan.take(undefined, given);
      },
      UpdateScanListData: (lines: string | null) => scan.choose(lines),
      UpdateScanAddData: (data: unknown) => app.sendMessage(windowDocument()?.cbName ?? '', data),
    },
  };
}
