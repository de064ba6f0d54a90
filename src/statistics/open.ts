/** Opens a page of a statistic. */
import { openOwnPage } from '@/own-pages/open';
import { statisticsComponents } from './components';
import { bigNumberTransform, format } from './number-text';
import type { StatisticsPage } from './statistics-page';
import StatisticsView from './StatisticsView.vue';

export function openStatistics(state: StatisticsPage, title = ''): void {
  openOwnPage(state, StatisticsView, statisticsComponents);
  document.title = title;
  Object.assign(window, { bigNumberTransform, format });
}
