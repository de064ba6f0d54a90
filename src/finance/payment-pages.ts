/** The server pages on which a customer's payment is confirmed, and how their lists answer its form. */
import { applicationRoot } from '@/shell/addresses';
import { t } from '@/shell/language';
import { expectClose } from '@/shell/refresh';
import { currentWindow } from '@/shell/surface';

const folder = 'sysn/uview/finace/Pages/MobilePhone/Payback/PaybackSure/MobilePayBackSure';

export const paymentPage = (page: string): string => `${applicationRoot()}${folder}${page}`;

/** Hands what was chosen, as values for the fields of the form, to the payment. The list closes. */
export function answerPayment(values: unknown): void {
  if (!values || typeof values !== 'object') return ui.toast(t('访问不太顺畅，请稍后再试'));
  expectClose();
  app.sendMessage('updateHuipiaoDetailValue', values);
  currentWindow()?.close();
}
