import type { Field } from '../../src/shell/page-document.ts';
import type { Files } from '../company/files.ts';
import type { StorageLocation } from '../company/locations.ts';
import type { StockMove } from '../company/moves.ts';
import type { Employee } from '../company/staff.ts';
import type { Warehouse } from '../company/warehouses.ts';

/** What users have saved on the form of all field kinds. */
export class Saved {
  private readonly values = new Map<string, string>();

  constructor(
    readonly files: Files,
    readonly staff: readonly Employee[],
    readonly warehouses: readonly Warehouse[],
    readonly moves: readonly StockMove[],
    readonly locations: readonly StorageLocation[],
  ) {}

  save(dbname: string, value: string): void {
    this.values.set(dbname, value);
  }

  /** What a field holds; `first` until someone has saved the form. */
  value(dbname: string, first = ''): string {
    return this.values.get(dbname) ?? first;
  }

  /** A field that is empty at first, and one of the same kind that is filled. */
  twice(
    make: (dbname: string, title: string, value: string) => Field,
    dbname: string,
    title: string,
    filled: string,
  ): Field[] {
    const second = `${dbname}2`;
    return [make(dbname, title, this.value(dbname)), make(second, `${title}：2`, this.value(second, filled))];
  }
}
