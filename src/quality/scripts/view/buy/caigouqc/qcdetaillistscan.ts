import { scanScript } from '@/editor/editor-script';
import { qualityScan } from '@/quality/goods-scan';

scanScript(qualityScan());
