import { installDocumentHelpers } from '@/document/document';
import { openOwnPage } from '@/own-pages/open';
import { OrderProgress } from '@/production/order-progress';
import OrderProgressView from '@/production/OrderProgressView.vue';

openOwnPage(new OrderProgress(), OrderProgressView);
installDocumentHelpers();
