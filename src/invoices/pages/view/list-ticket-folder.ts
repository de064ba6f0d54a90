/*
 * Opens the folder's list page. Its five members look up `window.newApp` when they are called, so
 * they act on the object that is there then.
 */
import { InvoiceFolder } from '@/invoices/invoice-folder';
import InvoiceFolderView from '@/invoices/InvoiceFolderView.vue';
import { openListPage } from '@/list/open';

const folder = () => window.newApp as InvoiceFolder;

openListPage(new InvoiceFolder(), InvoiceFolderView, {
  showSelectGongxu: () => folder().switchTicking(),
  selectAllData: () => folder().selectAllData(),
  shenhe: () => void folder().shenhe(),
  toBaoxiaoDan: () => folder().back(),
  toAddTicket: () => void (folder().isShowDiaog = true),
});
