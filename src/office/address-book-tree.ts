/** The company as a tree: one level of it is shown, with the way that leads there. */
import { markRaw } from 'vue';
import type { StaffNode } from './address-book-service';

const childrenOf = ({ nodes }: StaffNode) => nodes ?? [];

/** The units first, and then the people. */
const inOrder = (nodes: StaffNode[]) =>
  ['tree', 'person'].flatMap((kind) => nodes.filter(({ tag }) => tag === kind));

export class StaffTree {
  /** The nodes that are shown. */
  selectData: StaffNode[] = [];
  /** The company, and below it each unit that has been opened. */
  titleArray: string[] = [];
  /** The nodes of each level on the way. */
  private levels: StaffNode[][] = [];

  /** The first node is the company itself; others may stand beside it. */
  show([root, ...others]: StaffNode[]): void {
    this.selectData = markRaw([...others, ...(root ? childrenOf(root) : [])]);
    this.levels = [this.selectData];
    this.titleArray = [root?.text ?? ''];
  }

  clickIndex(place: number): void {
    const unit = this.selectData[place]!;
    this.levels.push(childrenOf(unit));
    this.titleArray.push(unit.text);
    this.showLast();
  }

  clickTitleIndex(place: number): void {
    if (place === this.titleArray.length - 1) return;
    this.levels.length = this.titleArray.length = place + 1;
    this.showLast();
  }

  private showLast(): void {
    this.selectData = markRaw(inOrder(this.levels[this.levels.length - 1]!));
  }
}
