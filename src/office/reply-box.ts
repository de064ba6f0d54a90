/** The bar in which a short reply is typed or spoken. It only collects the text; the page posts it. */

/** What pages call and set of it. */
export interface ReplyBoxMethods {
  /** What is replied to. */
  readonly index: string | number;
  /** Hides the box when the keyboard closes next. A tap on one of its own buttons may close it, too. */
  isNeedHide: boolean;
  holderText: string;
  showComment(index: string | number): void;
  hideComment(): void;
  /** Empties the box; of a reply that has been sent, what was typed since stays. */
  clear(sent?: string): void;
}

/** The element in which the reply is typed. */
export const replyArea = 'dataArea';

/** Tells when the keyboard has closed; the returned function ends that. */
export function watchKeyboard(closed: () => void): () => void {
  // There, the page keeps its height.
  if (info.IsIOS()) {
    const isArea = (element: EventTarget | null) => (element as Element | null)?.id === replyArea;
    // A button that opened the box may hand the focus on to it.
    const leave = ({ target, relatedTarget }: FocusEvent) =>
      isArea(target) || isArea(relatedTarget) || closed();
    document.addEventListener('focusout', leave);
    return () => document.removeEventListener('focusout', leave);
  }
  const full = window.innerHeight;
  const resize = () => window.innerHeight >= full && closed();
  window.addEventListener('resize', resize);
  return () => window.removeEventListener('resize', resize);
}
