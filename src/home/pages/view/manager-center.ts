import { ManagerHome } from '@/home/manager-home';
import ManagerHomeView from '@/home/ManagerHome.vue';
import { mountPage } from '@/shell/page';
import { installShell } from '@/shell/shell';

installShell();
mountPage(new ManagerHome(), ManagerHomeView).start();
