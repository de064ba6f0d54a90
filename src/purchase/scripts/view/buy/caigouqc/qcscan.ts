import { scanScript } from '@/editor/editor-script';
import { qualitySourceScan } from '@/purchase/quality-scan';

scanScript(qualitySourceScan());
