/** The phases of a project in a list: a card for each at the top, with those of all phases below it. */
import { toRaw } from 'vue';
import type { ListCard } from '@/cards/card';
import type { CardHost } from '@/cards/card-host';
import type { CardRule, Placing, Step } from '@/cards/card-rules';
import { elementsIn, hidden, line, status, textIn, title, withZero } from '@/cards/card-steps';
import type { ListAnswer } from '@/cards/list-script';
import { openedPage, phaseButtons, phasePage, progressIn } from '@/cards/phase-cells';
import { PhaseTree } from '@/cards/phase-tree';
import { rowCards, textOf } from '@/cards/row-cards';
import type { ListView } from '@/shell/page-document';
import { isFilled, withColumnPlaces } from './task-cards';

type Row = readonly unknown[];

const link: Step = ({ item }) => {
  if (!textIn(item).includes('app.OpenUrl(')) return;
  Object.assign(item, { url: openedPage(elementsIn(textIn(item), 'body > *')[0]), isFromText: true });
};

/** A number with the unit of its column. Those that name another column stay away. */
const inUnit: Step = ({ item, column }) => {
  const unit = column?.unit;
  if (!column || !unit || unit.includes('@')) return;
  item.text = `${withColumnPlaces(textIn(item), column)} ${unit}`;
};

/** A line opens the address of its link, which begins at the application's root. Its words open nothing by themselves. */
const words: Step = ({ item }) => {
  const links = item.url ? elementsIn(textIn(item), '[onclick]') : [];
  for (const element of links) element.removeAttribute('onclick');
  if (links[0]) item.text = links[0].ownerDocument.body.innerHTML;
};

/** Where the progress stands in lists that don't name its column. */
const PROGRESS = 7;

/** The note of this column stands behind the progress, which comes from another one. */
const progress: Step = ({ card, item, cell }) => {
  const named = cell('ExecutionProgress');
  const share = textOf(named === undefined ? card.sourceData.row[PROGRESS] : named);
  return card.fields.push({ ...item, uitype: 'progress', ...progressIn(share) }) > 0;
};

export function stageCards(answer: ListAnswer, page: CardHost): void {
  const list = toRaw(answer) as ListView;
  const names = list.headers?.map(({ dbname }) => dbname) ?? [];
  const [id, parent] = ['Id', 'ParentID'].map((name) => names.lastIndexOf(name)) as [number, number];
  page.page = list.page ?? page.page;
  page.list = [];
  if (!list.rows?.length || id < 0 || parent < 0) return;

  const tree = new PhaseTree(list.rows, id, parent);
  const hasPhases = (row: Row) => tree.hasNumberedPhases(row);
  const isParent = ({ card }: Placing) => hasPhases(card.sourceData.row);
  const buttons: Step = ({ card, item }) => {
    const made = phaseButtons(textIn(item).replace('button:', ''), card.sourceData.row, id);
    card.buttons = made.map((button) => ({ caption: item.caption, ...button }));
    return true;
  };
  const rules: CardRule[] = [
    [{}, withZero],
    [{ column: ['PhaseName', 'ExecutorName'] }, title],
    [{ column: 'ProjectPhaseStatus' }, status],
    [{ column: ['ProjectBillType', 'EstimatedConstruction'], when: isParent }, hidden],
    [{ column: 'ProjectBillType', when: (placing) => !isFilled(placing) }, hidden],
    [{ column: 'btnCol' }, buttons],
    [{ column: 'During' }, progress],
    [{}, link, words, inUnit, line],
  ];
  const rulesBelow: CardRule[] = [[{ column: 'ProjectName' }, hidden], ...rules];

  const address = names.lastIndexOf('LinkUrl');
  const cardsOf = (rows: Row[], rules: CardRule[]): ListCard[] => {
    const cards = rowCards(list, rows, rules, page);
    // What has phases of its own has no page.
    for (const { sourceData } of cards) {
      const { row } = sourceData;
      const url = hasPhases(row) ? '' : phasePage(textOf(row[address]), page.qvml?.header.virpath);
      Object.assign(sourceData, { url, hasPower: true });
    }
    return cards;
  };

  const cards = cardsOf(tree.tops, rules);
  cards.forEach((card, place) => {
    const below = tree.below(tree.tops[place]!);
    if (!below.length) return;
    card.childs = cardsOf(below, rulesBelow);
    card.childs.forEach((child, at) => (child.levelText = tree.numberOf(below[at]!)));
  });
  page.list = cards;
}
