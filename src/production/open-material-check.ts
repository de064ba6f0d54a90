/** What the entry files of the two pages do: one lies over the camera, the other fills the screen of a terminal. */
import { installDocumentHelpers } from '@/document/document';
import { fieldComponents } from '@/fields/components';
import { frameComponents } from '@/frame/components';
import { installShell } from '@/shell/shell';
import { installMaterialCheck } from './material-check';
import MaterialCheckView from './MaterialCheckView.vue';

export function openMaterialCheck(): void {
  installShell();
  installDocumentHelpers();
  installMaterialCheck(MaterialCheckView, { ...fieldComponents, ...frameComponents });
}
