/** The staff by the first letters of their names. */
import { textOf } from '@/cards/row-cards';
import { nameInitials } from '@/shell/pinyin';
import type { StaffRow } from './address-book-service';

export interface LetterGroup {
  letter: string;
  /** With their places in the whole list. */
  datas: { data: StaffRow; index: number }[];
}

/** The letters to jump to. Those whose names begin with a digit stand under the first one. */
export const letterArray = [...'#ABCDEFGHIJKLMNOPQRSTUVWXYZ'];
const [OTHERS = ''] = letterArray;

export const nameOf = (row: StaffRow) => textOf(row[1]);

const isNumber = (initial: string) => !Number.isNaN(Number(initial));

/** In the order of the letters; those of one letter stay in that of the server. */
export async function groupByLetter(staff: readonly StaffRow[]): Promise<LetterGroup[]> {
  const initials = await nameInitials(staff.map(nameOf));
  const letters = [...new Set(initials)];
  letters.sort();
  const sorted = letters.flatMap((initial) =>
    staff.filter((_, place) => initials[place] === initial).map((data) => ({ data, initial })),
  );
  const groups: LetterGroup[] = [];
  sorted.forEach(({ data, initial }, index) => {
    const open = groups[groups.length - 1];
    const letter = isNumber(initial) ? (open?.letter ?? OTHERS) : initial;
    if (open?.letter === letter) open.datas.push({ data, index });
    else groups.push({ letter, datas: [{ data, index }] });
  });
  return groups;
}

/** The numbers in a cell that can be dialled. */
export const getTelArray = (cell: unknown): string[] =>
  textOf(cell)
    .split(',')
    .filter((entry) => /^\s*[-+]?\d+\s*$/.test(entry))
    .map((entry) => entry.trim());
