import { addressValue, applicationRoot } from '@/shell/addresses';

const FOLDER = 'SYSN/uview/finace/Pages/MobilePhone/Expenses/Reimbursement/';

/** The address of a page that adds lines to a claim for expenses. */
export const claimAddress = (page: 'ListAdd.ashx' | 'InvoiceSelect.ashx', claim: unknown): string =>
  `${applicationRoot()}${FOLDER}${page}?Bxid=${addressValue(claim)}`;

/** The address of the page that claims invoices out of the folder. */
export const claimInvoicesAddress = (ids: unknown): string =>
  `${applicationRoot()}${FOLDER}ListAdd.ashx?fromtype=41008&ids=${addressValue(ids)}`;
