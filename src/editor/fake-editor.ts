/** For tests: the editor with a document, without its screen. */
import { installDocumentHelpers } from '@/document/document';
import { pagePlaces } from '@/document/numbers';
import { openFakePage } from '@/shell/fake-page';
import type { BillRecord, Cell, ColumnHeader, DocumentHeader, Field, Group } from '@/shell/page-document';
import { tidyDocument } from '@/shell/tidy-document';
import { installEditor } from './editor';
import { EditorPage } from './editor-page';
import { form } from './editor-script';
import { bringForm, broughtForm } from './form-kind';

interface Options {
  header?: DocumentHeader;
  url?: string;
  /** A variant of the page. Without one, the script may bring it. */
  page?: EditorPage;
  /** What a private script does before the page starts. */
  script?(): void;
}

export function openEditor(
  bill: BillRecord,
  { header = {}, url = 'http://erp/page.ashx', page, script }: Options = {},
): EditorPage {
  const qvml = { header: { version: 'net', numberbit: 2, moneybit: 2, ...header }, body: { bill }, url };
  tidyDocument(qvml);
  openFakePage({ qvml, url }, { hosturl: 'http://erp/sysa' });
  installDocumentHelpers();
  Bill.dot = pagePlaces();
  bringForm(() => undefined);
  installEditor(() => {
    const { page: Page = EditorPage } = broughtForm(qvml) ?? {};
    return { page: page ?? new Page(), view: { render: () => null } };
  }, {});
  script?.();
  window.onPageLoad!();
  return form();
}

/** A group with a detail list. Columns are shown unless their name begins with "-". */
export function detailGroup(
  columns: Record<string, Omit<ColumnHeader, 'dbname'>>,
  rows: Cell[][],
  more: Partial<Field> = {},
): Group {
  const names = Object.keys(columns);
  const headers = names.map((name, index) => ({ dbname: name.replace(/^-/, ''), index, ...columns[name] }));
  const showmaps = names.flatMap((name, place) => (name.startsWith('-') ? [] : [place]));
  const listview = { id: 'lines', headers, rows, showmaps };
  return {
    dbname: 'details',
    title: '产品明细',
    visible: true,
    fields: [{ dbname: 'lines', uitype: 'listview', listview, ...more }],
  };
}
