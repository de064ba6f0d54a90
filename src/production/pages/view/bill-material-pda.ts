import { openMaterialCheck } from '@/production/open-material-check';

openMaterialCheck();
