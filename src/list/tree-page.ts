/** What the pages on which something is chosen from a tree have in common. */
import { latest } from '@/shell/latest';
import { currentWindow } from '@/shell/surface';
import { copyNodes, searchTree, type TreeNode } from './tree';

const ask = latest();

export abstract class TreePage {
  title = '';
  nodes: TreeNode[] = [];
  /** The message with which the page answers. */
  cbName = '';
  key = '';
  /** The next tap on the button above the tree opens the branches. */
  allClosed = true;

  start(): void {
    document.addEventListener('plusready', () => this.show(), { once: true });
  }

  abstract show(): void;

  back(): void {
    currentWindow()?.close();
  }

  /** Opens or closes the branches at the top. */
  zhankai(): void {
    for (const node of this.nodes) if (node.expandNodes !== undefined) node.expandNodes = this.allClosed;
    this.allClosed = !this.allClosed;
  }

  searchKey(event: KeyboardEvent): void {
    if (event.key === 'Enter') void this.search();
  }

  /** Shows the part of the tree that holds the key; all of it for an empty one. */
  async search(): Promise<void> {
    try {
      await ask(searchTree(currentWindow()?.url ?? '', this.key), (tree) => {
        if (tree) this.showFound(copyNodes(tree.nodes?.[0]?.nodes, !this.allClosed));
      });
    } catch {
      // The user has been told; the tree stays.
    }
  }

  protected showFound(nodes: TreeNode[]): void {
    this.nodes = nodes;
  }
}
