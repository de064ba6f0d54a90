import { listScript } from '@/cards/list-script';
import { acceptanceBills } from '@/finance/acceptance-script';

listScript(acceptanceBills);
