import { editorScript } from '@/editor/editor-script';
import { orderForm } from '@/purchase/order-form';

editorScript(orderForm());
