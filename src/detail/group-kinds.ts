/** How a group of the detail page is drawn: as cards, as steps, or as lines of fields. */
import { titleHolds } from '@/document/titles';
import { isSet } from '@/document/values';
import { isApprovalGroup } from '@/frame/approval-steps';
import { t } from '@/shell/language';
import type { Field, Group } from '@/shell/page-document';

export type GroupKind =
  | 'table'
  | 'phases'
  | 'lines'
  | 'product'
  | 'products'
  | 'traces'
  | 'replies'
  | 'work'
  | 'approvals'
  | 'processes'
  | 'list'
  | 'drawings'
  | 'fields';

export const groupTitle = ({ caption, title }: Group) => caption || title || '';

/** What stands over the group. */
export const heading = ({ caption, title }: Group) => title || caption || '';

/** The name under which the bar over the groups finds one. */
export const anchorOf = ({ title, dbname = '', id = '' }: Group): string => (title ? dbname : id || dbname);

/** Whether the title of the group stands over it. */
export const hasTitle = (group: Group): boolean =>
  Boolean(heading(group)) && group.fields.length > 0 && (!group.ui || isSet(group.ui.titlebarvisible));

/** The only field of the group is a list. */
export const isListViewGroup = ({ fields }: Group) =>
  fields.length === 1 && (fields[0]!.type || fields[0]!.uitype) === 'listview';

const isList = ({ uitype, type }: Field = {}) => uitype === 'listview' || type === 'listview';

/** Details that aren't products. */
const otherDetails = ['退货详情', '工资明细', '直接付款明细'];

export function isProductGroup(group: Group): boolean {
  const { dbname = '' } = group;
  const caption = groupTitle(group);
  const isNamed = (...words: string[]) => words.some((word) => caption === t(word));
  if (dbname === 'groupBXList') return true;
  if (dbname === 'RectificationDetail') return false;
  if (caption.toLowerCase().includes(t('明细').toLowerCase()) && !isNamed(...otherDetails)) return true;
  if (isNamed('产品信息', '产品质检信息')) return true;
  return Boolean(dbname) && (dbname === 'constructionMaterialGroup' || isNamed('所需物料'));
}

/** Pages about products alone, on which their lines say everything. */
const isProductPage = (title: string) =>
  ['收货明细', '退料明细', '产品明细'].some((word) => title.includes(t(word))) ||
  ['预购明细', '所需物料'].some((word) => title === t(word));

export function groupKind(group: Group, pageTitle = ''): GroupKind {
  const { dbname = '', fields } = group;
  const [first] = fields as (Field & { istable?: unknown })[];
  if (isSet(first?.istable)) return 'table';
  if (dbname === 'projectStage') return 'phases';
  if (isProductGroup(group)) {
    if (isProductPage(pageTitle)) return 'products';
    return isList(first) ? 'lines' : 'product';
  }
  if (dbname.includes('groupTab')) return 'traces';
  const isNamed = (word: string) => titleHolds(group.caption, word) || titleHolds(group.title, word);
  if (isNamed('洽谈进展')) return 'replies';
  if (isNamed('阶段执行') || isNamed('工作记录')) return 'work';
  if (isApprovalGroup(group)) return 'approvals';
  if (isListViewGroup(group)) return dbname === 'workflow3' ? 'processes' : 'list';
  return titleHolds(group.caption, '设计图纸') ? 'drawings' : 'fields';
}
