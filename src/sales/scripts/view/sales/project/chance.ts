/*
 * Runs the editor on the form that projectForm builds on loading.
 */
import { editorScript } from '@/editor/editor-script';
import { projectForm } from '@/sales/project-form';

editorScript(projectForm());
