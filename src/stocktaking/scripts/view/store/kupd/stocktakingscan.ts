import { scanScript } from '@/editor/editor-script';
import { countScan } from '@/stocktaking/count-scan';

scanScript(countScan());
