import { listScript } from '@/cards/list-script';
import { receivables } from '@/finance/receivables';

listScript(receivables);
