/** Trees to choose from: persons in their departments, warehouses, areas. */
import { titleHolds } from '@/document/titles';
import { clone } from '@/shell/clone';
import type { Field, PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';

/** A node as the server sends it, with whatever else it carries. */
export interface TreeNode {
  text: string;
  value: string | number;
  /** Empty for what can be chosen. */
  nodes: TreeNode[];
  id?: string | number;
  /** How much the server has found in it. */
  nodescount?: string | number;
  /** Whether a branch is open; only branches have it. */
  expandNodes?: boolean;
  /** Whether it is ticked, where several can be chosen: a branch is when all that lies in it is. */
  nodeChecked?: boolean;
  /** The places on the way to it, such as "2-0-3". */
  nodeIndex?: string;
}

export interface Tree {
  nodes?: TreeNode[] | null;
}

export type TreeField = Field & { tree?: Tree };

/** The tree of a document that is there to choose from; the place depends on the kind of document. */
export function findTree({ body }: PageDocument): Tree | undefined {
  if (body.source) return body.source.trees as Tree | undefined;
  const {
    ui,
    groups = [],
    leftpage,
  } = (body.bill ?? {}) as typeof body.bill & { leftpage?: { tree?: Tree } };
  const [first, second] = groups.map(({ fields }) => fields as TreeField[]);
  const isDepartment = titleHolds(ui?.title, '所属部门');
  if (isDepartment || titleHolds(ui?.title, '选择') || ui?.title === 'Personnel Selection') {
    return leftpage?.tree ?? first?.[isDepartment ? 1 : 0]?.tree;
  }
  return second?.[0]?.source?.trees as Tree | undefined;
}

/** A copy of the nodes, with all branches open or closed. */
export function copyNodes(nodes?: TreeNode[] | null, isOpen = false): TreeNode[] {
  const copy = clone(nodes ?? []);
  const setUp = (node: TreeNode) => {
    node.nodes ??= [];
    if (node.nodes.length) node.expandNodes = isOpen;
    node.nodes.forEach(setUp);
  };
  copy.forEach(setUp);
  return copy;
}

/** Asks the server for the part of the tree in which a word is found. */
export async function searchTree(url: string, key: string): Promise<Tree | undefined> {
  const values = { b_f_sv_searchkey: key, __msgid: 'SearchTreeStore' };
  const answer = await post(url, window.getParams(values, 'bill', 'init'), { unguarded: true });
  return (answer?.body?.bill?.groups?.[0]?.fields[0] as TreeField | undefined)?.tree;
}
