import { openHostPage } from '@/own-pages/open';
import { SubsidiaryComparison } from '@/statistics/subsidiaries';
import SubsidiariesView from '@/statistics/SubsidiariesView.vue';

openHostPage(new SubsidiaryComparison(), SubsidiariesView);
document.title = '子公司对比';
