import { editorScript } from '@/editor/editor-script';
import { direct, stockInForm } from '@/stock/stock-in-form';

editorScript(stockInForm(direct));
