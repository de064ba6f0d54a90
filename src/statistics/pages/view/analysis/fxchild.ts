import { openOwnPage } from '@/own-pages/open';
import { SubsidiaryComparison } from '@/statistics/subsidiaries';
import SubsidiariesView from '@/statistics/SubsidiariesView.vue';

openOwnPage(new SubsidiaryComparison(), SubsidiariesView);
document.title = '子公司对比';
