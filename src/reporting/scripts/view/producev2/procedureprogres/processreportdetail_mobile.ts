import { detailScript } from '@/detail/hooks';
import { reportDetails } from '@/reporting/report-details';

detailScript(reportDetails());
