import { openForm } from '@/editor/open-form';
import { ProductForm } from '@/quality/product-form';
import ProductView from '@/quality/ProductView.vue';

openForm(new ProductForm(), ProductView);
