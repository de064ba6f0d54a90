/** The figures of charts, as services send them. */
import { readNumber } from '@/document/numbers';

/** A number or its text; nothing where there is none. */
export type Figure = number | string | null | undefined;

/** The number of a figure. One that has none is no number, which charts leave out. */
export const numberOf = (figure: Figure) => (figure === undefined ? Number.NaN : readNumber(figure));

export const isKnown = (value: number) => !Number.isNaN(value);

/** What those come to that are known. */
export const sumOf = (values: number[]) => values.filter(isKnown).reduce((sum, value) => sum + value, 0);
