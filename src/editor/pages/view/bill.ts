import { installDocumentHelpers } from '@/document/document';
import { installEditor } from '@/editor/editor';
import { EditorPage } from '@/editor/editor-page';
import EditorView from '@/editor/EditorView.vue';
import { fieldComponents } from '@/fields/components';
import { frameComponents } from '@/frame/components';
import { installShell } from '@/shell/shell';

installShell();
installDocumentHelpers();
installEditor(new EditorPage(), EditorView, { ...fieldComponents, ...frameComponents });
