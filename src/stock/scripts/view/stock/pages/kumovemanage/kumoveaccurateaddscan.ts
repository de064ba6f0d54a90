import { scanScript } from '@/editor/editor-script';
import { fromWarehouse, moveScan } from '@/stock/move-scan';

scanScript(moveScan(fromWarehouse));
