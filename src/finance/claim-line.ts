/** One line of a claim for expenses. Invoices that were chosen together are filled in one after the other. */
import { fieldNamed, fieldsOf } from '@/document/form-fields';
import { isEmpty } from '@/document/values';
import { type EditorScript, form } from '@/editor/editor-script';
import { tellText } from '@/editor/field-answers';
import { askAboutChoice, takeBack } from '@/editor/refused-choice';
import { questionDialog } from '@/frame/second-confirmation';
import { takeBackKey } from '@/shell/back-key';
import { t } from '@/shell/language';
import { leavePage } from '@/shell/leaving';
import type { Field } from '@/shell/page-document';
import { standsOnClaim } from './claim-entries';

/** Sets the buttons of the page by what the server offers. */
function arrangeButtons(): void {
  const page = form();
  const { ui, cmdbuttons = [] } = page.bill;
  if (ui?.title === t('报销明细添加')) {
    page.isBottomDoubleBtns =
      cmdbuttons.length > 1 || cmdbuttons.some(({ title }) => title === t('生成单据'));
  }
  if (!ui) return;
  const place = { 2: 1, 3: 2 }[cmdbuttons.length] ?? 0;
  Object.assign(page, { bxCmdBtns: cmdbuttons, bxBtnType: place, isBxDoubleBtns: place === 2 });
  if (!place) return;
  for (const button of cmdbuttons) {
    if (button.dbname === 'App_OnDelete') page.topbar.tools = [button];
    else if (button.dbname === 'App_OnPrePage' && place === 1) {
      page.topbar.tools = [];
      Object.assign(page, { bxBtnType: 3, isBxDoubleBtns: true });
    }
  }
  // The buttons at the foot save, whatever the bar shows.
  const save = fieldNamed(cmdbuttons, 'bill.dosave');
  if (page.isBottomDoubleBtns && save && !page.topbar.tools.includes(save)) page.topbar.hiddenTools = [save];
}

/** The fields in which an invoice is chosen, beside the one for its number. */
const invoiceFields = () =>
  fieldsOf(form().bill.groups).flatMap(({ dbname, children }) =>
    dbname === 'InvoiceNumber_Html' ? (children?.[1] ?? []) : [],
  );

/** A number that is typed takes the place of a chosen invoice. */
function forgetInvoice(number: Field): void {
  const chosen = invoiceFields();
  // Who only passes through the empty box keeps what he has chosen.
  if (isEmpty(number.value) && chosen.some(({ value }) => !isEmpty(value))) return;
  for (const invoice of chosen) Object.assign(invoice, { value: '', text: '', display: 'editable' });
  void form().listCallback({ src: number }, {});
}

/** What was entered would be lost. */
function askToLeave(): void {
  const question = t('录入内容将会被清空，确定返回吗？');
  form().$refs.dialog?.creatDialog(questionDialog(question));
}

export const claimLine = (): EditorScript => ({
  hooks: {
    loadScript() {
      form().isClearMarginBottom = true;
      takeBackKey({ isOpen: () => true, leave: askToLeave });
    },
    dealBxBtnData: arrangeButtons,
    bxBackData: askToLeave,
    // A line that is being saved may still reach the claim.
    bxBack: () => void leavePage(() => ui.close()),
    bxCallBack: forgetInvoice,
    entriesSince: ({ src, dbname = src?.dbname }) =>
      fieldNamed(invoiceFields(), dbname) ? standsOnClaim : undefined,
    inputBxMxCallback: (_page, field) => field && tellText(field),
    listCallbackConfirm: askAboutChoice,
    listCallbackConfirmCancel: takeBack,
  },
});
