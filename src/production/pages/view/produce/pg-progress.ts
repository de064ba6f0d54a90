import { openOwnPage } from '@/own-pages/open';
import { DispatchProgress } from '@/production/dispatch-progress';
import DispatchProgressView from '@/production/DispatchProgressView.vue';

openOwnPage(new DispatchProgress(), DispatchProgressView);
