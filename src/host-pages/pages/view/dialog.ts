import SampleDialog from '@/host-pages/SampleDialog.vue';
import { mountPage } from '@/shell/page';
import { installShell } from '@/shell/shell';

document.title = '列表';
installShell();
mountPage({}, SampleDialog);
