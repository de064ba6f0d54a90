import type { LayoutField } from '../../src/cards/card.ts';
import { answer } from './answers.ts';
import { filterField, type List, pageOf, passes, searched, type Value } from './list.ts';
import type { Page, PageRequest } from './page.ts';
import type { ToolButton } from '../../src/shell/page-document.ts';

/** A list of the older server interface, whose rows come with the layout of their cards. */
interface TableList<Row> extends Pick<List<Row>, 'title' | 'rows' | 'search' | 'filters'> {
  cells(row: Row, request: PageRequest): Record<string, string | number>;
  /** The server's name for the list, which some lists are known by. */
  id?: string;
  /** The server page of one row, and the column with the right to open it. */
  link?: string;
  power?: string;
  /** A line over the cards. */
  text?(request: PageRequest): string;
  /** What stands on a card. In its texts "{@name}" stands for the cell of a column. */
  fields: LayoutField[];
  tools?: ToolButton[] | ((request: PageRequest) => ToolButton[]);
  /** Tabs by their titles, with the rows that each has. */
  tabs?: Record<string, (row: Row) => boolean>;
  /** What it can be sorted by. */
  sort?: Record<string, (row: Row) => Value>;
}

/** The tabs name the page as it lies below the folder of the older pages. */
const tabsOf = (titles: string[], path: string) =>
  titles.map((caption, place) => ({ caption, url: `${path.replace(/^sysa\//, '')}?part=${place}` }));

const SORT = '_rpt_sort';

/** Each order as it is posted: the place of what is sorted by, with "-" for a falling one. */
const sortingBy = (names: string[]) => ({
  id: SORT,
  value: '',
  sortoptions: names.flatMap((name, place) => [
    { n: `按${name}排序(升)`, v: `${place}` },
    { n: `按${name}排序(降)`, v: `-${place}` },
  ]),
});

/** The rows that the user wants to see, in their order. */
function wanted<Row>({ tabs = {}, sort = {}, filters = [], ...list }: TableList<Row>, request: PageRequest) {
  const isInTab = Object.values(tabs)[Number(request.query.get('part'))] ?? (() => true);
  const rows = filters.reduce((left, filter) => {
    const [from, to] = ['_0', '_1'].map((bound) => request.text(filter.dbname + bound));
    const asked = filter.range ? `${from},${to}` : request.text(filter.dbname);
    return asked ? left.filter((row) => passes(filter.value(row), asked, filter)) : left;
  }, list.rows(request).filter(isInTab));

  const found = searched(rows, list.search, [request.text('searchKey'), request.text('txmCode')]);
  const [, falls, place] = /^(-?)(\d+)$/.exec(request.text(SORT)) ?? [];
  const key = place && Object.values(sort)[Number(place)];
  if (!key) return found;
  const rising = found.toSorted((a, b) => (key(a) === key(b) ? 0 : key(a) < key(b) ? -1 : 1));
  return falls ? rising.toReversed() : rising;
}

export function tablePage<Row>(list: TableList<Row>): Page {
  const { title, id, link, power, fields, tools, tabs, sort, filters } = list;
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
          group: tabs && tabsOf(Object.keys(tabs), request.path),
          sorts: sort && sortingBy(Object.keys(sort)),
          adsearchs: filters?.map(filterField),
        },
      });
    }
    const found = wanted(list, request);
    const page = pageOf(found.length, request.number('pageindex') || request.number('pageIndex'));
    const start = (page.pageindex! - 1) * page.pagesize!;
    const rows = found.slice(start, start + page.pagesize!).map((row) => list.cells(row, request));
    const table = {
      cols: Object.keys(rows[0] ?? {}).map((id) => ({ id })),
      rows: rows.map((cells) => Object.values(cells)),
      layout: { url: link, action: power && `{@${power}}`, fields },
      page,
    };
    return answer(request, { model: 'report', source: { type: 'table', text: list.text?.(request), table } });
  };
}
