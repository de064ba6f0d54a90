/*
 * Opens the warning list as a list page, passing no view.
 */
import { openListPage } from '@/list/open';
import { WarningList } from '@/stock/warning-list';

openListPage(new WarningList());
