import { scanScript } from '@/editor/editor-script';
import { surplusSearch } from '@/production/material-scans';

scanScript(surplusSearch());
