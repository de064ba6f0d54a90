import { editorScript } from '@/editor/editor-script';
import { orderScript } from '@/reporting/order-script';

editorScript(orderScript());
