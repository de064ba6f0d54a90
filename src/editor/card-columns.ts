/** The columns of a detail list as its cards show them. Whatever the rows share is worked out once. */
import { toRaw } from 'vue';
import { cellContent, isEncoded, plainCell } from '@/document/cells';
import type { CardField } from '@/document/detail-rows';
import { type Value, attributeValue, evaluate, unknownName } from '@/document/expressions';
import { amountPlaces, fixedDecimals } from '@/document/numbers';
import { isEmpty } from '@/document/values';
import { clone } from '@/shell/clone';
import { t } from '@/shell/language';
import type { Cell, ColumnHeader, ListView } from '@/shell/page-document';

declare global {
  interface FormHooks {
    isNotSupportEditState(field: Pick<ColumnHeader, 'display'>): boolean;
  }
}

const NOT_EDITED = ['disedit', 'readonly'];

/** Whether a column only shows its values. */
export const isNotSupportEditState = ({ display = '' }: Pick<ColumnHeader, 'display'>) =>
  NOT_EDITED.includes(display);

/** A column name as attributes write it. */
const named = (reference: string) => reference.replace('@', '');

/** Columns that conditions also name in quotes, as in `'@ProductAttr1'=='0'`. Any other quoted text is itself. */
const quotedColumns = ['AssistUnit_HasOtherUnit', 'AssistUnit_UnitIsNull', 'ProductAttr1', 'ProductAttr2'];

/** A condition in which quoted names are references of their own, "@@name". Their cells are texts. */
export const withReferences = (condition: string): string =>
  condition.replace(/(["'])@(\w+)\1/g, (quoted, _quote, name: string) =>
    quotedColumns.includes(name) ? `@@${name}` : quoted,
  );

/** The column of such a reference. */
export const quotedColumn = (reference: string): string | undefined =>
  quotedColumns.find((name) => reference === `@${name}`);

/** A number with exactly so many decimals. Texts that are no numbers stay, and so does a number without places. */
export function withDecimals<T>(value: T, places: number | undefined): T | string {
  const number = Number(value ?? 0);
  return places === undefined || Number.isNaN(number) ? value : fixedDecimals(number, places);
}

/** Makes copies of a record; what is nested in it is copied too, since fields change their options. */
function copier<T extends object>(record: T): () => T {
  const nested = (Object.keys(record) as (keyof T)[]).filter(
    (name) => record[name] !== null && typeof record[name] === 'object',
  );
  return () => {
    const copy = { ...record };
    for (const name of nested) copy[name] = clone(record[name]);
    return copy;
  };
}

/** When numbers get the decimals of their kind. */
export interface Writing {
  /** Numbers to read get those of their columns at once, and none without such a setting. */
  roundsOnce?: boolean;
  /** Numbers to edit have them from the start, and not only once their fields are drawn. */
  writesEntries?: boolean;
}

/** Reads the rows of a list by the names of its columns. */
export class CardColumns {
  readonly headers: readonly ColumnHeader[];
  /** The columns that cards show, in their order. */
  readonly shown: readonly CardColumn[];
  /** The place of the mark of parent rows. Only production lists have it. */
  readonly parentPlace: number | undefined;
  private readonly places = new Map<string, number>();
  private unit: string | undefined;
  private unitName: string | undefined;

  constructor(list: ListView, writing: Writing = {}) {
    this.headers = toRaw(list.headers).map((header) => toRaw(header));
    this.headers.forEach(({ dbname, id }, place) => {
      const name = dbname || id || '';
      this.places.set(name, place);
      const isBoth = ['proUnitName', 'UnitTitle', 'AddCate'].includes(name);
      if (isBoth || name === 'unit' || name === 'Unit') this.unit = name;
      if (isBoth || name === 'unitname' || name === 'UnitName') this.unitName = name;
    });
    const parent = this.places.get('isParentNode');
    if (parent !== undefined) this.parentPlace = this.headers[parent]!.index ?? parent;
    this.shown = toRaw(list.showmaps ?? []).flatMap((place) => {
      const header = this.headers[place];
      return header ? [new CardColumn(header, place, writing)] : [];
    });
  }

  /** The row's cell in a column; nothing at all for a column that the list lacks. */
  cell(row: readonly Cell[], name: string): Cell {
    const place = this.places.get(name);
    return place === undefined ? undefined : (row[place] ?? null);
  }

  /** The unit of a row's quantity, and its name. */
  unitOf(row: readonly Cell[]): Pick<CardField, 'unit' | 'unitname'> {
    const text = (name = '') => cellContent(this.cell(row, name)).text as string | undefined;
    return { unit: text(this.unit), unitname: text(this.unitName) };
  }

  isParent(row: readonly Cell[]): boolean {
    return this.parentPlace !== undefined && Number(plainCell(row[this.parentPlace])) === 1;
  }

  /** Sets the attributes that the server computes from the row, such as whether the cell can be edited. */
  setAttributes(field: CardField, row: readonly Cell[]): void {
    const bind = (reference: string) => {
      const quoted = quotedColumn(reference);
      return quoted ? String(plainCell(this.cell(row, quoted)) ?? '') : plainCell(this.cell(row, reference));
    };
    for (const { n, v } of field.dynattributes ?? []) set(field, n, attributeValue(withReferences(v), bind));
  }

  /** Sets the attributes that name a column: its cell is the attribute. */
  copyAttributes(field: CardField, row: readonly Cell[]): void {
    for (const { n, v } of field.dynattributes ?? []) {
      const cell = this.cell(row, named(v));
      if (cell !== undefined) set(field, n, cell);
    }
  }

  /** Sets attributes whose expressions count with the cells as numbers. */
  countAttributes(field: CardField, row: readonly Cell[]): void {
    const bind = (name: string) => asNumber(name, this.cell(row, name));
    for (const { n, v } of field.dynattributes ?? []) set(field, n, evaluate(v, bind, '') ?? '');
  }

  /** The first attribute of a column in a production list tells parent rows from others. */
  setParentAttribute(field: CardField, row: readonly Cell[]): void {
    const [first, ...others] = field.dynattributes ?? [];
    if (!first) return;
    const bind = (name: string) =>
      name === 'isParentNode' ? asNumber(name, row[this.parentPlace!]) : unknownName(name);
    const value = evaluate(first.v, bind, '') ?? '';
    field.dynattributes = [{ n: first.n, v: String(value) }, ...others];
    set(field, first.n, value);
  }
}

const set = (field: CardField, name: string, value: unknown) =>
  void ((field as unknown as Record<string, unknown>)[name] = value);

function asNumber(name: string, cell: Cell): Value {
  const value = plainCell(cell);
  if (value === undefined || value === null) return undefined;
  return value === '' || Number.isNaN(Number(value)) ? unknownName(name) : Number(value);
}

/** One column on the cards. */
export class CardColumn {
  readonly name: string;
  private readonly copy: () => CardField;
  private readonly isWritten: boolean;
  private readonly moneyPlaces: number | undefined;

  constructor(
    readonly header: ColumnHeader,
    readonly place: number,
    { roundsOnce, writesEntries }: Writing = {},
  ) {
    this.name = header.dbname ?? '';
    this.copy = copier<CardField>(header);
    const hasPlaces = writesEntries || isNotSupportEditState(header);
    this.isWritten = !roundsOnce && hasPlaces && Bill.isSupportFormatNumber(header);
    if (header.uitype === 'moneybox' && (header.numbit || header.typejson)) {
      this.moneyPlaces = amountPlaces(header);
    }
  }

  /** The row's cell as a field of its card. */
  field(row: readonly Cell[]): CardField {
    const field = this.copy();
    const cell = row[this.place];
    if (isEncoded(cell)) {
      const { value, text, links, source, files } = cellContent(cell);
      field.value = value as CardField['value'];
      field.text = text as CardField['text'];
      field.source = source ?? field.source ?? {};
      if (field.uitype === 'linkbox') field.links = links ?? [];
      if (files) field.files = files;
    } else {
      const value = plainCell(cell) as CardField['value'];
      const isNumber = value !== undefined && value !== null && !Number.isNaN(Number(value));
      field.value = field.text = this.isWritten && isNumber ? Bill.FormatDecimalStr(field, value) : value;
      // No link has the number 0.
      if (field.uitype === 'linkbox' && String(value) === '0') field.text = '';
    }
    if (this.name === 'zdNum1' && !isEmpty(field.value)) field.text = t('已指定') + field.value;
    if (this.moneyPlaces !== undefined && /^\d+\.?\d*$/.test(String(field.value))) {
      field.value = withDecimals(field.value, this.moneyPlaces);
    }
    return field;
  }
}
