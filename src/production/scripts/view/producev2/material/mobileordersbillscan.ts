import { scanScript } from '@/editor/editor-script';
import { scanInto } from '@/editor/scan-list';
import { MaterialScan } from '@/production/material-scans';

scanScript(scanInto(new MaterialScan(false)));
