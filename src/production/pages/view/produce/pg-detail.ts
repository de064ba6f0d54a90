import { openOwnPage } from '@/own-pages/open';
import { DispatchTracking } from '@/production/tracking-lists';
import DispatchTrackingView from '@/production/DispatchTrackingView.vue';

openOwnPage(new DispatchTracking(), DispatchTrackingView);
