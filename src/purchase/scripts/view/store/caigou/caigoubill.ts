import { orderForm } from '@/purchase/order-form';
import { privateScript } from '@/shell/private-script';

privateScript(orderForm());
