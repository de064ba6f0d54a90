/** The stamp that shows how far an approval has come, or a move of stock. */
const stamps: [status: string, picture: string][] = [
  ['待审批', 'pending-approval'],
  ['审批中', 'under-approval'],
  ['审批通过', 'approved'],
  ['审批未通过', 'unapproved'],
  ['调拨完毕', 'icon-diaobo-finish'],
  ['已调出，在途中', 'icon-retrieved-in-transit'],
  ['审批已通过', 'icon-approved'],
];

/** Counts from 1; 0 for a status without a stamp. */
export const stampState = (status: string) =>
  stamps.findIndex(([word]) => word === window.loadChineseWord(status)) + 1;

export function stampPicture(state: number, language: string): string | undefined {
  const [, name] = stamps[state - 1] ?? [];
  return name && `../assets/img/icons/${name}${language === 'en' ? '-en' : ''}.png`;
}
