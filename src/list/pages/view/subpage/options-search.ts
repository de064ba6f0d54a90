import { OptionSearch } from '@/list/option-search';
import OptionSearchView from '@/list/OptionSearch.vue';
import { mountPage } from '@/shell/page';
import { installShell } from '@/shell/shell';

installShell();
mountPage(new OptionSearch(), OptionSearchView).start();
