/** The stamp that shows how far the approval of a document or a request has come, in Chinese and in English. */
const stamps: [statuses: string[], picture: string, english: string][] = [
  [['未审批', '未处理'], 'icon_pending_approval', 'unapproved-en'],
  [['审批中'], 'icon_in_approval', 'icon_in_approval_en'],
  [['审批通过'], 'icon_passed', 'approved-en'],
  [['审批未通过'], 'icon_not_appeal', 'icon_not_appeal_en'],
  [['部分归档'], 'icon_archived_part', 'icon_archived_part_en'],
  [['已归档'], 'icon_archived', 'icon_archived_en'],
  [['无需审批'], 'icon_no_approval_required', 'icon_no_approval_required_en'],
  [['待审批'], 'icon_attendance_pending_approval', 'icon_attendance_pending_approval_en'],
];

/** Counts from 1; 0 for a status without a stamp. */
export const stampOf = (status: string): number =>
  stamps.findIndex(([statuses]) => statuses.includes(window.loadChineseWord(status.trim()))) + 1;

export function stampPicture(stamp: number, language: string): string {
  const [, picture, english] = stamps[stamp - 1] ?? stamps[0]!;
  return `img/${language === 'en' ? english : picture}.png`;
}
