let latest = 0;

/** The time in milliseconds, by which components are told apart: a later one for each, also when many are made at once. */
export const creationTime = () => (latest = Math.max(Date.now(), latest + 1));
