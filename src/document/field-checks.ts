/**
 * The check of a form before it is saved. Components that can judge their value register here while they are
 * on the page, and are asked in the order in which they stand on the screen. A long list registers one check
 * for all its cards, so that cards which aren't drawn yet are asked too.
 */
import { isSet } from './values';

export interface FieldCheck {
  element: Element;
  /** 1 directly on the page, 2 inside a composite field, and so on. */
  level: number;
  /** Whether the value may be saved; on a refusal, says why in a toast when it may. */
  submitValidate(isShowToast: boolean): boolean;
}

declare global {
  interface BillMembers {
    /** Asks the components directly on the page, also those in hidden groups. */
    commitBillVeriffields(): boolean;
  }
  interface Window {
    /**
     * The full check of a form: lists that need rows, then the components in the groups that are shown, with those
     * that stand directly inside a composite field.
     */
    commitBillVeriffields(): boolean;
  }
  interface PageRoot {
    /** The form has more rows than the page holds: its list may be empty. */
    readonly hasOtherRows?: boolean;
  }
}

const registered = new Set<FieldCheck>();

/** Registers a component's check; the function returned takes it off again. */
export function registerFieldCheck(check: FieldCheck): () => void {
  registered.add(check);
  return () => void registered.delete(check);
}

const inScreenOrder = (one: FieldCheck, other: FieldCheck) =>
  one.element.compareDocumentPosition(other.element) & Node.DOCUMENT_POSITION_FOLLOWING ? -1 : 1;

/** Asks every component that `isAsked` lets through; only the first that refuses may speak. */
export function checkFields(isAsked: (check: FieldCheck) => boolean): boolean {
  const checks = [...registered].filter(isAsked);
  checks.sort(inScreenOrder);
  let isAccepted = true;
  for (const check of checks) {
    isAccepted = check.submitValidate(isAccepted) && isAccepted;
  }
  return isAccepted;
}

/** Pages mark the elements of their form groups with `data-group`. */
export function isInHiddenGroup({ element }: Pick<FieldCheck, 'element'>): boolean {
  const group = element.closest('[data-group]');
  return group !== null && getComputedStyle(group).display === 'none';
}

/** The title of the first group whose list needs rows and has none. */
function emptyList(): string | undefined {
  if (window.newApp?.hasOtherRows) return undefined;
  const group = window.newApp?.bill?.groups?.find(
    ({ visible, fields = [] }) =>
      isSet(visible) &&
      fields.some(({ listview, notnull }) => listview && isSet(notnull) && !listview.rows?.length),
  );
  return group && (group.title ?? '');
}

export function commitBillVeriffields(): boolean {
  const title = emptyList();
  if (title === undefined) return checkFields((check) => check.level <= 2 && !isInHiddenGroup(check));
  ui.toast(title + window.loadInternationalWord('不可为空'));
  return false;
}

export const checkMembers = {
  commitBillVeriffields: () => checkFields(({ level }) => level === 1),
} satisfies Partial<BillMembers>;
