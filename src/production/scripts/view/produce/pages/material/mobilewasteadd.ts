import { editorScript } from '@/editor/editor-script';
import { returnForm, waste } from '@/production/return-form';

editorScript(returnForm(waste));
