import { editorScript } from '@/editor/editor-script';
import { application, stockInForm } from '@/stock/stock-in-form';

editorScript(stockInForm(application));
