/** Invoices are ticked, one by one or by the group, and become lines of a claim for expenses. */
import type { ListCard } from '@/cards/card';
import { pickedInvoiceStatus } from '@/cards/status-tags';
import { claimAddress } from '@/document/claim-address';
import { fixedDecimals, withoutNoise } from '@/document/numbers';
import { isBusy, runCommand } from '@/frame/commands';
import { noDocumentCame, runScript } from '@/frame/reply-steps';
import { ListPage } from '@/list/list-page';
import { listenForSearch } from '@/list/page-messages';
import { quietPost } from '@/list/quiet-post';
import { listRequest, reportQuery } from '@/list/report-query';
import { parseJson } from '@/shell/json';
import { latest } from '@/shell/latest';
import { currentWindow } from '@/shell/surface';

export interface Invoice {
  id: string | number;
  seller?: string;
  amount?: number;
  invoicetype?: string;
  invoicedate?: string;
  checked?: boolean;
}

export interface InvoiceGroup {
  name?: string;
  amount?: number;
  invoices: Invoice[];
  checked?: boolean;
  isOpen?: boolean;
}

const ask = latest();

export class InvoicePicker extends ListPage {
  override queryProfile = {
    ...reportQuery,
    headers: JSON.stringify,
    more: ({ pageType }: ListPage): [string, unknown][] =>
      pageType === 'listview' ? [['__msgid', 'Search']] : [],
  };
  override testStatus = pickedInvoiceStatus;
  isAllSel = false;
  /** The first invoices come with the page. */
  private isStarted = false;

  /** What the page lists are groups, where other lists have cards. */
  get invoiceGroups(): InvoiceGroup[] {
    return this.list as unknown as InvoiceGroup[];
  }
  get chosen(): Invoice[] {
    return this.invoiceGroups.flatMap(({ invoices }) => invoices.filter(({ checked }) => checked));
  }

  /** What other pages change is no reason to take back what is ticked. */
  override listen() {
    listenForSearch(this);
  }

  override async getListData(conditions: Record<string, unknown> = {}) {
    // What is there stays until others have come.
    this.loadState = 'there';
    if (!this.isStarted) {
      this.isStarted = true;
      this.list = this.prepared(parseJson<InvoiceGroup[]>(this.report.sstabs?.[0]?.url));
      return undefined;
    }
    const { envelope } = listRequest(this, conditions, 1);
    return ask(quietPost<InvoiceGroup[] | undefined>(this.qvml.url ?? '', envelope), (groups) => {
      this.list = this.prepared(groups);
      this.sumSelectNum();
    });
  }

  /** Groups as they come, with nothing ticked. */
  private prepared(groups: InvoiceGroup[] | undefined): ListCard[] {
    const { moneybit } = this.qvml.header;
    const rounded = (given: unknown) => {
      const amount = Number(given) || 0;
      return moneybit ? Number(fixedDecimals(amount, moneybit)) : amount;
    };
    return (Array.isArray(groups) ? groups : []).map((group) => ({
      ...group,
      amount: rounded(group.amount),
      checked: false,
      isOpen: true,
      invoices: (group.invoices ?? []).map((invoice) => ({
        ...invoice,
        amount: rounded(invoice.amount),
        checked: false,
      })),
    })) as never;
  }

  sumSelectNum() {
    for (const group of this.invoiceGroups) group.checked = group.invoices.every(({ checked }) => checked);
    this.isAllSel = this.invoiceGroups.every(({ checked }) => checked);
    const sum = withoutNoise(this.chosen.reduce((sum, { amount = 0 }) => sum + amount, 0));
    const { moneybit } = this.qvml.header;
    // The total is shown as it stands here.
    Object.assign(this, { selectNum: moneybit ? fixedDecimals(sum, moneybit) : sum });
  }

  private tick(invoices: Invoice[], isWanted: boolean) {
    for (const invoice of invoices) invoice.checked = isWanted;
    this.sumSelectNum();
  }
  groupClick({ invoices, checked }: InvoiceGroup) {
    this.tick(invoices, !checked);
  }
  override liClick(invoice: ListCard | Invoice) {
    this.tick([invoice as Invoice], !invoice.checked);
  }
  /** Ticks everything as long as nothing is claimed, or else nothing. */
  selectAllData() {
    const invoices = this.invoiceGroups.flatMap(({ invoices }) => invoices);
    this.tick(invoices, Number(this.selectNum) === 0);
  }
  openGroup(group: InvoiceGroup) {
    group.isOpen = !group.isOpen;
  }

  /** The server makes lines of the invoices; its form for them takes the place of this page. */
  save(): Promise<void> | void {
    if (isBusy()) return undefined;
    const [, claim = ''] = /\?[^=]*=([^&=]*)/.exec(currentWindow()?.url ?? '') ?? [];
    const ids = this.chosen.map(({ id }) => id).join(',');
    const url = `${claimAddress('ListAdd.ashx', claim)}&ids=${ids}`;
    return runCommand({ url, envelope: window.getParams(null, 'Bill', 'init'), button: {} }, [
      noDocumentCame,
      ({ script }) => runScript(script),
      async ({ answer }) => {
        await ui.CQVMLPageHandle(answer, url);
        ui.close();
      },
    ]);
  }
}
