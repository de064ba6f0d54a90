/*
 * Starts the editor script with the settings that `invoiceForm` builds.
 */
import { editorScript } from '@/editor/editor-script';
import { invoiceForm } from '@/invoices/invoice-form';

editorScript(invoiceForm());
