/*
 * Opens the editor of phases as a page of its own, with the field components, and then installs
 * the document helpers.
 */
import { installDocumentHelpers } from '@/document/document';
import { fieldComponents } from '@/fields/components';
import { openOwnPage } from '@/own-pages/open';
import { PhaseEditor } from '@/sales/phase-editor';
import PhaseEditorView from '@/sales/PhaseEditorView.vue';

openOwnPage(new PhaseEditor(), PhaseEditorView, fieldComponents);
installDocumentHelpers();
