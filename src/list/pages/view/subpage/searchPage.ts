import { SearchPage } from '@/list/search-page';
import SearchPageView from '@/list/SearchPage.vue';
import { mountPage } from '@/shell/page';
import { installShell } from '@/shell/shell';

installShell();
mountPage(new SearchPage(), SearchPageView).start();
