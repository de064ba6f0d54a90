import { openOwnPage } from '@/own-pages/open';
import { beginBeforeScript } from '@/shell/start';
import { SubsidiaryComparison } from '@/statistics/subsidiaries';
import SubsidiariesView from '@/statistics/SubsidiariesView.vue';

openOwnPage(new SubsidiaryComparison(), SubsidiariesView);
beginBeforeScript();
document.title = '子公司对比';
