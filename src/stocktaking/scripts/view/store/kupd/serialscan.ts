import { privateScript } from '@/shell/private-script';
import { serialScan } from '@/stocktaking/serial-scan';

privateScript(serialScan());
