/** The second view of the schedule home: plans by how important and how urgent they are. */
import { markRaw } from 'vue';
import { recordMarkup } from '@/fields/server-markup';
import { plainEnvelope } from '@/frame/plain-envelope';
import { refuseAnswer } from '@/own-pages/service';
import { applicationRoot } from '@/shell/addresses';
import { latest } from '@/shell/latest';
import { planStatus, type PlanStatus } from './plan-status';
import { CalendarView } from './schedule-home-calendar';
import type { TimeEntry } from './schedule-home-views';

/** From 0, neither important nor urgent, to 3, both. */
export type Quadrant = 0 | 1 | 2 | 3;

interface QuadrantItem {
  /** The plan's text, also as markup. */
  intro?: string | null;
  status?: string;
  dates?: string;
}

interface QuadrantPlan {
  text: string;
  dates: string;
  status?: PlanStatus;
}

const quadrants: Quadrant[] = [3, 2, 1, 0];

const readItem = ({ intro, status, dates }: QuadrantItem): QuadrantPlan => ({
  text: recordMarkup(intro ?? ''),
  dates: dates ?? '',
  status: planStatus(status),
});

export abstract class QuadrantView extends CalendarView {
  siObj: Record<`arr${Quadrant}`, QuadrantPlan[]> = { arr3: [], arr2: [], arr1: [], arr0: [] };
  isBig = false;
  /** The one that was enlarged last. */
  bigOne: Quadrant = 3;
  private readonly askQuadrant = latest();

  siData(time: TimeEntry): void {
    for (const quadrant of quadrants) this.loadQuadrant(time, quadrant);
  }

  private loadQuadrant({ id, url }: TimeEntry, quadrant: Quadrant): void {
    const values = { time: id, level: String(quadrant + 1), pageCount: '20', pageIndex: '1' };
    const question = this.request<QuadrantItem[]>(applicationRoot() + url, plainEnvelope(values));
    const take = (items: QuadrantItem[]) => {
      if (!Array.isArray(items)) refuseAnswer(items);
      this.siObj[`arr${quadrant}`] = markRaw(items.map(readItem));
    };
    // The user has been told of a failure by then.
    this.askQuadrant(question, take, quadrant).catch(console.warn);
  }

  /** Enlarges a quadrant, or shows all four again. */
  bigAll(quadrant: Quadrant): void {
    const { time } = this;
    this.isBig = !this.isBig;
    this.bigOne = quadrant;
    if (!time) return;
    if (this.isBig) this.loadQuadrant(time, quadrant);
    else this.siData(time);
  }

  /** What of a view is shown. */
  protected abstract get time(): TimeEntry | undefined;
}
