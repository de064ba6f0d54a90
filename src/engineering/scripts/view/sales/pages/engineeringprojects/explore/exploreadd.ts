/** The form for a survey of a building site. */
import { editorScript } from '@/editor/editor-script';
import { askAboutChoice, takeBack } from '@/editor/refused-choice';

editorScript({ hooks: { listCallbackConfirm: askAboutChoice, listCallbackConfirmCancel: takeBack } });
