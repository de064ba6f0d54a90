import { startEntryPage } from '@/home/entry-page';
import { installShell } from '@/shell/shell';

installShell();
startEntryPage();
