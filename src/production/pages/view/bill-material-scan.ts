import { installDocumentHelpers } from '@/document/document';
import { fieldComponents } from '@/fields/components';
import { frameComponents } from '@/frame/components';
import { installMaterialCheck } from '@/production/material-check';
import MaterialCheckView from '@/production/MaterialCheckView.vue';
import { installShell } from '@/shell/shell';

installShell();
installDocumentHelpers();
installMaterialCheck(MaterialCheckView, { ...fieldComponents, ...frameComponents });
