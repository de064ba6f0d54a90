/** The address book: frequent contacts, the staff by the letters of their names, and the company as a tree. */
import type { Tool } from '@/frame/tools';
import { latest } from '@/shell/latest';
import { windowDocument } from '@/shell/surface';
import {
  addressBookReport,
  type Contact,
  fetchContacts,
  fetchTree,
  openAddressBookPage,
  openStaffDetail,
  type StaffSource,
} from './address-book-service';
import { StaffTree } from './address-book-tree';
import { StaffList } from './staff-list';

export class AddressBook extends StaffList {
  topContacts: Contact[] = [];
  /** The frequent contacts are unfolded. */
  isShowTop = true;
  tablineArr: StaffSource[] = [];
  /** 0 for the list of the staff, 1 for the tree. */
  currentTab = 0;
  readonly tree = new StaffTree();
  private readonly askContacts = latest();
  private readonly askTree = latest();

  onPageLoad(): void {
    app.addMessageEvent('onTopContactsChange', () => this.requestTopContacts());
    const { caption = '', tools, group = [] } = addressBookReport();
    this.topbar = { topbarTitle: caption, tools: (tools ?? []) as Tool[] };
    document.title = caption;
    this.tablineArr = group;
    void this.requestTopContacts();
    void this.requestData();
  }

  /** The user has been told of a failure by then, and the contacts stay. */
  requestTopContacts(): Promise<void> {
    return this.askContacts(fetchContacts(), (contacts) => (this.topContacts = contacts)).catch(console.warn);
  }

  requestTreeData(): Promise<void> {
    const [, tree] = this.tablineArr;
    if (!tree) return Promise.resolve();
    return this.loading.run(() =>
      this.askTree(fetchTree(tree, this.searchData.val), (nodes) => this.tree.show(nodes)),
    );
  }

  private requestCurrent(): Promise<void> {
    return this.currentTab === 0 ? this.requestData() : this.requestTreeData();
  }
  tablineCur({ index }: { index: number }): Promise<void> {
    this.currentTab = index;
    return this.requestCurrent();
  }
  override search(keyword: string): Promise<void> {
    this.searchData.val = keyword;
    return this.requestCurrent();
  }

  toDetailPage(ord: unknown): Promise<void> {
    return openStaffDetail(ord);
  }
  /** Opens the page on which the frequent contacts are chosen. */
  addressBookAction(): void {
    const topContacts = this.topContacts.map(({ ord }) => String(ord));
    openAddressBookPage('list', windowDocument(), { topContacts });
  }
}
