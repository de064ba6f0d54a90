import { scanScript } from '@/editor/editor-script';
import { forApplication, moveScan } from '@/stock/move-scan';

scanScript(moveScan(forApplication));
