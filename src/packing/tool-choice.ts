/** The page on which a report or a task says which tools it needs, and how many of each. */
import { markRaw } from 'vue';
import type { ListCard } from '@/cards/card';
import { listHooks } from '@/cards/list-script';
import { plainCell } from '@/document/cells';
import { fieldsOf } from '@/document/form-fields';
import { withoutNoise } from '@/document/numbers';
import { BillList } from '@/list/bill-list';
import type { Cell, Field, ListView, PageDocument } from '@/shell/page-document';
import { saveTools } from './assigned-tools';
import ToolCard from './ToolCard.vue';

/** A product that was chosen from the list of products, by the names of this list's columns. */
type ChosenTool = Record<string, Cell>;

const isSame = (cell: Cell, other: Cell) => String(plainCell(cell) ?? '') === String(plainCell(other) ?? '');

export class ToolChoice extends BillList {
  showListCheck = true;
  cardView = markRaw(ToolCard);
  /** The tools. Each has a card in the same place. */
  lvw: ListView = { headers: [], rows: [] };

  get isSearch(): boolean {
    return false;
  }

  listen(): void {
    app.addMessageEvent<ChosenTool[] | null>('ProcessReportToolsAppoint', (tools) => this.addTools(tools));
  }

  pageReady(document: PageDocument): void {
    const { ui: { title = '' } = {}, cmdbuttons = [], groups } = document.body.bill ?? {};
    const lists = fieldsOf(groups).flatMap(({ listview }) => listview ?? []);
    this.lvw = lists[lists.length - 1] ?? this.lvw;
    // Servers send null for an empty list.
    this.lvw.rows ??= [];
    super.pageReady(document);
    this.topbar = { topbarTitle: title, tools: cmdbuttons.slice(0, -1) };
    window.document.title = title;
  }

  /** The cards are those of the private script, which ticks them all. */
  getList(): void {
    void listHooks().dealPageData?.(this.lvw, this);
    this.countRows(this.lvw.rows?.length ?? 0);
  }

  liClick(card: ListCard): void {
    this.checkClick(card);
  }

  /** A tool that is there already, in the same unit, is needed in a greater number. */
  private addTools(tools: ChosenTool[] | null): void {
    const { headers, rows } = this.lvw;
    const places = new Map(headers.map(({ dbname }, place) => [dbname, place]));
    const [product = -1, unit = -1, needed = -1] = ['ProductID', 'Unit', 'NeedNum'].map((name) =>
      places.get(name),
    );
    const units = headers[unit]?.source?.options ?? [];
    for (const tool of tools ?? []) {
      const row = headers.map(({ dbname = '' }): Cell => tool[dbname] ?? '');
      const option = units.find(({ n }) => n === tool.UnitName);
      if (option) row[unit] = option.v as Cell;
      const known = rows
        .filter((one) => isSame(one[product], row[product]) && isSame(one[unit], row[unit]))
        .pop();
      if (known)
        known[needed] = withoutNoise((Number(plainCell(known[needed])) || 0) + (Number(tool.NeedNum) || 0));
      else rows.push(row);
    }
    this.getList();
  }

  setQuantity({ index, value }: Field, position: number): void {
    const row = this.lvw.rows[position];
    if (row && index !== undefined) row[index] = value;
  }

  confirm(): Promise<void> {
    return saveTools(
      this.bill,
      this.lvw,
      this.lvw.rows.filter((_, place) => this.list[place]?.checked),
    );
  }
}
