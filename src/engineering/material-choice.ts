/**
 * The material that is still to be taken out for a project, to be ticked. The first tab shows it below the tasks that need
 * it, the others show it by itself.
 */
import type { ListCard } from '@/cards/card';
import type { CardRule, Step } from '@/cards/card-rules';
import { hidden, line, markupLink, picture, textIn, title } from '@/cards/card-steps';
import type { ListAnswer } from '@/cards/list-script';
import { PhaseTree } from '@/cards/phase-tree';
import { rowCards } from '@/cards/row-cards';
import type { ListPage } from '@/list/list-page';
import type { ListView } from '@/shell/page-document';

const taskRules: CardRule[] = [[{ column: 'title' }, markupLink, title]];

const materialRules: CardRule[] = [
  [{ caption: '产品图片' }, picture],
  [{ column: ['title', 'cptitle'] }, title],
  [{}, markupLink, line],
];

const stock: Step = ({ item, column }) =>
  void (item.text = Bill.FormatDecimalStr(column ?? {}, textIn(item) || 0));

const rulesBelowTask: CardRule[] = [
  [{ column: 'cptitle' }, hidden],
  [{ column: 'StoreNum' }, stock],
  ...materialRules,
];

const unticked = (card: ListCard, more: Partial<ListCard> = {}): ListCard =>
  Object.assign(card, more, { checked: false });

type Key = ListCard['parentId'];

/** A task with all that lies below it, whatever its level. */
function taskCards(list: ListView, page: ListPage): ListCard[] {
  const { headers, rows = [] } = list;
  const columns = headers.map(({ dbname }) => dbname);
  const id = columns.lastIndexOf('id');
  const parent = columns.lastIndexOf('ParentId');
  if (id < 0 || parent < 0) return [];
  const tree = new PhaseTree(rows, id, parent);
  const others = new PhaseTree(
    rows.filter((row) => !tree.isTop(row)),
    id,
    parent,
  );
  return rowCards(list, tree.tops, taskRules, page).map((task) => {
    const { row } = task.sourceData;
    const material = rowCards(list, others.below(row), rulesBelowTask, page);
    const childs = material.map((card) =>
      unticked(card, { isLevel: true, parentId: card.sourceData.row[parent] as Key }),
    );
    return unticked(task, { isLevel: true, parentId: row[id] as Key, childs });
  });
}

type MakeToTick = (list: ListView, page: ListPage) => ListCard[] | undefined;

/** Shows cards to tick. Where none are made, they stay as they are. */
export const showToTick =
  (make: MakeToTick) =>
  (answer: ListAnswer, page: ListPage): void => {
    const list = answer as ListView;
    page.showListItemCheck = true;
    page.page = list.page ?? page.page;
    page.list = make(list, page) ?? page.list;
  };

export const rowsToTick =
  (rules: readonly CardRule[]): MakeToTick =>
  (list, page) =>
    list.rows && rowCards(list, list.rows, rules, page).map((card) => unticked(card));

const byItself = rowsToTick(materialRules);

export const showMaterial = showToTick((list, page) =>
  Number(page.groupIndex) === 0 ? taskCards(list, page) : byItself(list, page),
);
