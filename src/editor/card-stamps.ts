/** The stamps of cards, by which the view tells them apart. */
import { plainCell } from '@/document/cells';
import type { DetailCard } from '@/document/detail-rows';
import type { Cell } from '@/shell/page-document';

/** The number of the row, or else the moment at which its card was made. */
export function cardStamp(cells: Cell[], position: number): DetailCard['timeStamp'] {
  const number = plainCell(cells.find(plainCell));
  return number ? String(number) : `${Date.now()}${position}`;
}

/** Of cards with the same stamp, the later ones get a number too. */
export function distinctStamps(cards: readonly { timeStamp: string | number }[]): string[] {
  const stamps = cards.map(({ timeStamp }) => String(timeStamp));
  if (new Set(stamps).size === stamps.length) return stamps;
  const counts = new Map<string, number>();
  return stamps.map((given) => {
    let stamp = given;
    // The numbered stamp may be taken too: cards keep theirs when others are added.
    while (counts.has(stamp)) {
      const count = counts.get(given)!;
      counts.set(given, count + 1);
      stamp = `${given} ${count}`;
    }
    counts.set(stamp, 1);
    return stamp;
  });
}
