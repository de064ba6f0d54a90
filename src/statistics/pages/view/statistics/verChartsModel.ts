import { openModel, PeriodSample } from '@/statistics/samples';
import { contractTabs, dataObj } from '@/statistics/samples-data';
import SamplesPeriods from '@/statistics/SamplesPeriods.vue';

openModel(new PeriodSample(), SamplesPeriods, '合同合计金额统计', dataObj('合同金额统计', contractTabs));
