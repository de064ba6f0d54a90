/** Products scanned into a contract. The server keeps the lines: over the camera there are only their totals. */
import { ScanList, type ScanSummary } from '@/editor/scan-list';
import { windowDocument } from '@/shell/surface';

export class ContractScan extends ScanList {
  readonly storesAtEnd = false;

  /** The customer and the type of invoice stand in the address of the page. */
  get codeValues() {
    const [, query = ''] = (windowDocument()?.url ?? '').split('?');
    const given = new URLSearchParams(query);
    return { company: given.get('company') || '0', invoiceType: given.get('invoiceType') || '0' };
  }

  get count(): undefined {
    return undefined;
  }

  add(summary: ScanSummary): void {
    super.add(summary);
  }
}
