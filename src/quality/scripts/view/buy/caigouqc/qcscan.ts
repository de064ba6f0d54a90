import { scanScript } from '@/editor/editor-script';
import { qualitySourceScan } from '@/quality/goods-scan';

scanScript(qualitySourceScan());
