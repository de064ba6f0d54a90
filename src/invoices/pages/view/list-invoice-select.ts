/*
 * Opens a list page whose `selectAllData` acts on `window.newApp`, looked up at the call.
 */
import { InvoicePicker } from '@/invoices/invoice-picker';
import InvoiceList from '@/invoices/InvoiceList.vue';
import { openListPage } from '@/list/open';

openListPage(new InvoicePicker(), InvoiceList, {
  selectAllData: () => (window.newApp as unknown as InvoicePicker).selectAllData(),
});
