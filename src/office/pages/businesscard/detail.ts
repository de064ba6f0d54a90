import { StaffDetail } from '@/office/staff-detail';
import StaffDetailView from '@/office/StaffDetailView.vue';
import { openOwnPage } from '@/own-pages/open';
import { beginBeforeScript } from '@/shell/start';

openOwnPage(new StaffDetail(), StaffDetailView);
beginBeforeScript();
