/** The form on which a repair order is added. */
import { editorScript } from '@/editor/editor-script';
import { dealCallbackData } from '@/editor/renewed-fields';

editorScript({ hooks: { dealCallbackData } });
