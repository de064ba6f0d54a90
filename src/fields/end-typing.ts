/** What is being typed counts as entered, and the cursor leaves its input. */
export const endTyping = () => (document.activeElement as HTMLElement | null)?.blur();
