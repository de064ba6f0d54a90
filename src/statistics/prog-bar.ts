/** Where the handle of a progress bar stands, and what that means for the bar. */
const HANDLE = 15;

const percent = (part: number, whole: number) => `${((part / whole) * 100).toFixed(2)}%`;

/** The left edge of the handle at a percentage, on a bar of so many px. */
export function handlePlace(percentage: string, width: number): string {
  const place = Number.parseFloat(percentage) - Number(((HANDLE / width) * 100).toFixed(2));
  return `${Math.min(100, Math.max(0, place))}%`;
}

/** The handle has been moved until its left edge is so many px from the start of the bar. */
export function moveHandle(left: number, width: number): { handle: string; shown: string } {
  const place = Math.min(width - HANDLE, Math.max(0, left));
  return { handle: percent(place, width), shown: percent(place + HANDLE, width) };
}
