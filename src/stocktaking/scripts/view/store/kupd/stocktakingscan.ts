import { privateScript } from '@/shell/private-script';
import { countScan } from '@/stocktaking/count-scan';

privateScript(countScan());
