import { StaffDetail } from '@/office/staff-detail';
import StaffDetailView from '@/office/StaffDetailView.vue';
import { openOwnPage } from '@/own-pages/open';

openOwnPage(new StaffDetail(), StaffDetailView);
