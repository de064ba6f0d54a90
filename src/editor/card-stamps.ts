/** The stamps of cards, by which the view tells them apart. Of cards with the same one the later get a number too. */
export function distinctStamps(cards: readonly { timeStamp: string | number }[]): string[] {
  const counts = new Map<string, number>();
  return cards.map(({ timeStamp }) => {
    const given = String(timeStamp);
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
