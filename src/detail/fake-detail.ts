/** For tests: the detail page with a document, without its screen. Tests mock the module of `post`. */
import { vi } from 'vitest';
import { installDocumentHelpers } from '@/document/document';
import { pagePlaces } from '@/document/numbers';
import { type FakePage, openFakePage } from '@/shell/fake-page';
import type {
  BillRecord,
  Cell,
  ColumnHeader,
  DocumentHeader,
  Field,
  PageDocument,
} from '@/shell/page-document';
import { post } from '@/shell/requests';
import { DetailPage } from './detail-page';
import { startPage } from './page-start';

export const posted = vi.mocked(post);

export interface FakeDetail extends FakePage {
  page: DetailPage;
}

export function openDetail(bill: BillRecord, header: DocumentHeader = {}, url = 'x.ashx'): FakeDetail {
  const address = `http://erp/sysn/view/${url}`;
  const body = { model: 'bill', action: 'init', bill };
  const qvml: PageDocument = {
    header: { version: 'net', numberbit: 2, moneybit: 2, ...header },
    body,
    url: address,
  };
  const phone = openFakePage({ qvml, url: address }, { hosturl: 'http://erp/sysa', session: 's1' });
  info.hosturl = 'http://erp/sysa';
  installDocumentHelpers();
  Bill.dot = pagePlaces();
  startPage(new DetailPage(), { render: () => null });
  return { ...phone, page: window.newApp as DetailPage };
}

/** A list field with one row. A column stands here with its name, its cell and what else it has. */
export function listField(...columns: [dbname: string, cell: Cell, more?: ColumnHeader][]): Field {
  const headers = columns.map(([dbname, , more]) => ({ dbname, ...more }));
  const captions = headers.flatMap(({ title }, colindex) =>
    title === undefined ? [] : [{ text: title, colindex }],
  );
  return {
    uitype: 'listview',
    listview: { headers, vheaders: [captions], rows: [columns.map(([, cell]) => cell)] },
  };
}
