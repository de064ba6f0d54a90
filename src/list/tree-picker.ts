/** The page on which one item of a tree is chosen, for another page or for a native screen. */
import { toRaw } from 'vue';
import { t } from '@/shell/language';
import { latest } from '@/shell/latest';
import { callService } from '@/shell/native';
import { currentWindow } from '@/shell/surface';
import { answerOpener, closeWith, textAfter } from './picker-answer';
import { copyNodes, findTree, searchTree, type TreeNode } from './tree';
import type TreeNodes from './TreeNodes.vue';

declare module 'vue' {
  interface GlobalComponents {
    'radiobox-treenode': typeof TreeNodes;
  }
}

/** Server pages whose trees have several roots, which are shown. In others only what lies below the root is. */
const severalRoots = ['gate_list.asp', 'area_list.asp', 'userList'];

const ask = latest();

export class TreePicker {
  title = '';
  nodes: TreeNode[] = [];
  /** The message with which the page answers. */
  cbName = '';
  fromPage = 'web';
  canSearch = false;
  key = '';
  /** The next tap on the button above the tree opens the branches. */
  allClosed = true;

  start(): void {
    document.addEventListener('plusready', () => this.show(), { once: true });
  }

  show(): void {
    const view = currentWindow();
    window.__currwin = view;
    if (!view?.qvml) return;
    const { url = '', querystring, qvml } = view;
    const [, query = ''] = /\?(.*)/s.exec(url) ?? [];
    if (query.includes('fromPage')) this.fromPage = textAfter(query, 'fromPage');
    else this.cbName = textAfter(query, 'cbName');
    this.cbName = querystring?.cbName || this.cbName;

    const { nodes = [] } = findTree(qvml) ?? {};
    const showsRoots = severalRoots.some((page) => qvml.url?.includes(page));
    this.nodes = copyNodes(showsRoots ? nodes : nodes[0]?.nodes);
    const isArea = querystring?.dbname === 'AreaId';
    const usual = url.includes('area_list.asp') ? '选择区域' : '选择人员';
    this.title = qvml.body.bill?.ui?.title || t(isArea ? '所在区域' : usual);
    this.canSearch = this.title === t('仓库选择');
    document.title = this.title;
  }

  back(): void {
    currentWindow()?.close();
  }

  /** A tap on a node opens or closes a branch, and chooses anything else. */
  checkChange(node: TreeNode): void {
    if (node.expandNodes !== undefined) {
      node.expandNodes = !node.expandNodes;
    } else if (this.fromPage === 'native') {
      closeWith(() => callService('ServiceManager', 'personBack', [toRaw(node)]));
    } else {
      answerOpener(this.cbName, { ...node, cbModel: 'radioCb' });
    }
  }

  /** Opens or closes the branches at the top. */
  zhankai(): void {
    for (const node of this.nodes) if (node.expandNodes !== undefined) node.expandNodes = this.allClosed;
    this.allClosed = !this.allClosed;
  }

  searchKey(event: KeyboardEvent): void {
    if (event.key === 'Enter') void this.search();
  }

  clearKey(): void {
    this.key = '';
  }

  /** Shows the part of the tree that holds the key; all of it for an empty one. */
  async search(): Promise<void> {
    try {
      await ask(searchTree(currentWindow()?.url ?? '', this.key), (tree) => {
        if (tree) this.nodes = copyNodes(tree.nodes?.[0]?.nodes, !this.allClosed);
      });
    } catch {
      // The user has been told; the tree stays.
    }
  }
}
