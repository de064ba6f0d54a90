/** The bar at the foot of a bill: its totals, its discount, and the buttons that save it. */
import type { BottomTools } from '@/document/sales-discount';
import { settle } from '@/document/seen-choices';
import { DOUBLE_TAP, isRead } from '@/fields/leave-input';
import { t } from '@/shell/language';
import { holdToEnd } from '@/shell/leaving';
import type { Field, ToolButton } from '@/shell/page-document';
import { ignoresSaves } from './commands';

export interface BottomButton extends ToolButton {
  text?: string;
  /** "discount" is drawn beside the main buttons. */
  type?: string;
}

/** The bar of a form before its totals are known, with the button that saves it. */
export function savingBar(
  text: string,
  info: BottomTools['info'] = { nums: '0', price: '0.00' },
): BottomTools {
  const button: BottomButton = { dbname: '', text: t(text), type: 'confirm' };
  return { info, btns: [button] };
}

declare global {
  interface FormHooks {
    /** Gives the discount fields of a sales document, when they are first asked for. */
    showYHlayer?(): Field | undefined;
  }
  interface Window {
    /** A tap on the bar is still fresh: the next one doesn't count. */
    hasClickBtnTools?: boolean;
    clickTimer?: ReturnType<typeof setTimeout>;
  }
}

const FRESH = 3000;
/** The time that a last entry takes to come through before the bill is settled. */
const SETTLING = 1000;

export const buttonLabel = ({ text, caption, title }: BottomButton): string => text || caption || title || '';

/** Whether a tap counts: none has come just now, and no command on its way speaks against a save. */
function takeTap(): boolean {
  if (window.hasClickBtnTools || ignoresSaves()) return false;
  window.hasClickBtnTools = true;
  clearTimeout(window.clickTimer);
  // One that has only cut a number saves nothing: the next one counts once its notice has gone.
  const time = isRead() ? FRESH : DOUBLE_TAP;
  window.clickTimer = setTimeout(() => {
    window.hasClickBtnTools = false;
    window.clickTimer = undefined;
  }, time);
  return true;
}

/** Opens or closes the discount fields. */
function toggleDiscount({ preferentialInfo: fields }: BottomTools): void {
  if (!fields) return;
  for (const field of fields) field.visible = !field.visible;
  const first = fields.length ? undefined : window.showYHlayer?.();
  if (first) fields.push(first);
}

/** What the discount fields post with a save. */
export const discountValues = (): [string, string][] =>
  (window.newApp?.bottomTools?.preferentialInfo ?? []).flatMap(({ children = [] }) =>
    children.map(({ dbname = '', value }): [string, string] => [dbname, String(value ?? '')]),
  );

export function tapBottomButton(bar: BottomTools, button: BottomButton): void {
  if (!takeTap()) return;
  const { title, caption, text } = button;
  if ((title || caption || text || '').includes(t('优惠'))) toggleDiscount(bar);
  else if (text === t('去结算')) {
    // In the time that it takes, the notice may be tapped away.
    if (!isRead()) return;
    // The user sees that the tap has counted; who goes back meanwhile stays to see what comes of it.
    app.loadingAnim(1);
    const settled = settle(SETTLING, () => {
      app.loadingAnim(0);
      window.btmToolsBtnEvent?.(button);
    });
    void holdToEnd(settled);
  } else window.btmToolsBtnEvent?.(button);
}
