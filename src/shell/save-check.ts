/**
 * What every save of a form asks first. Who has a rule against it gives a `saveProblem`: a page as a member of its
 * class, a private script among its hooks.
 */
declare global {
  interface PageRoot {
    /** Why the form can't be saved as it is, in words for the user. */
    saveProblem?(): string | undefined;
  }
  interface FormHooks {
    /** The same, from the private script. */
    saveProblem?(): string | undefined;
  }
}

const checks = new Set<() => boolean>();

/** Adds a check that concerns the forms of all pages. It gives whether they may be saved, and tells the user why not. */
export const checkSaves = (maySave: () => boolean): void => void checks.add(maySave);

/** Whether anybody is against the save: the page, its private script, or a check of all forms. The user is told why. */
export function isRefused(): boolean {
  const problem = window.newApp?.saveProblem?.() || window.saveProblem?.();
  if (problem) ui.toast(problem);
  return Boolean(problem) || ![...checks].every((maySave) => maySave());
}

/** Whether the form may be saved: nobody is against it, and its fields pass the check of `fields`. */
export const maySave = (fields: Pick<Window, 'commitBillVeriffields'> = window): boolean =>
  !isRefused() && fields.commitBillVeriffields();
