/** Cells of detail cards that lead to the document which they name: a product, a contract, an order. */
import { cellContent, isEncoded, plainCell } from '@/document/cells';
import type { CardField, DetailCard } from '@/document/detail-rows';
import { linkArguments } from '@/document/link-call';
import { fromRoot } from '@/fields/link-address';
import { isBusy, runCommand } from '@/frame/commands';
import { nothingCame, opensPage, runsScript } from '@/frame/reply-steps';
import type { Cell, ListView } from '@/shell/page-document';
import type { LinkRecord } from '@/shell/services';
import type { EditorPage } from './editor-page';

declare global {
  interface FormHooks {
    /** A tap on an editable cell that is shown as a link. */
    dealSpecialLink?(cell: CardField, row: number): void;
    radioDoFieldCallBack?(field: unknown, index?: number): void;
  }
}

const nameOf = ({ id, dbname }: { id?: string; dbname?: string }) => id || dbname;

/** The value of a row's cell as it stands in the format of a link. */
function valueIn(list: ListView | undefined, row: number, name: string): string {
  const place = list?.headers.findIndex((header) => nameOf(header) === name) ?? -1;
  const cell = list?.rows?.[row]?.[place];
  const value = isEncoded(cell) ? cellContent(cell).value || cell : plainCell(cell);
  return String(value ?? '');
}

interface CellLink extends Partial<LinkRecord> {
  /** The address as the format has it. */
  address?: string;
  isGranted: boolean;
}

/** Reads the link in a cell's format; nothing where it says anything else. */
function readLink(format: string, list: ListView | undefined, row: number): CellLink | undefined {
  const [call = ''] = format.split('+');
  const values = linkArguments(call, (name) => (list?.rows?.length ? valueIn(list, row, name) : undefined));
  if (!values) return undefined;
  const link = app.CLinkHtml(...values) as LinkRecord | undefined;
  return { ...link, address: values[1], isGranted: link ? link.isDetailsPower : Number(values[3]) === 1 };
}

export function isLink(page: EditorPage, { links, formathtml }: CardField, row = 0): boolean {
  if (links?.length) return Boolean(links[0]!.url);
  if (!formathtml?.includes('CLinkHtml')) return false;
  // A format that can't be read is drawn as a link, and opens nothing.
  return readLink(formathtml, page.getPageListView(), row)?.isGranted ?? true;
}

function addressOf({ links, formathtml, url }: CardField, list: ListView, row: number): string | undefined {
  if (links?.length) return links[0]!.url || url;
  if (!formathtml?.includes('app.CLinkHtml')) return url;
  const link = readLink(formathtml, list, row);
  if (!link) return undefined;
  return (link.url ? link.isGranted && link.url : link.address) || url;
}

export function openLink(page: EditorPage, cell: CardField, row = 0): Promise<void> | void {
  const list = page.getPageListView();
  if (!list?.headers || !page.dealFieldLink(cell, row) || isBusy()) return undefined;
  const address = addressOf(cell, list, row);
  if (!address) return undefined;
  const url = address.includes('http') ? address : fromRoot(address);
  const { lvwData } = page;
  const rows = { [lvwData.dbname ?? '']: Bill.GetListViewData(lvwData, row) };
  const command = { url, envelope: window.getParams(rows, 'bill', 'init'), button: {} };
  return runCommand(command, [nothingCame, opensPage]);
}

/** Whether an editable cell is a link in its row: another column, which the last argument names, says so. */
export function isEditableLink(page: EditorPage, { formathtml, dbname }: CardField, row: number): boolean {
  const list = page.getPageListView();
  if (!formathtml || !list) return false;
  const right = formathtml.split(',').pop()!;
  const [column] = list.headers
    .filter((header) => header.dbname && header.dbname !== dbname && right.includes(`@${header.dbname}`))
    .slice(-1);
  const cell: Cell = column && list.rows?.[row]?.[list.headers.indexOf(column)];
  return Number(cellContent(cell).value) === 1;
}

/** Opens the details of a picked row. They send back to which row they belong. */
export function openDetails(page: EditorPage, card: DetailCard): Promise<void> | void {
  const { showWatchDetailUrl: path = '' } = card;
  if (!path || isBusy()) return undefined;
  const { details } = page;
  const place = details.place(card);
  const data = details.line(card)?.get('listData');
  const url = path.includes('../') ? window.getvirurl(path) : fromRoot(`/${path}`.replace('/sysa', ''));
  page.noteOpened(place);
  const values = { listData: data === undefined ? undefined : String(cellContent(data).value ?? '') };
  return runCommand({ url, envelope: window.getParams(values, 'bill', 'init'), button: {} }, [
    nothingCame,
    runsScript,
    ({ document }) => void Object.assign(document, { rowIndex: place }),
    opensPage,
  ]);
}
