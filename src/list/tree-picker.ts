/** The page on which one item of a tree is chosen, for another page or for a native screen. */
import { toRaw } from 'vue';
import { answerOpener, closeWith, textAfter } from '@/frame/picker-answer';
import { t } from '@/shell/language';
import { callService } from '@/shell/native';
import { currentWindow } from '@/shell/surface';
import { copyNodes, findTree, type TreeNode } from './tree';
import { TreePage } from './tree-page';
import type TreeNodes from './TreeNodes.vue';

declare module 'vue' {
  interface GlobalComponents {
    'radiobox-treenode': typeof TreeNodes;
  }
}

/** Server pages whose trees have several roots, which are shown. In others only what lies below the root is. */
const severalRoots = ['gate_list.asp', 'area_list.asp', 'userList'];

export class TreePicker extends TreePage {
  fromPage = 'web';
  canSearch = false;

  show(): void {
    const view = currentWindow();
    window.__currwin = view;
    if (!view?.qvml) return;
    const { url = '', querystring, qvml } = view;
    const [, query = ''] = /\?(.*)/s.exec(url) ?? [];
    if (query.includes('fromPage')) this.fromPage = textAfter(query, 'fromPage');
    else this.cbName = textAfter(query, 'cbName');
    this.cbName = querystring?.cbName || this.cbName;

    const { nodes } = findTree(qvml) ?? {};
    const showsRoots = severalRoots.some((page) => qvml.url?.includes(page));
    this.nodes = copyNodes(showsRoots ? nodes : nodes?.[0]?.nodes);
    const isArea = querystring?.dbname === 'AreaId';
    const usual = url.includes('area_list.asp') ? '选择区域' : '选择人员';
    this.title = qvml.body.bill?.ui?.title || t(isArea ? '所在区域' : usual);
    this.canSearch = this.title === t('仓库选择');
    document.title = this.title;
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

  clearKey(): void {
    this.key = '';
  }
}
