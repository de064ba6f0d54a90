import { reactive } from 'vue';
import { installShell } from '@/shell/shell';

document.title = '首页';
installShell();
window.newApp = reactive({ switchData: { caption: '开关', value: 0 } }) as PageRoot;
