/** The page on which several items of a tree are chosen: colleagues, warehouses, categories. */
import { answerOpener, textAfter } from '@/frame/picker-answer';
import { clone } from '@/shell/clone';
import { t } from '@/shell/language';
import type { PageDocument } from '@/shell/page-document';
import { currentWindow } from '@/shell/surface';
import {
  areAllTicked,
  copyNodes,
  currentValues,
  findStaffTree,
  isBranch,
  leavesOf,
  tick,
  tickNodes,
  tickValues,
  type TreeNode,
} from './tree';
import { TreePage } from './tree-page';
import type CheckNodes from './CheckNodes.vue';

declare module 'vue' {
  interface GlobalComponents {
    'checkbox-treenode': typeof CheckNodes;
  }
}

/** An entry of the sheet with the chosen ones; its tick counts when the sheet is confirmed. */
interface Entry {
  node: TreeNode;
  isWanted: boolean;
}

const SEVERAL_ROOTS = 'all_gate_tree.asp?sort=2&stype=check';

export class CheckTree extends TreePage {
  /** The chosen nodes, in the order of the tree. */
  selectData: TreeNode[] = [];
  /** Nodes that were chosen before a search, which may have left them out. */
  private earlier: TreeNode[] = [];
  searches?: 'warehouses' | 'categories' = undefined;
  /** The sheet with the chosen ones. */
  isSheetOpen = false;
  entries: Entry[] = [];

  show(): void {
    const view = currentWindow();
    window.__currwin = view;
    if (!view?.qvml) return;
    const { url = '', querystring = {}, qvml } = view;
    this.cbName = textAfter(url, 'cbName') || querystring.cbName || '';

    const { nodes } = findStaffTree(qvml) ?? {};
    const showsRoots = Boolean(qvml.body.source) || url.includes(SEVERAL_ROOTS);
    this.title = this.titleOf(qvml, querystring);
    document.title = this.title;
    if (this.title === t('仓库选择')) this.searches = 'warehouses';
    else if ([t('产品分类选择'), t('产品分类')].includes(this.title)) this.searches = 'categories';

    const roots = copyNodes(nodes);
    if (qvml.defaultNodes) tickNodes(roots, qvml.defaultNodes);
    else tickValues(roots, currentValues(qvml));
    this.showNodes(showsRoots ? roots : (roots[0]?.nodes ?? []));
  }

  private titleOf(
    { body }: PageDocument,
    { caption, dbname }: { caption?: string; dbname?: string },
  ): string {
    const title = body.bill?.ui?.title;
    if (title) return title;
    return dbname?.toLowerCase() === 'area' ? t('地区选择') : caption || t('人员选择');
  }

  private showNodes(nodes: TreeNode[]): void {
    this.nodes = nodes;
    this.changeSelectData();
  }

  /** What was chosen stays so, whether it is found or not. */
  protected showFound(nodes: TreeNode[]): void {
    const found = new Set(leavesOf(nodes).map(({ value }) => String(value)));
    const chosen = leavesOf(this.selectData.filter((node) => !isBranch(node)));
    const values = chosen.map(({ value }) => value);
    this.earlier = [...new Set([...this.selectData, ...this.earlier])];
    // From now on, the new tree has their ticks.
    for (const leaf of chosen) if (found.has(String(leaf.value))) leaf.nodeChecked = false;
    tickValues(nodes, values);
    this.showNodes(nodes);
  }

  // Ticks

  get selectDataId(): TreeNode['value'][] {
    return this.selectData.map(({ value }) => value);
  }
  get selectDataName(): string[] {
    return this.selectData.map(({ text }) => text);
  }

  /** Whether all leaves that are shown are ticked. */
  get allCheck(): boolean {
    return areAllTicked(this.nodes);
  }

  /** Brings the ticks of the branches and the list of the chosen nodes in line with the ticks of the leaves. */
  changeSelectData(): void {
    // Of customers, whole categories are chosen, too.
    const listsBranches = this.title === t('客户分类');
    const listed = (node: TreeNode, place: string): TreeNode[] => {
      node.nodeIndex = place;
      if (!isBranch(node)) return node.nodeChecked ? [node] : [];
      const below = node.nodes.flatMap((child, index) => listed(child, `${place}-${index}`));
      node.nodeChecked = node.nodes.every(({ nodeChecked }) => nodeChecked);
      const isListed = listsBranches && node.nodes.some(({ nodeChecked }) => nodeChecked);
      return isListed ? [node, ...below] : below;
    };
    const shown = this.nodes.flatMap((node, index) => listed(node, String(index)));
    const values = new Set(shown.map(({ value }) => String(value)));
    const missing = this.earlier.filter(
      (node) =>
        !values.has(String(node.value)) &&
        (isBranch(node) ? node.nodes.some(({ nodeChecked }) => nodeChecked) : node.nodeChecked),
    );
    this.selectData = [...shown, ...missing];
  }

  /** A tap on a row opens or closes a branch. */
  nodeClick(node: TreeNode): void {
    if (node.expandNodes !== undefined) node.expandNodes = !node.expandNodes;
  }

  checkChange(node: TreeNode): void {
    tick(node, !node.nodeChecked);
    this.changeSelectData();
  }

  checkAll(): void {
    const isWanted = !this.allCheck;
    for (const node of this.nodes) tick(node, isWanted);
    this.changeSelectData();
  }

  // The sheet with the chosen ones

  showSelectedData(): void {
    this.entries = this.selectData.map((node) => ({ node, isWanted: Boolean(node.nodeChecked) }));
    this.isSheetOpen = true;
  }

  extraNodeClick(entry: Entry): void {
    entry.isWanted = !entry.isWanted;
  }

  extraSelectDataChange(): void {
    const changed = this.entries.filter(({ node, isWanted }) => isWanted !== Boolean(node.nodeChecked));
    for (const { node, isWanted } of changed) tick(node, isWanted);
    this.isSheetOpen = false;
    this.changeSelectData();
  }

  // Searching

  clearKey(): void {
    this.key = '';
    void this.search();
  }

  getSpeechTxt(text: string): void {
    this.key = text;
    void this.search();
  }

  // The answer

  getResult(): void {
    const { selectData, selectDataId, selectDataName } = this;
    answerOpener(this.cbName, {
      selectData: clone(selectData),
      selectDataId,
      selectDataName,
      cbModel: 'checkCb',
    });
  }
}
