import { installDocumentHelpers } from '@/document/document';
import { openOwnPage } from '@/own-pages/open';
import { OrderProcesses } from '@/production/order-processes';
import OrderProcessesView from '@/production/OrderProcessesView.vue';

openOwnPage(new OrderProcesses(), OrderProcessesView);
installDocumentHelpers();
