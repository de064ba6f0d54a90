/** The phases of a project, as cards: what is to be done, by whom, how far it is, and what can be done about it. */
import type { CardItem } from '@/cards/card';
import { openedPage, phaseButtons, phasePage, progressIn } from '@/cards/phase-cells';
import { PhaseTree } from '@/cards/phase-tree';
import { textOf } from '@/cards/row-cards';
import type { Field, ListView } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';

export interface PhaseLine {
  title: string;
  /** Of a progress, a note behind the number, as markup. */
  text: string;
  type: 'text' | 'progress';
  /** How much of the bar is filled, in percent, and the number beside it, which may be higher. */
  progress?: number;
  progressText?: number;
}

export interface PhaseCard {
  parentId: unknown;
  header: { title?: string; subText?: string; url?: string; level?: string };
  content: PhaseLine[];
  statusButtons: { statusObj: { title?: string; text?: string; type?: 'state' }; buttons: CardItem[] };
  /** All phases below one at the top. */
  childLevel: PhaseCard[];
  cardClickEvent: { url: string };
}

type Row = readonly unknown[];

/** What the card of a phase is made of. */
interface Phase {
  card: PhaseCard;
  /** The caption of the column, its unit, and the text of the cell. */
  caption: string;
  unit: string;
  text: string;
  tree: PhaseTree;
  row: Row;
  /** The text of a further column. */
  textIn(column: string): string;
  /** Where the identifiers of the rows stand. */
  id: number;
}

const addText = ({ card, caption }: Phase, text: string) =>
  void card.content.push({ title: caption, text, type: 'text' });

/** What each column adds to the card. Columns that aren't here aren't shown. */
const columns: Record<string, ((phase: Phase) => void) | undefined> = {
  PhaseName: ({ card, text }) => void Object.assign(card.header, nameOf(text)),
  ExecutorName: ({ card, text }) => void (card.header.subText = text),
  ProjectBillType(phase) {
    if (phase.text && !phase.tree.hasPhases(phase.row)) addText(phase, phase.text);
  },
  EstimatedConstruction(phase) {
    if (!phase.tree.hasPhases(phase.row)) addText(phase, `${phase.text} ${phase.unit}`);
  },
  EstimatedStartTime(phase) {
    if (!phase.tree.isTop(phase.row)) addText(phase, phase.text);
  },
  ExecutionProgress({ card, caption, text }) {
    if (text) card.content.push({ title: caption, type: 'progress', ...progressOf(text) });
  },
  ProjectPhaseStatus({ card, caption, text }) {
    card.statusButtons.statusObj = { title: caption, text, type: 'state' };
  },
  btnCol({ card, text, textIn, row, id }) {
    if (text) card.statusButtons.buttons = phaseButtons(textIn('MobileButton'), row, id);
  },
};

/** A name may be a link to the phase's own page, written for the desktop client. */
function nameOf(name: string): PhaseCard['header'] {
  const isCall = name.includes('app.OpenUrl(');
  if (!isCall && !name.includes('<a href=')) return { title: name };
  const { body } = new DOMParser().parseFromString(name, 'text/html');
  const link = body.firstElementChild;
  const title = body.textContent ?? '';
  if (!isCall) return { title, url: link?.getAttribute('href') ?? undefined };
  return { title, url: openedPage(link) };
}

/** The number may have a remark behind it: "50% <span>two days ahead</span>". */
function progressOf(text: string): Omit<PhaseLine, 'title' | 'type'> {
  const [share = '', note] = text.split(' <');
  return { text: note ? ` <${note}` : '', ...progressIn(share) };
}

export function phaseCards({ listview }: Field = {}): PhaseCard[] {
  if (!listview?.rows?.length) return [];
  const places = new Map(listview.headers.map(({ dbname }, place) => [dbname, place]));
  const id = places.get('Id');
  const parent = places.get('ParentID');
  if (id === undefined || parent === undefined) return [];
  const tree = new PhaseTree(listview.rows, id, parent);
  const cardOf = phaseReader(listview, places, tree, id);
  return tree.tops.map((top) => ({
    ...cardOf(top),
    childLevel: tree.below(top).map((row) => {
      const card = cardOf(row);
      card.header.level = tree.numberOf(row);
      return card;
    }),
  }));
}

function phaseReader(
  { headers, vheaders }: ListView,
  places: Map<string | undefined, number>,
  tree: PhaseTree,
  id: number,
): (row: Row) => PhaseCard {
  const captions = vheaders?.[0] ?? [];
  const link = headers[id]?.mobileui?.linkurl?.replace('@', '');
  const { virpath } = windowDocument()?.header ?? {};

  return (row) => {
    const textIn = (column = '') => textOf(row[places.get(column) ?? -1]);
    const card: PhaseCard = {
      parentId: row[id],
      header: {},
      content: [],
      statusButtons: { statusObj: {}, buttons: [] },
      childLevel: [],
      cardClickEvent: { url: phasePage(textIn(link), virpath) },
    };
    for (const { text: caption = '', colindex } of captions) {
      const { dbname = '', unit = '' } = headers[colindex] ?? {};
      columns[dbname]?.({ card, caption, unit, text: textOf(row[colindex]), tree, row, textIn, id });
    }
    return card;
  };
}
