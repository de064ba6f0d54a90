/** A small page to read a bill of the older server interface. */
import type { ListCard, RowTable } from '@/cards/card';
import type { CardHost } from '@/cards/card-host';
import type { CardRule, Placing } from '@/cards/card-rules';
import { filledLine, picture } from '@/cards/card-steps';
import { pictureAddress } from '@/cards/pictures';
import { rowCards } from '@/cards/row-cards';
import { statusClass } from '@/cards/status-tags';
import { isSet } from '@/document/values';
import type { Tool } from '@/frame/tools';
import type { BillRecord, Field, PageDocument } from '@/shell/page-document';
import { followScroll, type GroupEntry, groupTops, jumpTo } from './group-jumps';

const holds =
  (word: string) =>
  ({ item }: Placing) =>
    Boolean(item.caption?.includes(word));

const rules: CardRule[] = [
  [{ when: holds('头像') }, picture],
  [{ when: holds('数量') }, ({ card, item }) => card.buttons.push(item) > 0],
  [{}, filledLine],
];

export class CompactPage implements CardHost {
  qvml = {} as PageDocument;
  bill: BillRecord = {};
  topbar = { topbarTitle: '', tools: [] as Tool[] };
  billNavs: GroupEntry[] = [];
  activeGI = 0;
  scrollByNav = false;
  get gTop() {
    return groupTops(this);
  }
  list: ListCard[] = [];

  pageReady(document: PageDocument): void {
    const bill = document.body.bill ?? {};
    const topbarTitle = bill.caption || bill.ui?.title || '';
    this.qvml = document;
    this.bill = bill;
    this.topbar = { topbarTitle, tools: bill.tools ?? bill.cmdbuttons ?? [] };
    window.document.title = topbarTitle;
    const shown = (bill.groups ?? []).filter(({ visible }) => isSet(visible));
    this.billNavs = shown.map(({ caption = '', id = '' }) => ({ caption, id }));
  }

  pageScroll(): void {
    followScroll(this);
  }
  scrollToGroup(_entry: GroupEntry, index: number): void {
    jumpTo(this, index);
    this.scrollByNav = false;
  }

  /** The rows of a list as cards; the quantity comes last. */
  dealProductMx({ source }: Field = {}): ListCard[] {
    const table = source?.table as RowTable | undefined;
    if (!table?.rows) return [];
    return rowCards(table, table.rows, rules, this).map(({ buttons: quantity, ...card }) => ({
      ...card,
      fields: [...card.fields, ...quantity.map(({ text }) => ({ text, isNumber: true }))],
      buttons: [],
    }));
  }

  getAvatar(path?: string): string {
    return pictureAddress(path);
  }
  testStatus(status: string): string {
    return statusClass(status);
  }
  /** Nothing here leads anywhere. */
  liClick(): void {}
  toOtherPage(): void {}
}
