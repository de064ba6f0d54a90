/** What pickers answer. The member `cbModel` tells the kinds apart. */
import { cellContent } from '@/document/cells';
import type { FieldCallback } from '@/shell/page-document';

/** A row of a list, with the records of its columns. */
export interface PickedRow {
  cols: { id?: string; dbname?: string }[];
  row: unknown[];
}

/** What a field takes of several rows: their names, and the value of each. */
export function takenOf(rows: readonly PickedRow[]): { text: string; values: unknown[] } {
  const texts: unknown[] = [];
  const values: unknown[] = [];
  for (const { cols, row } of rows) {
    cols.forEach(({ dbname = '' }, place) => {
      const { text, value } = cellContent(row[place]);
      if (dbname === 'ID' || dbname === 'codeProductID') values.push(value);
      if (dbname === 'title' || dbname === 'codeProduct') texts.push(text);
      if (dbname === 'xlh') texts.push(`(${text})`);
    });
  }
  // A serial number stands right behind the product's name.
  return { text: texts.join(',').split(',(').join('('), values };
}

/** A person with whom a document is shared, and what they may do. */
interface SharePerson {
  ord: string | number;
  share1?: unknown;
  share2?: unknown;
  postview?: unknown;
  postdown?: unknown;
}

type Id = string | number;

/** A node of a tree; a branch has nodes of its own. */
export interface PickedNode {
  text: string;
  value: Id;
  nodes?: unknown[];
}

export interface PickerAnswers {
  /** A node of a tree. */
  radioCb: PickedNode & Partial<PickedChoice>;
  /** Several nodes of a tree. */
  checkCb: { selectDataId: Id[]; selectDataName: string[]; selectData?: PickedNode[] };
  /** Persons for whom a document is. */
  shareCb: { selectData: SharePerson[]; selectDataId: Id[]; selectDataName: string[] };
  /** A row of a list. */
  listCb: { sourceData: PickedRow };
  /** Several rows of a list. None leaves the field as it is, unless the user has taken its choice back. */
  listMultiCb: { cbList?: PickedRow[]; isCleared?: boolean };
  /** A quantity of stock that was assigned to a line. */
  assignKu: { text: string; value: Id };
  /** A receiving address. */
  address: { dbname?: string };
  /** A vehicle. */
  checkCarCb: { position?: number };
}

/** What the page learns of a choice in a tree. */
interface PickedChoice {
  dbname: string;
  v: unknown;
  n: unknown;
  callback: FieldCallback;
}

export type PickerAnswer = {
  [Model in keyof PickerAnswers]: { cbModel: Model } & PickerAnswers[Model];
}[keyof PickerAnswers];
