import { EditorPage } from '@/editor/editor-page';
import { openForm } from '@/editor/open-form';

openForm(new EditorPage());
