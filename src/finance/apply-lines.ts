/** An application for expenses, and the form on which a line is added to it. */
import { type EditorScript, form } from '@/editor/editor-script';
import { type AddRecord, takeChangedLines } from '@/editor/row-adding';
import { t } from '@/shell/language';
import type { Field } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import { deletesTicked } from './ticked-lines';

export const expenseApplication = (): EditorScript => ({
  hooks: {
    loadScript() {
      const page = form();
      page.isSelfEditBtn = true;
      app.addMessageEvent('edit-details-save', (lines) => takeChangedLines(page, lines));
    },
    addProductDetails: (record) =>
      void form().sdSelect({ ...record, url: (record as Field | undefined)?.htmlattrs } as AddRecord),
    ...deletesTicked,
  },
});

export const expenseLine = (): EditorScript => ({
  hooks: {
    loadScript() {
      const { title } = windowDocument()?.body.bill?.ui ?? {};
      const page = form();
      page.isClearMarginBottom = true;
      page.isBottomDoubleBtns = title === t('费用申请明细添加');
      window.doSaveNext = '';
    },
  },
});
