import { detailScript } from '@/detail/hooks';
import { reportDetails } from '@/production/report-details';

detailScript(reportDetails());
