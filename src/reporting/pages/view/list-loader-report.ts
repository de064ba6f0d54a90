import { openForm } from '@/editor/open-form';
import { back } from '@/editor/scan-window';
import { MaterialLoading } from '@/reporting/material-loading';
import MaterialLoadingView from '@/reporting/MaterialLoadingView.vue';

openForm(new MaterialLoading(), MaterialLoadingView, { back });
