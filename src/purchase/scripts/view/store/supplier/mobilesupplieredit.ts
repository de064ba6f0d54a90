import { editorScript } from '@/editor/editor-script';
import { supplierForm } from '@/purchase/supplier-form';

editorScript(supplierForm({ keepsMode: false }));
