import { scanScript } from '@/editor/editor-script';
import { qualityScan } from '@/purchase/quality-scan';

scanScript(qualityScan());
