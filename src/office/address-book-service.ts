/** What the pages of the address book ask the server for, and open. */
import { plainEnvelope } from '@/frame/plain-envelope';
import { readService, refuseAnswer } from '@/own-pages/service';
import { addressValue, changePath } from '@/shell/addresses';
import { postChange, postWithoutAsking } from '@/shell/consent';
import { openPage } from '@/shell/open-page';
import type { Cell, PageDocument, ReportRecord } from '@/shell/page-document';
import { currentWindow, windowDocument } from '@/shell/surface';

/** A frequent contact. */
export interface Contact {
  ord: string | number;
  name: string;
  photos?: string | null;
}

/** A list that the address book shows, under a tab of its own. */
export interface StaffSource {
  caption: string;
  url: string;
}

/** The address book as the server describes it. */
type AddressBookReport = ReportRecord & { group?: StaffSource[] };

/** One of the staff: cells that are known by their places. */
export type StaffRow = readonly Cell[];

/** A unit of the company, or one of its people, whose data are nodes, too. */
export interface StaffNode {
  id?: string | number;
  text: string;
  value?: string | number | null;
  /** "tree" for a unit, "person" for an employee. */
  tag?: string;
  nodes?: StaffNode[] | null;
}

const address = (path: string) => `${info.hosturl}/${path}`;
const withoutFolder = (url: string) => changePath(url, (path) => path.replace('/sysa', ''));

/** Where a portrait lies. */
export const getPhotourl = (path: string) => path && withoutFolder(window.getvirurl(path));

// Frequent contacts

const contacts = () => withoutFolder(address('sysn/json/officeManage/AddressBook/AddressBook.ashx'));

export async function fetchContacts(): Promise<Contact[]> {
  const answer = await readService<Contact[]>(contacts(), plainEnvelope({ Action: 'Get' }));
  return Array.isArray(answer) ? answer : refuseAnswer(answer);
}

export const changeContact = (Action: 'Add' | 'Delete', ContactId: string): Promise<unknown> =>
  postChange(contacts(), plainEnvelope({ Action, ContactId }), { mayBeEmpty: true });

// The staff

async function fetchSource({ url }: StaffSource, keyword: string): Promise<Record<string, unknown>> {
  const values = keyword && { isPost: 'True', searchKey: keyword };
  const envelope = plainEnvelope(values || {}, 'report', 'init', 'refresh');
  const answer = await readService<PageDocument>(address(url), envelope);
  return answer.body?.source ?? refuseAnswer(answer);
}

export async function fetchStaff(source: StaffSource, keyword: string): Promise<StaffRow[]> {
  const { table } = (await fetchSource(source, keyword)) as { table?: { rows?: StaffRow[] | null } };
  return table ? (table.rows ?? []) : refuseAnswer(table);
}

export async function fetchTree(source: StaffSource, keyword: string): Promise<StaffNode[]> {
  const { trees } = (await fetchSource(source, keyword)) as { trees?: { nodes?: StaffNode[] | null } };
  return trees ? (trees.nodes ?? []) : refuseAnswer(trees);
}

// Further pages. None of them has a server page of its own.

export const openAddressBookPage = (name: string, qvml: PageDocument | undefined, more: object = {}) =>
  openPage(`businesscard/${name}`, {
    id: 'h_',
    extras: {
      qvml,
      url: '',
      qvmodel: 'home',
      qvaction: '',
      isback: 1,
      lmsrlTop: false,
      lMenuData: null,
      ...more,
    },
  });

export async function openStaffDetail(ord: unknown): Promise<void> {
  const { qvmodel, qvaction } = currentWindow() ?? {};
  const url = address(`mobilephone/officemanage/businesscard/content.asp?ord=${addressValue(ord)}`);
  // The user has been told of a failure by then.
  const answer = await postWithoutAsking<PageDocument>(url, window.getParams(null, qvmodel, qvaction)).catch(
    console.warn,
  );
  if (answer?.body?.bill) openAddressBookPage('detail', answer);
}

/** The report of the address book, which its pages hand on. */
export const addressBookReport = () => (windowDocument()?.body.report ?? {}) as AddressBookReport;
