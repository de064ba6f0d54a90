/** Opens a page of a statistic. */
import type { Component } from 'vue';
import { openOwnPage } from '@/own-pages/open';
import { statisticsComponents } from './components';
import { bigNumberTransform, format } from './number-text';
import type { Statistic } from './statistic';

export function openStatistics(state: Statistic, view: Component, title = ''): void {
  openOwnPage(state, view, statisticsComponents);
  document.title = title;
  Object.assign(window, { bigNumberTransform, format });
}
