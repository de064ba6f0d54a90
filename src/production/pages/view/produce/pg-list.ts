import { openOwnPage } from '@/own-pages/open';
import { ProductTracking } from '@/production/tracking-lists';
import ProductTrackingView from '@/production/ProductTrackingView.vue';

openOwnPage(new ProductTracking(), ProductTrackingView);
