/** How far a plan has come. Calendar, lists and the pages of plans show it in the same colours. */
import './plan-status.css';
import { t } from '@/shell/language';

const statuses = { 已完成: 'done', 待完成: 'pending', 已延误: 'delayed' } as const;
export type PlanStatus = (typeof statuses)[keyof typeof statuses];

/** The status that a text of the server names: with "plan-" before it, a class that sets `--status`, its colour. */
export function planStatus(text: unknown): PlanStatus | undefined {
  const word = (Object.keys(statuses) as (keyof typeof statuses)[]).find((word) => t(word) === text);
  return word && statuses[word];
}
