/** What only some charts use of the library: lines, legends, titles, patterns, and labels that make room. */
import { LineChart } from 'echarts/charts';
import { AriaComponent, LegendPlainComponent, TitleComponent } from 'echarts/components';
import { use } from 'echarts/core';
import { LabelLayout } from 'echarts/features';

export const addExtras = () =>
  use([LineChart, AriaComponent, LegendPlainComponent, TitleComponent, LabelLayout]);
