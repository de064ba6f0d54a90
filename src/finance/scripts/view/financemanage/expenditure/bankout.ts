/** The form on which a claim is paid out: its second group is always there. */
import { editorScript, form } from '@/editor/editor-script';

editorScript({
  hooks: {
    DealInitPageData() {
      const [, payment] = form().bill.groups ?? [];
      if (payment) payment.visible = true;
    },
  },
});
