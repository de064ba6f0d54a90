import { installDocumentHelpers } from '@/document/document';
import { fieldComponents } from '@/fields/components';
import { frameComponents } from '@/frame/components';
import { InvoicePicker } from '@/invoices/invoice-picker';
import InvoiceList from '@/invoices/InvoiceList.vue';
import { listComponents } from '@/list/components';
import { installList } from '@/list/list';
import { installShell } from '@/shell/shell';

installShell();
installDocumentHelpers();
installList(new InvoicePicker(), InvoiceList, { ...fieldComponents, ...frameComponents, ...listComponents });
