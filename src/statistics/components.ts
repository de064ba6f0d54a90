/** The widgets of statistics, under global names. */
import HorChart from './HorChart.vue';
import PieChart from './PieChart.vue';
import ProgBar from './ProgBar.vue';
import RankingList from './RankingList.vue';
import TabZu from './TabZu.vue';
import VerChart from './VerChart.vue';

/**
 * The keys are the tags that templates write, so renaming one breaks the pages that use it.
 */
export const statisticsComponents = {
  'hor-chart': HorChart,
  'ver-chart': VerChart,
  'pie-chart': PieChart,
  'ranking-list': RankingList,
  'tab-zu': TabZu,
  'prog-bar': ProgBar,
};

type StatisticsComponents = typeof statisticsComponents;

declare module 'vue' {
  // Merges into Vue's own interface, so templates are type-checked against the list above without
  // a second one.
  interface GlobalComponents extends StatisticsComponents {}
}
