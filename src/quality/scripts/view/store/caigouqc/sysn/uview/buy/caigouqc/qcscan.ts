import { scanScript } from '@/editor/editor-script';
import { titledSourceScan } from '@/quality/goods-scan';

scanScript(titledSourceScan());
