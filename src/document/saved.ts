/** What waits until the server has saved the form. Whoever leaves a form unsaved must find all as it was before. */
const waiting: (() => Promise<unknown>)[] = [];

export const onceSaved = (work: () => Promise<unknown>): void => void waiting.push(work);

/** The form is saved: does what has waited for it, before the page may close. What fails has told the user so. */
export async function formIsSaved(): Promise<void> {
  await Promise.all(waiting.splice(0).map((work) => work().catch(() => {})));
}
