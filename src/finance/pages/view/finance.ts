import { OlderList } from '@/finance/older-list';
import { openListPage } from '@/list/open';

openListPage(new OlderList());
