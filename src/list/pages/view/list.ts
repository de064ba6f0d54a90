import { ListPage } from '@/list/list-page';
import { openListPage } from '@/list/open';

openListPage(new ListPage());
