import type { Field } from '../../src/shell/page-document.ts';
import type { Company } from '../company/company.ts';
import { form } from './answers.ts';
import type { Page } from './page.ts';

export interface TreeNode {
  /** What kind of thing it is, where a tree has several. */
  id?: string;
  text: string;
  value: number;
  /** Empty for what can be chosen. */
  nodes: TreeNode[];
}

export const leaf = (value: number, text: string): TreeNode => ({ value, text, nodes: [] });

/** Keeps what holds the key, with the branches that lead there. */
function search(nodes: TreeNode[], key: string): TreeNode[] {
  return nodes.flatMap((node) => {
    if (node.text.includes(key)) return [node];
    const found = search(node.nodes, key);
    return found.length ? [{ ...node, nodes: found }] : [];
  });
}

/** A picker of one item from a tree, or of several. Its title must say that something is chosen: the client goes by that. */
export const treePage =
  (title: string, nodes: (company: Company) => TreeNode[], several = false): Page =>
  (request) => {
    const root = {
      text: request.company.title,
      value: 0,
      nodes: search(nodes(request.company), request.text('b_f_sv_searchkey')),
    };
    const field: Field & { geteuitype?: string; tree: object } = {
      dbname: 'tree',
      uitype: 'treeview',
      ...(!several && { geteuitype: 'radio' }),
      tree: { nodes: [root] },
    };
    return form(request, { title, groups: [{ dbname: 'base', visible: true, fields: [field] }] });
  };
