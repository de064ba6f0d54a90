import { openOwnPage } from '@/own-pages/open';
import { TrackingHome } from '@/production/tracking-home';
import TrackingHomeView from '@/production/TrackingHomeView.vue';

openOwnPage(new TrackingHome(), TrackingHomeView);
