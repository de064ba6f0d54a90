import type { LayoutField } from '../../src/cards/card.ts';
import { answer } from './answers.ts';
import { type List, pageOf, searched } from './list.ts';
import type { Page, PageRequest } from './page.ts';
import type { ToolButton } from '../../src/shell/page-document.ts';

/** A list of the older server interface, whose rows come with the layout of their cards. */
interface TableList<Row> extends Pick<List<Row>, 'title' | 'rows' | 'search'> {
  cells(row: Row, request: PageRequest): Record<string, string | number>;
  /** The server's name for the list, which some lists are known by. */
  id?: string;
  /** The server page of one row, and the column with the right to open it. */
  link?: string;
  power?: string;
  /** What stands on a card. In its texts "{@name}" stands for the cell of a column. */
  fields: LayoutField[];
  tools?: ToolButton[] | ((request: PageRequest) => ToolButton[]);
}

export function tablePage<Row>({ title, id, link, power, fields, tools, ...list }: TableList<Row>): Page {
  return (request) => {
    if (request.command !== 'refresh') {
      return answer(request, {
        model: 'report',
        action: 'init',
        report: {
          id,
          title,
          caption: title,
          search: true,
          tools: typeof tools === 'function' ? tools(request) : tools,
        },
      });
    }
    const keywords = ['searchKey', 'txmCode'].map((name) => request.text(name));
    const found = searched(list.rows(request), list.search, keywords);
    const page = pageOf(found.length, request.number('pageindex') || request.number('pageIndex'));
    const start = (page.pageindex! - 1) * page.pagesize!;
    const rows = found.slice(start, start + page.pagesize!).map((row) => list.cells(row, request));
    const table = {
      cols: Object.keys(rows[0] ?? {}).map((id) => ({ id })),
      rows: rows.map((cells) => Object.values(cells)),
      layout: { url: link, action: power && `{@${power}}`, fields },
      page,
    };
    return answer(request, { model: 'report', source: { type: 'table', table } });
  };
}
