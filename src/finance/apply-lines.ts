/** An application for expenses, and the form on which a line is added to it. */
import { type EditorScript, form } from '@/editor/editor-script';
import type { AddRecord } from '@/editor/row-adding';
import { t } from '@/shell/language';
import type { Field } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import { editsLines } from './ticked-lines';

export const expenseApplication = (): EditorScript => ({
  hooks: {
    ...editsLines,
    addProductDetails: (record) =>
      void form().sdSelect({ ...record, url: (record as Field | undefined)?.htmlattrs } as AddRecord),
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
