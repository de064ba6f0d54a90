/** Products scanned into a contract. The server keeps the lines: over the camera there are only their totals. */
import { reactive } from 'vue';
import { askForm, ScanList, type ScanSummary } from '@/editor/scan-list';
import { grownMessage, scanTask } from '@/editor/scan-posts';
import { scanPlaces } from '@/editor/scan-quantity';
import { customerInAddress } from './customer-scan';

export class ContractScan extends ScanList {
  readonly storesAtEnd = false;
  /** The total before the first code; not every server tells it. */
  private totalAtStart = NaN;
  /** A code of which nobody knows yet whether it counts. */
  private lost: string | undefined;

  get codeValues() {
    return customerInAddress();
  }

  get count(): undefined {
    return undefined;
  }

  add(summary: ScanSummary): void {
    if (!this.codes.last.text) this.totalAtStart = Number(summary.num1);
    super.add(summary);
  }

  /** There are no lines here with which the server could learn what they had before: a code that counts is done. */
  protected async takeBack(code = this.lost): Promise<boolean> {
    const grown = await askForm<number | 'unknown'>(grownMessage);
    this.isUnsure = grown === 'unknown';
    this.lost = this.isUnsure ? code : undefined;
    const total = this.totalAtStart + Number(grown);
    if (!(total > Number(this.summary.num1))) return false;
    // What they cost comes with the next code.
    (reactive(this as ScanList) as ScanList).summary = { num1: scanPlaces(total) ?? '', money1: '' };
    if (code) this.codes.forget(code);
    return true;
  }

  protected async findLost(): Promise<void> {
    if (this.isUnsure) await scanTask(() => this.takeBack());
  }
}
