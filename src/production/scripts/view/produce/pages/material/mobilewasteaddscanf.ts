import { scanScript } from '@/editor/editor-script';
import { leftOverScan } from '@/production/material-scans';

scanScript(leftOverScan());
