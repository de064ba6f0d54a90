/** The page on which a contract, a customer, a quotation or an order is shared with colleagues. */
import { t } from '@/shell/language';
import type { PageDocument } from '@/shell/page-document';
import { PersonForm } from './person-form';
import { areAllTicked, currentValues, isBranch, tick, tickValues, type TreeNode } from './tree';

/** All nodes, each before those that lie in it. */
const allNodes = (nodes: TreeNode[]): TreeNode[] => nodes.flatMap((node) => [node, ...allNodes(node.nodes)]);

function tickBranches(nodes: TreeNode[]): void {
  for (const node of nodes.filter(isBranch)) {
    tickBranches(node.nodes);
    node.nodeChecked = areAllTicked(node.nodes);
  }
}

export class Sharing extends PersonForm {
  /** The ticked nodes in the order in which they were ticked. A department counts when all that lies in it is ticked. */
  selectData: TreeNode[] = [];
  /** The bar with the number of those chosen comes with the choice to share with colleagues. */
  hasBottomBar = false;

  override pageReady(document: PageDocument) {
    super.pageReady(document);
    const { caption, title } = this.bill;
    this.topbar.topbarTitle = window.document.title = caption || title || t('客户共享');
  }

  protected override showTree(nodes: TreeNode[]): void {
    tickValues(nodes, currentValues(this.qvml));
    super.showTree(nodes);
    this.updateSelection();
  }

  protected override asksForPersons(way: string): boolean {
    this.hasBottomBar = way.trim() === t('共享给以下用户') || super.asksForPersons(way);
    return this.hasBottomBar;
  }

  /** Brings the ticks of the departments and the list of those chosen in line with the ticks of the persons. */
  private updateSelection(): void {
    tickBranches(this.tree);
    this.selectData = [...new Set([...this.selectData, ...allNodes(this.tree)])].filter(
      ({ nodeChecked }) => nodeChecked,
    );
  }

  /** A tap on a row opens or closes a department. */
  nodeClick(node: TreeNode): void {
    if (node.expandNodes !== undefined) node.expandNodes = !node.expandNodes;
  }

  checkChange(node: TreeNode): void {
    tick(node, !node.nodeChecked);
    this.updateSelection();
  }

  get allCheck(): boolean {
    return areAllTicked(this.tree);
  }
  set allCheck(isWanted: boolean) {
    for (const node of this.tree) tick(node, isWanted);
    this.updateSelection();
  }

  protected get persons(): string {
    const chosen = this.selectData.filter((node) => !isBranch(node));
    return `0|0|0,${chosen.map(({ value }) => value).join(',')}`;
  }
}
