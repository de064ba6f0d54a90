/** Flags and numbers of the server count as set unless they are missing, false, 0 or empty. */
export const isSet = (value: unknown): boolean => Boolean(value) && value !== '0';

export const isEmpty = (value: unknown): value is undefined | null | '' =>
  value === undefined || value === null || value === '';
