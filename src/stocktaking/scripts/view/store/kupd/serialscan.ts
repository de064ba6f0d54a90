import { scanScript } from '@/editor/editor-script';
import { serialScan } from '@/stocktaking/serial-scan';

scanScript(serialScan());
