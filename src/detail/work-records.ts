/** How work on a project went: its stages, or what was done on a task, one below the other. */
import { titleHolds } from '@/document/titles';
import { textOf } from '@/cards/row-cards';
import { t } from '@/shell/language';
import type { Field, Group } from '@/shell/page-document';

export interface WorkButton {
  url: string;
  text: string;
}

type Datum = string | WorkButton;

/** One or two rows of the server's table: what was to be done, and how far it is. */
export type StageEntry = Datum[][];

function dataOf(row: Element): Datum[] {
  const cells = Array.from(row.querySelectorAll('td, th')).flatMap((cell): Datum[] => [
    (cell.textContent ?? '').trim(),
    ...Array.from(cell.querySelectorAll('input'), (input) => ({
      url: input.getAttribute('url') ?? '',
      text: input.getAttribute('value') ?? '',
    })),
  ]);
  const url = row.getAttribute('url');
  return url === null ? cells : [...cells, url];
}

export function stageEntries([first]: Field[]): StageEntry[] {
  const markup = new DOMParser().parseFromString(String(first?.text ?? ''), 'text/html');
  const rows = Array.from(markup.querySelector('table')?.querySelectorAll('tr') ?? [], dataOf);
  const filled = rows.filter(({ length }) => length);
  return filled.flatMap((_, place) => (place % 2 ? [] : [filled.slice(place, place + 2)]));
}

/** The rows of the list; the last cell says how much is done. */
export function workRows({ fields: [first, second] }: Group): string[][] {
  const list = second ? second.listview : first?.listview;
  return (list?.rows ?? []).map((row) => {
    const cells = row.map(textOf);
    const share = cells.pop() ?? '';
    return [...cells, share.replace(t('执行进度完成'), '').replace('执行进度完成', '')];
  });
}

/** What the page shows of either. */
export interface WorkStep {
  title: string;
  time: string;
  person: string;
  status?: string;
  /** Such as "80%". */
  progress?: string;
  url?: string;
  button?: WorkButton;
}

const textAt = (data: Datum[] | undefined, place: number) => {
  const datum = data?.[place];
  return typeof datum === 'string' ? datum : '';
};

export const isStageGroup = ({ caption, title }: Group) =>
  titleHolds(caption, '阶段执行') || titleHolds(title, '阶段执行');

export const stageSteps = (fields: Field[]): WorkStep[] =>
  stageEntries(fields).map(([what, how]) => {
    const button = how?.[3];
    return {
      title: textAt(what, 1),
      time: textAt(what, 2),
      person: textAt(what, 3),
      url: textAt(what, 4),
      ...(how && { status: textAt(how, 0), progress: textAt(how, 1) }),
      ...(typeof button === 'object' && { button }),
    };
  });

export const workSteps = (group: Group): WorkStep[] =>
  workRows(group).map((row) => ({
    title: row[1] ?? '',
    time: row[3] ?? '',
    person: row[5] ?? '',
    status: row[2] ?? '',
    progress: row[9] ?? '',
  }));
