import { openForm } from '@/editor/open-form';
import { OrderReport } from '@/reporting/order-report';
import RowsFormView from '@/reporting/RowsFormView.vue';

openForm(new OrderReport(), RowsFormView, {
  startscan: () => void (window.newApp as unknown as OrderReport).startscan(),
  confirmDialog: (answer, button) => (window.newApp as unknown as OrderReport).confirmDialog(answer, button),
});
