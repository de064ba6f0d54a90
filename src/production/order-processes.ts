/** The processes of a production order, step by step, with what has been done of each. */
import { cellContent } from '@/document/cells';
import type { Group } from '@/shell/page-document';
import { OrderPage } from './order-pages';
import { shareOf } from './tracking';

interface Figure {
  caption: string;
  text: string;
}

interface ProcessStep {
  title: string;
  /** What stands beside the title. */
  head: Figure;
  /** The same in percent, where it is a percentage. */
  share?: number;
  figures: Figure[];
}

/** The cells of a row: its name, and what follows it. A caption stands one place before its cell. */
const NAME = 2;
const FIGURES = [3, 4, 5, 6, 7, 8, 9];

function processSteps({ fields: [field] }: Group): ProcessStep[] {
  const { rows, vheaders } = field?.listview ?? {};
  const captions = vheaders?.[0] ?? [];
  return (rows ?? []).map((row) => {
    const text = (place: number) => String(cellContent(row[place]).text ?? '');
    const [head, ...figures] = FIGURES.map((place) => ({
      caption: captions[place - 1]?.text ?? '',
      text: text(place),
    }));
    const share = head!.text.endsWith('%') ? shareOf(head!.text.slice(0, -1), 100) : undefined;
    return { title: text(NAME), head: head!, share, figures };
  });
}

export class OrderProcesses extends OrderPage {
  get groups() {
    return (this.bill.groups ?? []).map((group) => ({
      title: group.title,
      steps: processSteps(group),
    }));
  }
}
