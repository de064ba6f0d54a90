/** The stamps of cards, by which the view tells them apart. Of cards with the same one the later get a number too. */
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
