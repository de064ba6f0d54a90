import { editorScript } from '@/editor/editor-script';
import { materialReturn, returnForm } from '@/production/return-form';

editorScript(returnForm(materialReturn));
