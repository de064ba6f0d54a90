/**
 * The lines that are chosen for a move. The form keeps a list of them for whoever adds some: the server, the page over the
 * camera, the list of products. What the user has made of the lines on the form goes into it before it is posted.
 */
import type { DetailCard } from '@/document/detail-rows';
import { fieldsOf } from '@/document/form-fields';
import { isEmpty } from '@/document/values';
import { form } from '@/editor/editor-script';
import { columnReader } from '@/editor/same-lines';
import { parseJson } from '@/shell/json';
import type { Cell, Field } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';

/** The member that names a chosen line. */
export type LineKey = 'Id' | 'Row_Id';

/** What else a line holds is the server's. */
export type ChosenLine = Partial<Record<string, string | number>>;

/** The field that posts the list. */
export const isChosenList = ({ dbname }: Field) => dbname === 'listData';

export class ChosenLines {
  /** As JSON text. */
  private list = String(
    fieldsOf(windowDocument()?.body.bill?.groups).filter(isChosenList).pop()?.value || '[]',
  );
  /** The lines that the form has had. Others of the list may still be on their way to it. */
  private known = new Set<string>();
  /** The quantities that the user has entered since the list was posted. */
  private readonly entered = new Map<string, ChosenLine['Num1']>();

  constructor(private readonly key: LineKey) {}

  private get idOf(): (row: Cell[]) => string {
    const { list } = form().details;
    const read = list && (columnReader(list, this.key) ?? columnReader(list, 'id'));
    return (row) => (row && read?.(row)) ?? '';
  }

  private get lines(): Set<string> {
    return new Set(form().details.rows.map(this.idOf));
  }

  /** The lines of the form have changed. */
  follow(): void {
    for (const id of this.lines) this.known.add(id);
  }

  /** The user has changed the quantity of a line. */
  enter(card: DetailCard): void {
    const { details } = form();
    const { value } = card.infos.pNum;
    if (!isEmpty(value)) this.entered.set(this.idOf(details.rows[details.place(card)]!), value);
  }

  take(list: string): void {
    this.list = list;
    for (const field of fieldsOf(form().bill.groups).filter(isChosenList)) field.value = list;
  }

  /** Brings the list up to date, as it is posted. */
  settle(): string {
    const { key, known, entered, lines } = this;
    const deleted = new Set([...known].filter((id) => !lines.has(id)));
    const chosen = parseJson<ChosenLine[] | null>(this.list);
    if (chosen && (deleted.size || entered.size)) {
      const idIn = (line: ChosenLine) => String(line[key]);
      const left = chosen.filter((line) => !deleted.has(idIn(line)));
      const settled = left.map((line) =>
        entered.has(idIn(line)) ? { ...line, Num1: entered.get(idIn(line)) } : line,
      );
      this.take(JSON.stringify(settled));
    }
    this.known = lines;
    entered.clear();
    return this.list;
  }
}
