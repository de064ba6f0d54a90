import { editorScript } from '@/editor/editor-script';
import { materialCheckScan } from '@/production/material-check-scan';

editorScript(materialCheckScan());
