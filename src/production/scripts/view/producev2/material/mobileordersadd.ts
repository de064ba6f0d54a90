import { editorScript } from '@/editor/editor-script';
import { orderPicking } from '@/production/order-picking';

editorScript({ form: orderPicking });
