/** Trees to choose from: persons in their departments, warehouses, areas. */
import { titleHolds } from '@/document/titles';
import { valuesIn } from '@/fields/options';
import { clone } from '@/shell/clone';
import { postWithoutAsking } from '@/shell/consent';
import type { Field, NodeName, PageDocument } from '@/shell/page-document';

/** A node as the server sends it, with whatever else it carries. */
export interface TreeNode extends NodeName {
  text: string;
  /** Empty for what can be chosen. */
  nodes: TreeNode[];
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

const OLDER_PICKER = 'getattendancerecord_Psdk_sys_AutoCompleteHelperURLPage';

/** The tree of a document in which several can be chosen, or which hands a record to somebody. */
export function findStaffTree({ header, body }: PageDocument): Tree | undefined {
  if (body.source) return body.source.trees as Tree | undefined;
  const [first, second] = (body.bill?.groups ?? []).map(({ fields }) => fields as TreeField[]);
  const pagesign = header?.pagesign ?? '';
  if (second && !pagesign.includes(OLDER_PICKER)) return second[0]?.source?.trees as Tree | undefined;
  return first?.[pagesign.includes('departmenttree') ? 1 : 0]?.tree;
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

// Ticks: the leaves have them, and branches follow

export const isBranch = ({ nodes }: TreeNode) => nodes.length > 0;

export const leavesOf = (nodes: TreeNode[]): TreeNode[] =>
  nodes.flatMap((node) => (isBranch(node) ? leavesOf(node.nodes) : node));

export function tick(node: TreeNode, isWanted: boolean): void {
  for (const leaf of leavesOf([node])) leaf.nodeChecked = isWanted;
}

/** Ticks the leaves with these values, and no others. A server may write the same value as a number and as a text. */
export function tickValues(nodes: TreeNode[], values: readonly unknown[]): void {
  const chosen = new Set(values.map(String));
  for (const leaf of leavesOf(nodes)) leaf.nodeChecked = chosen.has(String(leaf.value));
}

/** Ticks these nodes with all that lies in them, and no others. */
export function tickNodes(nodes: TreeNode[], chosen: readonly NodeName[]): void {
  const isChosen = (node: TreeNode) =>
    chosen.some(({ id, value }) => id === node.id && String(value) === String(node.value));
  for (const node of nodes) {
    const isWanted = isChosen(node);
    if (isWanted || !isBranch(node)) tick(node, isWanted);
    else tickNodes(node.nodes, chosen);
  }
}

export const areAllTicked = (nodes: TreeNode[]): boolean =>
  nodes.length > 0 && nodes.every(({ nodeChecked }) => nodeChecked);

/** The values that are chosen when a document opens. */
export function currentValues({ defaultVal, value }: PageDocument): readonly unknown[] {
  const current = defaultVal || value;
  return Array.isArray(current) ? current : valuesIn(current);
}

/** Asks the server for the part of the tree in which a word is found. */
export async function searchTree(url: string, key: string): Promise<Tree | undefined> {
  const values = { b_f_sv_searchkey: key, __msgid: 'SearchTreeStore' };
  const answer = await postWithoutAsking(url, window.getParams(values, 'bill', 'init'), { unguarded: true });
  return (answer?.body?.bill?.groups?.[0]?.fields[0] as TreeField | undefined)?.tree;
}
